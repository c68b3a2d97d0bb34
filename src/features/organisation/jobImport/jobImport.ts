/*
 * Holds the choices, columns and results of importing job assignments from a sheet. The
 * preferences decide which columns `assignmentFields` offers. They come back within the
 * comparison, where `summaryOf` uses them to pick the lists worth counting. A preference is
 * therefore tied to a list and to a text through the table `counted`.
 */
import type { Job } from '@/core/companies/job'
import type { TulanRecord } from '@/core/records/types'
import { type ExcelImportField, labelledValues, t } from '@/framework/importScreen'
import type { BulkImport } from '@/framework/imports/useImport'

/** What the import may create and archive. */
export interface UserPreferences {
  createCompaniesInExcel: boolean
  /**
   * Goes with the companies that the sheet lacks, so a sheet naming 3 of 10 companies puts the
   * other 7 up for archiving.
   */
  archiveCompaniesIfNotInExcel: boolean
  createAssignmentsInExcel: boolean
  archiveAssignmentsIfNotInExcel: boolean
  createUsersInExcel: boolean
}

/**
 * Gives a new object each time, so that a form may change its own. Both kinds of archiving start
 * switched off and must be chosen.
 */
export const usualPreferences = (): UserPreferences => ({
  createCompaniesInExcel: true,
  archiveCompaniesIfNotInExcel: false,
  createAssignmentsInExcel: true,
  archiveAssignmentsIfNotInExcel: false,
  createUsersInExcel: false,
})

/** One assignment, as the sheet says it. */
export interface SheetRow {
  assigneeUniqueName?: string
  assigneeNameSurname?: string
  /** An id of a job contract's scope. */
  assigneeCertificateType?: string
  companyName?: string
  companySgkNo?: string
  companyProvince?: string
  companyEmployeeCount?: number
  companyNaceCode?: string
  contractStartDate?: number
  contractEndDate?: number
}

export interface MatchedCompany extends TulanRecord {
  sgkNo?: string
  naceCodeId?: string
  totalEmployeeCount?: number
}

export interface MatchedUser extends TulanRecord {
  properties?: { tckimlik?: string }
}

/** The sheet compared with what the tenant has. */
export interface Comparison extends BulkImport<SheetRow> {
  /**
   * Things found only in the sheet come as its rows, things found only in the system as stored
   * records. Each list may be missing, which the summary treats as empty.
   */
  companiesInBothSystemAndExcel?: SheetRow[]
  companiesInExcelButNotSystem?: SheetRow[]
  companiesInSystemButNotExcel?: MatchedCompany[]
  usersBothInSystemAndExcel?: MatchedUser[]
  usersInExcelButNotSystem?: SheetRow[]
  jobsInBothSystemAndExcel?: Job[]
  jobsInExcelButNotSystem?: SheetRow[]
  jobsInSystemButNotExcel?: Job[]
  /**
   * The summary goes by these and not by what a form shows at the moment.
   */
  userPreferences: UserPreferences
}

const certificates = ['OCCUPATIONALSAFETY', 'OCCUPATIONALHEALTH', 'HEALTHSUPPORT']
const roles = [
  'SAFETY_SPECIALIST',
  'DOCTOR',
  'HEALTH_SUPPORT',
  'COORDINATOR',
  'DEPARTMENTMANAGER',
  'SUPERVISOR',
  'TECHNICIAN',
]

/** By letters: lists of assignments are laid out alike everywhere. */
export function assignmentFields(preferences: UserPreferences): ExcelImportField[] {
  // A name with a dot is a whole translation key, as 'EMPLOYEE.EMAIL'. Others get the prefix:
  // 'COMPANY_NAME' becomes 'JOB_ASSIGNMENT.FIELDS.COMPANY_NAME'.
  const field = (usualIndex: string, fieldName: string, name: string, more?: Partial<ExcelImportField>) => ({
    fieldName,
    usualIndex,
    name: name.includes('.') ? name : `JOB_ASSIGNMENT.FIELDS.${name}`,
    ...more,
  })
  /** Only a new company needs them. */
  const ofCompany = preferences.createCompaniesInExcel ? {} : { disabled: false }
  // Left out altogether unless users are created, whereas the company's fields stay in the list
  // and only change their `disabled`.
  const ofUser = [
    field('AJ', 'assigneeEmail', 'EMPLOYEE.EMAIL'),
    field('AK', 'assigneePhone', 'EMPLOYEE.CELLPHONE'),
    field('AL', 'assigneeRole', 'LIST.GENERAL.ROLE', {
      filterName: 'role',
      valueMappings: labelledValues('BACKEND.ROLE', roles),
    }),
  ]
  // The letters have gaps, as between G and I, so a field's letter does not follow from its
  // position here.
  return [
    field('E', 'assigneeUniqueName', 'ASSIGNEE_UNIQUE_NAME'),
    field('F', 'assigneeNameSurname', 'ASSIGNEE_NAME_SURNAME'),
    field('G', 'assigneeCertificateType', 'ASSIGNEE_CERTIFICATE_TYPE', {
      description: 'IMPORT.EXCEL_VALUEMAPPING_DESC',
      valueMappings: labelledValues('JOB_ASSIGNMENT.SCOPE', certificates),
    }),
    field('I', 'contractType', 'CONTRACT_TYPE'),
    field('J', 'workDuration', 'WORK_DURATION'),
    field('O', 'companyName', 'COMPANY_NAME', ofCompany),
    field('P', 'companySgkNo', 'COMPANY_SGK'),
    field('Q', 'companyProvince', 'COMPANY_PROVINCE', ofCompany),
    field('R', 'companyEmployeeCount', 'COMPANY_EMPLOYEE_COUNT', ofCompany),
    field('S', 'companyNaceCode', 'COMPANY_NACE', ofCompany),
    field('T', 'contractStartDate', 'CONTRACT_START_DATE'),
    field('U', 'contractEndDate', 'CONTRACT_END_DATE', { disabled: false }),
    field('X', 'contractApprovalDate', 'CONTRACT_APPROVAL_DATE', { disabled: false }),
    ...(preferences.createUsersInExcel ? ofUser : []),
  ]
}

/**
 * The order is that of the lines in the summary. Each name serves twice, as the end of the
 * translation key and, in camel case, as the parameter in the text, so both must fit when a row is
 * added.
 */
const counted: [preference: keyof UserPreferences, list: keyof Comparison, name: string][] = [
  ['createCompaniesInExcel', 'companiesInExcelButNotSystem', 'CREATED_COMPANY_COUNT'],
  ['archiveCompaniesIfNotInExcel', 'companiesInSystemButNotExcel', 'ARCHIVED_COMPANY_COUNT'],
  ['createAssignmentsInExcel', 'jobsInExcelButNotSystem', 'CREATED_JOB_COUNT'],
  ['archiveAssignmentsIfNotInExcel', 'jobsInSystemButNotExcel', 'ARCHIVED_JOB_COUNT'],
  ['createUsersInExcel', 'usersInExcelButNotSystem', 'CREATED_USER_COUNT'],
]

/** A line for each thing that storing does, or is about to do. */
export const summaryOf = (result: Comparison, isStored: boolean): string =>
  counted
    .filter(([preference]) => result.userPreferences[preference])
    .map(([, list, name]) => {
      // As "createdCompanyCount".
      const parameter = name.toLowerCase().replace(/_(\w)/g, (_, letter: string) => letter.toUpperCase())
      // The cast is needed because the keys of a comparison also include some that are not lists,
      // such as `userPreferences`. A count of 0 still gets its line, since only the preference
      // decides that.
      const counts = { [parameter]: (result[list] as unknown[] | undefined)?.length ?? 0 }
      // The same counts are told either as done or as still awaiting approval: "Companies created:
      // 2" or "Companies to create: 2".
      return isStored
        ? t(`JOB_ASSIGNMENT.RESULT.${name}`, counts)
        : t(`JOB_ASSIGNMENT.RESULT.APPROVAL.${name}`, counts)
    })
    .join('\n')
