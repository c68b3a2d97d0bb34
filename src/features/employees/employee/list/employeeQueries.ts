/*
 * Builds the queries behind the lists of employees, from a fixed set of fields plus those that the
 * user's modules and rights allow. Both queries pass through `narrowed`, which lays the caller's
 * wishes over the base and asks for the diagnoses when only the chronically ill are wanted.
 * Whether such a list may be shown at all is a separate question, which the queries don't ask
 * themselves.
 */
import type { EmployeeQuery } from '@/core/employees/employeeQuery'
import type { SessionUser } from '@/core/session/sessionUser'

type Viewer = Pick<SessionUser, 'hasPermission' | 'isModuleEnabled'>

const employeesPageSize = 75

const commonFields = [
  'jobStartDate',
  'uniqueName',
  'name',
  'companyRef',
  'departmentRef',
  'dateOfBirth',
  'gender',
  'occupationCode',
  'occupation',
  'internalUniqueName',
]

/**
 * `wanted` wins over `base` field by field, so a `fields` in it replaces the whole base list. The
 * diagnosis field goes into a new array, which leaves the caller's own list unchanged.
 */
function narrowed(base: EmployeeQuery, wanted: EmployeeQuery, diagnosisField: string): EmployeeQuery {
  const query = { ...base, ...wanted }
  return wanted.chronicDiseased ? { ...query, fields: [...(query.fields ?? []), diagnosisField] } : query
}

/** Everybody in the user's companies, at once. */
export function allEmployeesQuery(user: Viewer, wanted: EmployeeQuery = {}): EmployeeQuery {
  // A copy, because the pushes below would otherwise add one user's fields to `commonFields` for
  // everybody.
  const fields = [...commonFields, 'address', 'registrationType']
  if (user.isModuleEnabled('CONTRACTOR_CONTRACT')) fields.push('contractRef')
  if (user.hasPermission('EMPLOYEE_HEALTHRELATEDINFO_LIST')) fields.push('bloodType')
  if (user.isModuleEnabled('LOCATION')) fields.push('locationRef')
  // The paging values come last, so nothing in `wanted` can bring paging back.
  return {
    ...narrowed({ fields }, wanted, 'chronicDiseaseRefs'),
    notPaged: true,
    pageSize: -1,
    currentPage: -1,
  }
}

/** The first page of a company's employees. */
export function companyEmployeesQuery(companyId: string, wanted: EmployeeQuery = {}): EmployeeQuery {
  const fields = ['registrationType', ...commonFields]
  const firstPage = { pageSize: employeesPageSize, currentPage: 1, companyIds: [companyId], fields }
  return narrowed(firstPage, wanted, 'medicalInfo')
}

/** Being on a list of the chronically ill is health data already. */
export const mayListEmployees = (user: Viewer, wanted: EmployeeQuery = {}): boolean =>
  !wanted.chronicDiseased || user.hasPermission('EMPLOYEE_HEALTHRELATEDINFO_LIST')

/** Keys of what a tile has narrowed the list to. */
export const narrowingLabels = (wanted: EmployeeQuery): string[] => [
  ...(wanted.chronicDiseased ? ['REPORT.EMPLOYEE.CHRONIC'] : []),
  ...(wanted.includeOnlyEmployeesInRiskGroupIds ?? []).map((id) => `RISK_GROUP.LIST.${id}`),
  ...(wanted.registrationTypes ?? []).map((type) => `IMPORT.EMPLOYEE_REGISTRATIONTYPE.NAME.${type}`),
  ...(wanted.registrationTypesNotIn?.length ? ['EMPLOYEE.OWN_STAFF'] : []),
]
