/*
 * Offers the ways in which a list of employees can be narrowed, and finds out who remains.
 * `scopesFor` picks the scopes that suit the number of companies and the available modules;
 * `findWithin` then takes one scope with the chosen id and turns it into a single employee query.
 * Teams and sets need a lookup first, since their members or criteria have to be known before that
 * query is built.
 */
import type { ModuleId } from '@/catalog'
import type { EmployeeQuery } from '@/core/employees/employeeQuery'
import { employeeQueryBuilderService } from '@/core/employees/employeeQueryBuilderService'
import { entityService } from '@/core/records/entityService'
import type { EntityReference, TulanRecord } from '@/core/records/types'

export type Scope =
  | 'allEmployeesWithinRestriction'
  | 'companyEmployeesWithinRestriction'
  | 'departmentsWithinRestriction'
  | 'employeeSetWithinRestriction'
  | 'locationWithinRestriction'
  | 'riskGroupWithinRestriction'
  | 'employeeGroupWithinRestriction'

interface OfferedScope {
  _id: Scope
  /** Key of a text. */
  label: string
  module?: ModuleId
  /** Offered for one company only, or for several. */
  companies?: 'one' | 'several'
}

const scopes: readonly OfferedScope[] = [
  { _id: 'allEmployeesWithinRestriction', label: 'training-v2.ALL_OF_THEM' },
  { _id: 'companyEmployeesWithinRestriction', label: 'COMPANY.LABEL', companies: 'several' },
  { _id: 'departmentsWithinRestriction', label: 'DEPARTMENT.NAME', companies: 'one' },
  { _id: 'employeeSetWithinRestriction', label: 'CUSTOM_EMPLOYEE_GROUP.NAME', module: 'EMPLOYEE_SET' },
  { _id: 'locationWithinRestriction', label: 'EMPLOYEE.LOCATION', module: 'LOCATION' },
  { _id: 'riskGroupWithinRestriction', label: 'RISK_GROUP.NAME' },
  { _id: 'employeeGroupWithinRestriction', label: 'training-v2.TEAM_OR_COMMITTEE', module: 'COMMITEE' },
]

/**
 * One company gets the scopes marked `one`, any other count those marked `several`, so zero is
 * treated like two. Scopes without a mark or a module are always offered.
 */
export const scopesFor = (companyCount: number, hasModule: (id: ModuleId) => boolean): OfferedScope[] =>
  scopes.filter(
    ({ module, companies }) =>
      (!module || hasModule(module)) && (!companies || (companies === 'one') === (companyCount === 1)),
  )

const employeeFields = [
  'name',
  'internalUniqueName',
  'uniqueName',
  'occupation',
  'departmentRef',
  'occupationCode',
  'dateOfBirth',
  'jobStartDate',
]

interface EmployeeSet extends TulanRecord {
  query?: EmployeeQuery
  additionalEmployeeIds?: string[]
}

export interface Narrowing {
  scope: Scope
  /** What was chosen: a company, a department, a group … */
  chosenId: string
  companyIds: string[]
  /** Those that are to be narrowed. */
  employeeIds: string[]
}

async function teamMembers(groupId: string, companyIds: string[]): Promise<string[]> {
  const memberships = await entityService.queryList<TulanRecord & { groupableRef?: EntityReference }>(
    'predefined-employee-group-membership',
    { companyIds, groupIds: [groupId] },
  )
  // A membership without a reference yields an empty list, which `flatMap` drops, so no
  // `undefined` gets among the ids.
  return memberships.flatMap(({ groupableRef }) => groupableRef?._id ?? [])
}

/** The ids of those who belong to what was chosen; it may name others too. */
export async function findWithin(narrowing: Narrowing): Promise<string[]> {
  const { scope, chosenId, companyIds, employeeIds } = narrowing
  // Stays empty for the scopes that are set on the query itself further down.
  const criteria: EmployeeQuery = {}
  let added: string[] = []
  if (scope === 'employeeGroupWithinRestriction') criteria.ids = await teamMembers(chosenId, companyIds)
  if (scope === 'employeeSetWithinRestriction') {
    const set = await entityService.queryById<EmployeeSet>('custom-employee-group', chosenId)
    // `ids` is taken out so that an empty list can't reach the criteria through `others`;
    // `Object.assign` ignores the `0` or `undefined` left in its place.
    const { ids, ...others } = set.query ?? {}
    // An empty list of a set names nobody in particular.
    Object.assign(criteria, others, ids?.length && { ids })
    added = set.additionalEmployeeIds ?? []
  }

  // Starts from the given companies and employees, then intersects: with `e1`, `e2` and `e3` given
  // and a team of `e3` and `e9`, only `e3` is asked for.
  const query = employeeQueryBuilderService
    .createQuery()
    .setNotPaged()
    .addCompanyIds(companyIds)
    .setFields(employeeFields)
    .addEmployeeIds(employeeIds)
    .intersectQuery(criteria)
  // Replaces the companies added above, so that the chosen one alone counts.
  if (scope === 'companyEmployeesWithinRestriction') query.setCompanyIds([chosenId])
  if (scope === 'departmentsWithinRestriction') query.addInDepartment(chosenId)
  if (scope === 'locationWithinRestriction') query.addLocation(chosenId)
  if (scope === 'riskGroupWithinRestriction') query.addEmployeesInRiskGroupsId(chosenId)

  const found = await entityService.queryList('employee', query.getQuery())
  // The additional employees of a set are appended as they are: they needn't meet its criteria or
  // be among `employeeIds`, and one who was also found appears twice.
  return [...found.map(({ _id }) => _id!), ...added]
}
