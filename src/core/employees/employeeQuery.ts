import type { EntityQuery } from '@/core/records/types'

/**
 * Which employees are meant: the body of `POST tulan/employee/query`, and the criteria of an employee group.
 * Empty lists and missing fields leave everyone in.
 */
export interface EmployeeQuery extends EntityQuery {
  nameLike?: string
  departmentIds?: string[]
  locationIds?: string[]
  zoneIds?: string[]

  /** What people do, matched by likeness. */
  occupationLikeList?: string[]
  /** What people do, as the tenant's records have it. */
  occupationExactList?: string[]
  /** Ids of the international occupation codes. */
  occupationCodes?: string[]
  titleExactList?: string[]
  skillExactList?: string[]
  registrationTypes?: string[]
  registrationTypesNotIn?: string[]
  /** Months since the start of the job. */
  employedWithinMonthsFrom?: number
  employedWithinMonthsTo?: number

  /** Older than so many years. */
  ageAfter?: number
  /** Younger than so many years. */
  ageBefore?: number
  /** One of the two is enough. */
  ageRestrictionWorksWithOr?: boolean
  gender?: 'ALL' | 'MALE' | 'FEMALE'

  /** Ids of the legal teams, such as the first-aid team. */
  stdGroupIds?: string[]
  includeOnlyEmployeesInRiskGroupIds?: string[]
  tagsIdsIn?: string[]
  machineryIds?: string[]
  machineryTypeIds?: string[]
  icd10DiagnosisCodeSetId?: string
  icd10DiagnosisCodeItemIds?: string[]

  hasValidCertificateOfCertSpecs?: string[]
  notHasValidCertificateOfCertSpecs?: string[]
  /** The day on which the certificates have to be valid. */
  certificateValidOn?: number | string
}
