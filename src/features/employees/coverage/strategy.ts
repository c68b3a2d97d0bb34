import type { EntityReference, TulanRecord } from '@/core/records/types'

/** Whom a requirement covers; which fields there are depends on its kind. */
export interface RequirementStrategy {
  _class?: string
  dynamicGroupRefs?: EntityReference[]
  companyIds?: string[]
  departmentIds?: string[]
  /** What a form may have chosen in place of the ids. */
  companies?: EntityReference[]
}

export const byGroups = '.CustomEmployeeGroupBasedRequirementStrategy'
/** Without any companies it covers those of the whole tenant. */
export const byCompanyScale = '.CompanyScaleRequiredRequirementStrategy'
/** These two can no longer be chosen, but older records have them. */
export const byCompanies = '.EmployeeCompaniesBasedRequirementStrategy'
export const byDepartment = '.EmployeeDepartmentBasedRequirementStrategy'

/** The server writes a class in full or as its alias. */
export const strategyKind = (strategy?: RequirementStrategy): string | undefined =>
  strategy?._class?.replace(/^.*\./, '.')

export interface Places {
  companies: Readonly<Record<string, TulanRecord>>
  departments: Readonly<Record<string, TulanRecord>>
}

/** The groups, companies or departments of a strategy, as far as the user can see them. */
export function scopeOf(
  strategy: RequirementStrategy | undefined,
  places: Places,
): { name?: string; within?: string }[] {
  const { companyIds = [], departmentIds = [], dynamicGroupRefs = [] } = strategy ?? {}
  switch (strategyKind(strategy)) {
    case byGroups:
      return dynamicGroupRefs.map(({ name }) => ({ name }))
    case byCompanies:
    case byCompanyScale:
      return companyIds.flatMap((id) => places.companies[id] ?? []).map(({ name }) => ({ name }))
    case byDepartment:
      return departmentIds
        .flatMap((id) => places.departments[id] ?? [])
        .map(({ name, companyRef }) => ({ name, within: companyRef?.name }))
    default:
      return []
  }
}
