/*
 * Computes the figures behind dashboard tiles and the yearly capacity charts. An address of name,
 * scope and period reaches answer, which first checks the right to the figure, then resolves the
 * name to a record path with an optional filter, part and measure. It queries the records under
 * the user's own restrictions, with one exception for companies, and returns a count, a ratio or a
 * series by month. The employee filters at the end give meaning to the risk-group queries that the
 * statistics table uses.
 */
import type { EntityQuery } from '../../../src/offline/queryMatcher.ts'
import { entityRegistry } from '../../../src/catalog/recordTypes/entityRegistry.ts'
import { defineArea } from '../../areas.ts'
import type { Services, Reference } from '../../context.ts'
import type { Records } from '../../records/records.ts'
import { recordTypes } from '../../records/recordTypes.ts'
import { notFound } from '../../refusal.ts'
import { day, minute } from '../../seed/random.ts'
import type { StoredRecord } from '../../records/store.ts'

/**
 * Describes how to get one figure: which records to query and how to turn them into a number. With
 * the path alone, the figure is the number of records found.
 */
interface Statistic {
  path: string
  query?: EntityQuery
  /** The part that counts of all records found; makes the statistic a ratio. */
  part?: (record: StoredRecord) => boolean
  /** The scope in which it is a plain count all the same. */
  countedIn?: string
  /** What is told of the records, where it is not their number. */
  measure?: (records: StoredRecord[]) => number
}

/**
 * An employee who is in several of the groups counts once, because the filter asks for any of
 * them.
 */
const riskGroup = (...groups: string[]): Statistic => ({
  path: 'employee',
  query: { includeOnlyEmployeesInRiskGroupIds: groups },
})
/**
 * Some types hold their progress in a state, others in a flag; either will do. The comparison
 * minds case, so the state COMPLETED of examinations needs the function below.
 */
const completed = ({ state, completed }: StoredRecord) => state === 'Completed' || completed === true
const completedByPhysician = ({ state }: StoredRecord) => state === 'COMPLETED'

/**
 * Takes the newest incident and rounds down, so one from three and a half days ago gives 3. The
 * check for an empty list matters: the maximum of nothing is minus infinity, which would make the
 * result infinite.
 */
const daysSinceLast = (incidents: StoredRecord[]) =>
  incidents.length
    ? Math.floor((Date.now() - Math.max(...incidents.map((one) => Number(one.date)))) / day)
    : 0
/**
 * Contracts without an amount add zero.
 */
const totalAmount = (indentures: StoredRecord[]) =>
  indentures.reduce(
    (sum, { contractAmount }) => sum + ((contractAmount as Amount | undefined)?.amount ?? 0),
    0,
  )

/**
 * Counts items and not scans: two scans with three unrevised items each give 6. Every scan must
 * have its list of items, even if that is empty.
 */
const openFindings = (scans: StoredRecord[]) =>
  scans
    .flatMap(({ keywordScanResultItems }) => keywordScanResultItems as { revisionInfo?: object }[])
    .filter(({ revisionInfo }) => !revisionInfo).length
const approvedFindings = (scans: StoredRecord[]) =>
  scans.reduce((sum, { approvedCount }) => sum + Number(approvedCount), 0)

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
    part: completedByPhysician,
  },
  POLICLINICEXAM: { path: 'examination', query: { classes: ['AdHocExamination'] } },
  CERTIFICATE: { path: 'training-certificate', part: completed },
  NCR: { path: 'non-conformity', part: completed, countedIn: 'ALL' },
  PREVENTIVE: { path: 'preventive', part: completed },
  TASK: { path: 'simple-task', part: completed },
  TRAININGSESSION: { path: 'training', part: completed },
  SUBCONTRACTOR_JOB: {
    path: 'subcontractor-job',
    // Turning the state into a string first keeps a job without one from throwing; it just doesn't
    // match.
    part: ({ jobState }) => String(jobState).startsWith('AWAITING_'),
  },
  DAYSWOINCIDENT: { path: 'incident', measure: daysSinceLast },
  INDENTUREAMOUNT: { path: 'indenture', measure: totalAmount },
  DRUG: { path: 'pharma/drug' },
  LITERATURE_SCAN: { path: 'pharma/literature-scan', query: { revised: false }, measure: openFindings },
  APPROVED_LITERATURE_RESULT: { path: 'pharma/literature-scan', measure: approvedFindings },
}

/** Visits of the specialists and the physicians, month by month. */
const capacities: Record<string, string> = {
  VISIT_SAFETY: 'VISIT_SAFETYSPECIALIST',
  VISIT_MEDICAL: 'VISIT_DOCTOR',
}
const monthlyWorkingMinutes = 11_700

/**
 * A user can be linked to a record as an assignee or through a job assignment, and either is
 * enough. Records with neither list match nobody.
 */
const worksOn = (userId: string) => (record: StoredRecord) => {
  const assignments = (record.jobAssignments ?? []) as { userRef?: Reference }[]
  const people = [
    ...((record.assigneeRefs ?? []) as Reference[]),
    ...assignments.map(({ userRef }) => userRef),
  ]
  return people.some((person) => person?._id === userId)
}

/** Minutes that were worked, owed and planned in each month, for charts over the year. */
function capacity(records: Records, concept: string, userId?: string) {
  const visits = records
    .query('visit', { relatedConcept: concept })
    // The others have no date yet.
    .filter(({ dueDate }) => dueDate)
    .filter(userId ? worksOn(userId) : () => true)
  const byMonth = new Map<number, StoredRecord[]>()
  for (const visit of visits) {
    const date = new Date(Number(visit.dueDate))
    // The first of the month at midnight, in the server's time zone, is the key. Visits on 3 and
    // 28 March thus share one entry.
    const month = new Date(date.getFullYear(), date.getMonth()).getTime()
    byMonth.set(month, [...(byMonth.get(month) ?? []), visit])
  }
  // The map keeps the order in which months were first met, so they have to be sorted for the
  // chart.
  const ratioStats = [...byMonth]
    .toSorted(([a], [b]) => a - b)
    .map(([date, list]) => {
      const count = list.reduce((sum, one) => sum + Number(one.durationInMilliseconds) / minute, 0)
      // A set, so that somebody with several visits in the month adds their working time once.
      const people = new Set(
        list.flatMap(({ assigneeRefs }) => (assigneeRefs as Reference[]).map(({ _id }) => _id)),
      )
      // Two people with 600 minutes of visits between them give a total of 23,400, a required of
      // 660 and a count of 600.
      return { date, total: people.size * monthlyWorkingMinutes, required: Math.round(count * 1.1), count }
    })
  return { ratioStats }
}

/** Any other name is that of a set which the registry counts, or of a type. */
function find(name: string): Statistic {
  // The table goes first, so its entries override what the registry says of the same name.
  // Checking own keys keeps a name such as constructor from reaching the prototype.
  if (Object.hasOwn(statistics, name)) return statistics[name]!
  const counting = [...entityRegistry.values()].find(({ registry }) =>
    registry.stats.some((stat) => stat.statEntitiesEnum === name),
  )
  // The registry's base path loses its tulan/ prefix to become a path that records.query knows.
  // The name of a type is the last resort before the answer is not found.
  const path =
    counting?.registry.restBasePath.replace('tulan/', '') ??
    [...recordTypes.values()].find((type) => type.name === name)?.path
  if (!path) throw notFound()
  return { path }
}

const startOfYear = () => new Date(new Date().getFullYear(), 0, 1).getTime()

/**
 * The keys hold name and scope without a period, which is why demandFigure builds its key from
 * those two parts.
 */
const figureRights = new Map<string, string>(
  [...entityRegistry.values()].flatMap(({ registry }) =>
    registry.stats.map(({ countPath, rightId }) => [countPath, rightId] as const),
  ),
)

/** Tiles for those who only see a part ask for the whole of these, and of any one company. */
const countedForAll = ['PREVENTIVE', 'MACHINERY']

/**
 * For CERTIFICATE/ALL with a company, holding the right of CERTIFICATE/AUTHORIZED is enough.
 * Without a company, or without that right, the right of CERTIFICATE/ALL itself is demanded.
 */
function demandFigure(records: Records, name: string, scope?: string, companyId?: unknown): void {
  const ofUsers = (companyId || countedForAll.includes(name)) && figureRights.get(`${name}/AUTHORIZED`)
  if (!ofUsers || !records.holds(ofUsers)) records.demand(figureRights.get(`${name}/${scope}`))
}

/** Answers an address such as `EMPLOYEE/AUTHORIZED/CURRENT_YEAR`. */
function answer(records: Records, services: Services, address: string, query: EntityQuery) {
  const [name = '', scope, period] = address.split('/')
  // The company and the user are taken out because they are applied separately below; what remains
  // goes to the query as a filter of its own.
  const { companyId, relatedUserId, ...companyQuery } = query
  // This has to stay ahead of the branches below, so that capacities are covered as well and no
  // record is read for a figure that is refused.
  demandFigure(records, name, scope, companyId)
  const userId = String(relatedUserId ?? records.user._id)
  if (Object.hasOwn(capacities, name))
    return capacity(records, capacities[name]!, scope === 'USERRELATED' ? userId : undefined)
  // Otherwise this name stands for the contracts with contractors.
  const jobsOfUser = name === 'JOB' && scope === 'USERRELATED' ? { path: 'job' } : undefined
  const { path, query: basis, part, countedIn, measure }: ReturnType<typeof find> = jobsOfUser ?? find(name)
  // The basis belongs to the shared table. Without this copy, the company or year of one request
  // would stay in the table for all later ones.
  const asked: EntityQuery = { ...basis }
  if (companyId) asked.companyIds = [companyId]
  // Other periods, or none, set no limit on the date.
  if (period === 'CURRENT_YEAR') asked.creationDateFrom = startOfYear()
  if (scope === 'CREATED_BY_USER') asked.createdByActorIds = [records.user._id]
  const seen =
    scope === 'ALL' && path === 'company'
      ? // The tenant's companies, also those that this user doesn't work for.
        services.store.all(path).filter((company) => records.owns(company) && !company.archived)
      : records.query(path, asked, companyQuery)
  const found = scope === 'USERRELATED' ? seen.filter(worksOn(userId)) : seen
  // Ten certificates of which seven are completed give a count of 7 and a total of 10. Ten
  // non-conformities in the scope ALL give just a count of 10.
  if (part && (!countedIn || scope !== countedIn))
    return { count: found.filter(part).length, total: found.length }
  return { count: measure ? measure(found) : found.length }
}

/**
 * Chronic illness and the two age groups are derived from other fields; the remaining groups must
 * be listed on the employee. Both age limits are exclusive: somebody of exactly 60 or 18 is in
 * neither group, nor is somebody whose age is undefined.
 */
function inRiskGroup(group: string, { age, riskGroupIds, chronicDiseaseRefs }: StoredRecord): boolean {
  if (group === 'chronic') return !!(chronicDiseaseRefs as unknown[] | undefined)?.length
  if (group === 'olderThen60') return Number(age) > 60
  if (group === 'youngerThen18') return Number(age) < 18
  return ((riskGroupIds ?? []) as string[]).includes(group)
}

export default defineArea({
  filters: {
    employee: {
      includeOnlyEmployeesInRiskGroupIds: (wanted, employee) =>
        (wanted as string[]).some((group) => inRiskGroup(group, employee)),
      // The wanted value must be a boolean: true selects employees with a chronic disease, false
      // those without.
      chronicDiseased: (wanted, employee) => inRiskGroup('chronic', employee) === wanted,
    },
  },
  routes(app, services) {
    // The routes are declared without /rest, but the path of the request includes it.
    const addressOf = (path: string) => path.replace('/rest/tulan/stats/', '')
    app.get('/tulan/stats/*', (c) => {
      const { companyId, relatedUserId } = c.req.query()
      return c.json(answer(c.var.records, services, addressOf(c.req.path), { companyId, relatedUserId }))
    })
    app.post('/tulan/stats/*', async (c) => {
      // The user in the address replaces one in the body, even if the address names none; answer
      // then falls back to the signed-in user.
      const query = { ...(await c.req.json<EntityQuery>()), relatedUserId: c.req.query('relatedUserId') }
      return c.json(answer(c.var.records, services, addressOf(c.req.path), query))
    })
  },
})
