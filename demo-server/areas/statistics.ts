/*
 * Answers requests for figures such as the number of employees or the days since the last
 * incident. `find` turns the first segment of the address into a `Statistic`: a record path with
 * an optional query, part or measure. `answer` adds company, scope and period to that query, has
 * the caller's `records` run it, except for one scope of companies, and reduces what was found to
 * a count. The area also registers the employee filter that the risk-group statistics rely on.
 */
import type { EntityQuery } from '../../src/offline/queryMatcher.ts'
import { entityRegistry } from '../../src/framework/modules/registry/entityRegistry.ts'
import { registerArea } from '../areas.ts'
import type { Parts } from '../context.ts'
import type { Records } from '../records.ts'
import { recordTypes } from '../recordTypes.ts'
import { notFound } from '../refusal.ts'
import { day } from '../seed/random.ts'
import type { StoredRecord } from '../store.ts'

interface Statistic {
  path: string
  query?: EntityQuery
  /** The part that counts of all records found; makes the statistic a ratio. */
  part?: (record: StoredRecord) => boolean
  /** What is told of the records, where it is not their number. */
  measure?: (records: StoredRecord[]) => number
}

const riskGroup = (...groups: string[]): Statistic => ({
  path: 'employee',
  query: { includeOnlyEmployeesInRiskGroupIds: groups },
})
/**
 * Either sign is enough: the state, or a flag that is strictly `true`.
 */
const completed = ({ state, completed }: StoredRecord) => state === 'Completed' || completed === true

/**
 * An incident 2.5 days ago gives 2. The empty list needs its own case: `Math.max()` of nothing is
 * -Infinity, so the result would be Infinity, which JSON can't carry.
 */
const daysSinceLast = (incidents: StoredRecord[]) =>
  incidents.length
    ? Math.floor((Date.now() - Math.max(...incidents.map((one) => Number(one.date)))) / day)
    : 0
/**
 * Indentures without an amount add 0 to the sum.
 */
const totalAmount = (indentures: StoredRecord[]) =>
  indentures.reduce(
    (sum, { contractAmount }) => sum + ((contractAmount as Amount | undefined)?.amount ?? 0),
    0,
  )

interface Amount {
  amount: number
}

/** Statistics that are more than the number of one type's records. */
const statistics: Record<string, Statistic> = {
  EMPLOYEE: { path: 'employee', query: { registrationTypesNotIn: ['STUDENT', 'EMPLOYEE_RELATIVE'] } },
  STUDENT: { path: 'employee', query: { registrationType: 'STUDENT' } },
  EMPLOYEE_RELATIVE: { path: 'employee', query: { registrationType: 'EMPLOYEE_RELATIVE' } },
  AGEDEMPLOYEES: riskGroup('olderThen60'),
  ALLERGICEMPLOYEES: riskGroup('drugAllergy'),
  HANDICAPPED: riskGroup('handicapped'),
  NURSING: riskGroup('nursing'),
  PREGNANTEMPLOYEES: riskGroup('pregnant'),
  EMPLOYEESINRISKGROUPS: riskGroup('handicapped', 'olderThen60', 'youngerThen18', 'pregnant', 'nursing'),
  CHRONICDISEASED: riskGroup('chronic'),
  MANDATORYEXAM: {
    path: 'examination',
    query: { classes: ['AdmittanceExamination', 'PeriodicExamination'] },
  },
  POLICLINICEXAM: { path: 'examination', query: { classes: ['AdHocExamination'] } },
  CERTIFICATE: { path: 'training-certificate', part: completed },
  TASK: { path: 'simple-task', part: completed },
  TRAININGSESSION: { path: 'training', part: completed },
  DAYSWOINCIDENT: { path: 'incident', measure: daysSinceLast },
  INDENTUREAMOUNT: { path: 'indenture', measure: totalAmount },
}

/** Any other name is that of a set which the registry counts, or of a type. */
function find(name: string): Statistic {
  // `hasOwn` keeps inherited names such as `constructor` from passing as a statistic.
  if (Object.hasOwn(statistics, name)) return statistics[name]!
  const counting = [...entityRegistry.values()].find(({ registry }) =>
    registry.stats.some((stat) => stat.statEntitiesEnum === name),
  )
  // A set that some registry counts goes first; the name of a type is tried only when no registry
  // lists the name.
  const path =
    counting?.registry.restBasePath.replace('tulan/', '') ??
    [...recordTypes.values()].find((type) => type.name === name)?.path
  if (!path) throw notFound()
  return { path }
}

/**
 * Local midnight of 1 January, worked out anew for each request so that a running server follows
 * the change of year.
 */
const startOfYear = () => new Date(new Date().getFullYear(), 0, 1).getTime()

/** Answers an address such as `EMPLOYEE/AUTHORIZED/CURRENT_YEAR`. */
function answer(records: Records, parts: Parts, address: string, query: EntityQuery) {
  // Scopes and periods that aren't handled below have no effect, so `AUTHORIZED` in the example
  // leaves the query as it is.
  const [name = '', scope, period] = address.split('/')
  const { path, query: basis, part, measure } = find(name)
  const { companyId, ...companyQuery } = query
  // A copy, because `basis` is shared by all requests: a company written into it would narrow
  // later answers too.
  const asked: EntityQuery = { ...basis }
  if (companyId) asked.companyIds = [companyId]
  if (period === 'CURRENT_YEAR') asked.creationDateFrom = startOfYear()
  if (scope === 'CREATED_BY_USER') asked.createdByActorIds = [records.user._id]
  // The first branch reads the store directly, so it has to check owner and archiving itself.
  const found =
    scope === 'ALL' && path === 'company'
      ? // The tenant's companies, also those that this user doesn't work for.
        parts.store.all(path).filter((company) => records.owns(company) && !company.archived)
      : records.query(path, asked, companyQuery)
  // With 5 certificates found, 3 of them completed, the answer is count 3 and total 5.
  if (part) return { count: found.filter(part).length, total: found.length }
  return { count: measure ? measure(found) : found.length }
}

function inRiskGroup(group: string, { age, riskGroupIds }: StoredRecord): boolean {
  // The two age groups come from the age, not from the stored ids. Both limits are exclusive: 60
  // and 18 belong to neither. An undefined age becomes NaN and fails both comparisons.
  if (group === 'olderThen60') return Number(age) > 60
  if (group === 'youngerThen18') return Number(age) < 18
  return ((riskGroupIds ?? []) as string[]).includes(group)
}

registerArea({
  filters: {
    employee: {
      // One matching group is enough, and somebody in several groups still counts once.
      includeOnlyEmployeesInRiskGroupIds: (wanted, employee) =>
        (wanted as string[]).some((group) => inRiskGroup(group, employee)),
    },
  },
  routes(app, parts) {
    const addressOf = (path: string) => path.replace('/rest/tulan/stats/', '')
    app.get('/tulan/stats/*', (c) => {
      // Of a GET only the company is taken, while a POST passes its whole body on as the query.
      const { companyId } = c.req.query()
      return c.json(answer(c.var.records, parts, addressOf(c.req.path), { companyId }))
    })
    app.post('/tulan/stats/*', async (c) =>
      c.json(answer(c.var.records, parts, addressOf(c.req.path), await c.req.json<EntityQuery>())),
    )
  },
})
