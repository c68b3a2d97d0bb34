import type { Address } from '@/core/companies/company'
import type { EntityReference, ReferenceItem, TulanRecord } from '@/core/records/types'

export const employeeClass = 'com.halvestor.tulan.model.employee.Employee'

export interface PastEmployment {
  companyName?: string
  occupation?: string
  startDate?: number
  endDate?: number
}

export interface FamilyMemberHistory {
  /** "MOTHER", "FATHER", "SIBLING" or "CHILD". */
  relation?: string
  description?: string
}

export interface MedicalInfo {
  allergies?: string[]
  familyMemberHistories?: FamilyMemberHistory[]
  chronicDiseaseDiagnosii?: { diagnosisRef?: EntityReference }[]
  pandemicState?: string
}

/**
 * A person of a company's workforce. `uniqueName` is the national identity number, shown only with the right
 * SENSITIVEINFO_EMPLOYEE_UNIQUEID; `internalUniqueName` is the company's registry number.
 */
export interface Employee extends TulanRecord {
  givenName?: string
  surname?: string
  gender?: 'MALE' | 'FEMALE'
  dateOfBirth?: number
  /** Whole years, computed by the server. */
  age?: number
  citizenshipRef?: EntityReference
  email?: string
  cellPhone?: string
  address?: Address

  /** "EMPLOYEE", "INTERN", "STUDENT" or "EMPLOYEE_RELATIVE". */
  registrationType?: string
  jobStartDate?: number
  roleStartDate?: number
  title?: string
  occupation?: string
  occupationCode?: ReferenceItem
  jobDescription?: string
  skills?: string[]
  workState?: string
  /** Is being examined before the contract begins. */
  withinPreEmploymentStage?: boolean
  admittanceExaminationDone?: boolean
  nextMandatoryExaminationDate?: number
  departmentRef?: EntityReference
  locationRef?: EntityReference
  zoneRefs?: EntityReference[]
  /** The contractor contract that the person works under. */
  contractRef?: EntityReference
  pastEmployments?: PastEmployment[]
  tags?: EntityReference[]
  properties?: Record<string, unknown>

  // Shown only with the right EMPLOYEE_HEALTHRELATEDINFO_LIST.
  bloodType?: string
  /** The server derives this and `medicalInfo` from the sensitive data. */
  chronicDiseaseRefs?: EntityReference[]
  medicalInfo?: MedicalInfo

  photoExists?: boolean
  /** A photo that is kept elsewhere. */
  photoUrl?: string
  /** Where the page reads the photo; never sent. */
  imageSource?: string
}

/** One record an employee, read only with the right SENSITIVE_PERSONALINFO_LIST. */
export interface SensitiveEmployeeData extends TulanRecord {
  employeeRef?: EntityReference
  /** Special considerations, by the ids of the reference list "employeeprops". */
  properties?: Record<string, boolean>
  medicalInfo?: MedicalInfo
}

declare module '@/core/context' {
  interface PageContext {
    employee: Employee
  }
}
