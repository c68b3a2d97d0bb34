import type { TulanRecord } from '@/core/records/types'
import type { PersonalProtectiveEquipmentSpec, PpeStrategy } from './ppeSpec'

export const byGroups = '.CustomEmployeeGroupBasedRequirementStrategy'
/** These two can no longer be chosen, but older definitions have them. */
export const byCompanies = '.EmployeeCompaniesBasedRequirementStrategy'
export const byDepartment = '.EmployeeDepartmentBasedRequirementStrategy'

/** The server writes a class in full or as its alias. */
export const kindOf = (strategy?: PpeStrategy): string | undefined => strategy?._class?.replace(/^.*\./, '.')

/** Companies that the strategy names and the user can't see. */
export const unseenCompanyIds = (strategy: PpeStrategy, companies: readonly TulanRecord[]): string[] =>
  (strategy.companyIds ?? []).filter((id) => !companies.some(({ _id }) => _id === id))

/** Turns what the form chose into ids, and drops a strategy that is of no kind. */
export function normaliseStrategy(
  spec: PersonalProtectiveEquipmentSpec,
  offered: readonly TulanRecord[],
): void {
  const strategy = spec.requirementStrategy
  if (!strategy?._class) delete spec.requirementStrategy
  else if (strategy.department?._id) strategy.departmentIds = [strategy.department._id]
  else if (strategy.companies)
    strategy.companyIds = [
      ...strategy.companies.map(({ _id }) => _id),
      ...unseenCompanyIds(strategy, offered),
    ]
}

export interface Places {
  companies: Readonly<Record<string, TulanRecord>>
  departments: Readonly<Record<string, TulanRecord>>
}

/** The groups, companies or departments of a strategy, as far as the user can see them. */
export function scopeOf(
  strategy: PpeStrategy | undefined,
  places: Places,
): { name?: string; within?: string }[] {
  const { companyIds = [], departmentIds = [], dynamicGroupRefs = [] } = strategy ?? {}
  switch (kindOf(strategy)) {
    case byGroups:
      return dynamicGroupRefs.map(({ name }) => ({ name }))
    case byCompanies:
      return companyIds.flatMap((id) => places.companies[id] ?? []).map(({ name }) => ({ name }))
    case byDepartment:
      return departmentIds
        .flatMap((id) => places.departments[id] ?? [])
        .map(({ name, companyRef }) => ({ name, within: companyRef?.name }))
    default:
      return []
  }
}
