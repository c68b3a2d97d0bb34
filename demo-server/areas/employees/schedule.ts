/*
 * Lists, plans and unplans visits and appointments, reports on planned hours, and seeds work that
 * still waits for a date. A missing `dueDate` is what marks work as waiting, so planning adds the
 * times to the stored record and unplanning takes them away. Both changes go through `toPlan`,
 * which finds the kind of work and checks the right before it loads the record.
 */
import type { EntityQuery } from '../../../src/offline/queryMatcher.ts'
import { defineArea } from '../../areas.ts'
import type { Reference } from '../../context.ts'
import type { Records } from '../../records/records.ts'
import type { StoredRecord } from '../../records/store.ts'
import { notFound, Refusal } from '../../refusal.ts'
import { hazardOf } from '../../seed/employees.ts'
import { at, day, minute } from '../../seed/random.ts'
import { refTo, type Samples, type Site } from '../../seed/samples.ts'

/** A visit or an appointment; it waits to be planned while it has no `dueDate`. */
export interface Schedulable extends StoredRecord {
  dueDate?: number
  /**
   * Set together with `dueDate` when work is planned, as `dueDate` plus the duration.
   */
  endDate?: number
  durationInMilliseconds?: number
  assigneeRefs?: Reference[]
  employeeRef?: Reference
}

/**
 * Unplanning reads only `_id` and `_class`; planning needs the two times as well.
 */
interface ScheduleChange {
  _id: string
  _class: string
  dueDate?: number
  durationInMilliseconds?: number
}

/**
 * The keys are the kinds named in the address. Visits have no `list` right, so `records.demand` is
 * called with undefined for them.
 */
const kinds: Record<string, { path: string; list?: string; change: string }> = {
  VISIT: { path: 'visit', change: 'VISIT_PLAN_CREATE' },
  APPOINTMENT: { path: 'appointment', list: 'APPOINTMENT_LIST', change: 'APPOINTMENT_CREATE' },
}

const malformed = () => new Refusal(400, 'MALFORMED_REQUEST')

/** Narrows a schedule to whose it is. */
function ownersOf(concept: string, asked: URLSearchParams, userId: string): EntityQuery {
  // A missing parameter is refused, because leaving the criterion out would widen the schedule to
  // everybody.
  const needed = (name: string) => {
    if (!asked.has(name)) throw malformed()
    return asked.getAll(name)
  }
  if (concept === 'COMPANY') return { companyIds: needed('companyIds') }
  if (concept === 'USER') return { assigneeIds: needed('userId') }
  // The id comes from the signed-in user, not from the address.
  if (concept === 'LOGGEDINUSER') return { assigneeIds: [userId] }
  if (concept === 'ALL') return {}
  throw notFound()
}

function scheduleOf(records: Records, path: string, owners: EntityQuery, asked: URLSearchParams) {
  const query: EntityQuery = { ...owners }
  // `??=` lets these parameters add criteria but not replace those of `owners`: with LOGGEDINUSER,
  // an `assigneeIds` in the address is ignored.
  for (const name of ['companyIds', 'assigneeIds', 'classes'])
    if (asked.has(name)) query[name] ??= asked.getAll(name)
  const users = asked.getAll('userIds')
  const department = asked.get('departmentId')
  const begin = Number(asked.get('begin') ?? 0)
  // Without `begin` and `end` the period is unlimited.
  const end = Number(asked.get('end') ?? Infinity)
  // Waiting work passes the period check whatever the period is. Planned work has to overlap it,
  // and touching is not enough: a visit from 9 to 10 is not in a period from 10 to 12. Without an
  // `endDate`, the `dueDate` stands in for it.
  const found = records
    .query<Schedulable>(path, query)
    .filter(({ assigneeRefs = [] }) => !users.length || assigneeRefs.some(({ _id }) => users.includes(_id)))
    .filter(({ dueDate, endDate = dueDate }) => !dueDate || (dueDate < end && endDate! > begin))
    .filter((one) => !department || worksIn(records, one, department))
  // A missing `pageSize` becomes 0, which returns everything.
  const size = Number(asked.get('pageSize'))
  return size > 0 ? found.slice(0, size) : found
}

/**
 * Work without an employee, such as a visit, belongs to no department, and neither does work whose
 * employee isn't found.
 */
export function worksIn(records: Records, { employeeRef }: Schedulable, departmentId: string): boolean {
  const employee = employeeRef && records.find('employee', employeeRef._id)
  return (employee?.departmentRef as Reference | undefined)?._id === departmentId
}

/** The stored record that a change is about, if the user may plan such work, whoever made it. */
function toPlan(records: Records, { _id, _class }: ScheduleChange): { path: string; known: Schedulable } {
  // The kind is read from the end of the class name in lower case, so a class ending in `.Visit`
  // gives `visit`.
  const kind = Object.values(kinds).find(({ path }) => String(_class).toLowerCase().endsWith(`.${path}`))
  if (!kind || !_id) throw malformed()
  records.demand(kind.change)
  return { path: kind.path, known: records.get<Schedulable>(kind.path, _id) }
}

/** What the month still owes a site, and employees whose examination is near but not planned. */
function addWaitingWork(samples: Samples, site: Site): void {
  // A site without any job gets no waiting work.
  if (!samples.ofSite('job', site).length) return
  // The visit's length follows the hazard of the company: HIGH gives 180 minutes, three hours.
  const minutes = { HIGH: 180, NORMAL: 120, LOW: 60 }[hazardOf(site.company)]
  for (const [visitor, relatedConcept] of [
    [site.safety, 'VISIT_SAFETYSPECIALIST'],
    [site.doctor, 'VISIT_DOCTOR'],
  ] as const)
    samples.of('visit', site, {
      name: `${site.company.name} ziyareti`,
      assigneeRefs: [visitor],
      relatedConcept,
      durationInMilliseconds: minutes * minute,
      createdByRef: visitor,
      creationDate: at(3),
    })
  // Skips examinations due within 20 days, then takes the twelve nearest of the rest.
  const due = site.employees
    .filter(({ nextMandatoryExaminationDate: next }) => next > Date.now() + 20 * day)
    .toSorted((one, other) => one.nextMandatoryExaminationDate - other.nextMandatoryExaminationDate)
    .slice(0, 12)
  // No `dueDate` is given, so these appointments appear as waiting.
  for (const employee of due)
    samples.of('appointment', site, {
      name: employee.name,
      appointmentType: employee.admittanceExaminationDone ? 'PeriodicExam' : 'AdmittanceExam',
      assigneeRefs: [site.doctor],
      employeeRef: refTo('employee', employee),
      durationInMilliseconds: 15 * minute,
      createdByRef: site.doctor,
      creationDate: at(3),
    })
}

/**
 * Rounds once, after adding up: visits of 90 and 45 minutes make 2.25 hours, shown as 2. A visit
 * without a duration counts as 0.
 */
const hoursOf = (visits: readonly Schedulable[]) =>
  Math.round(visits.reduce((sum, one) => sum + (one.durationInMilliseconds ?? 0), 0) / (60 * minute))

/** Planned hours by what `named` gives for each visit. */
function hoursBy(name: string, visits: Schedulable[], named: (visit: Schedulable) => string | undefined) {
  // Visits for which `named` gives nothing are left out of the chart.
  const names = [...new Set(visits.flatMap((visit) => named(visit) ?? []))]
  const value = names.map((name) => {
    const own = visits.filter((visit) => named(visit) === name)
    return { name, value: { value: hoursOf(own) } }
  })
  return { name, comparable: false, value: [{ name, value }] }
}

export default defineArea({
  reports: {
    VISIT({ list }) {
      const visits = list as Schedulable[]
      // Waiting visits are only counted; the hours and both charts cover planned ones.
      const planned = visits.filter(({ dueDate }) => dueDate)
      return {
        statValues: [
          { name: 'VISIT.MULTIPLE_NAME', value: planned.length },
          { name: 'VISIT.PLANNED_HOURS', value: hoursOf(planned) },
          { name: 'VISIT.WAITING', value: visits.length - planned.length },
        ],
        aggregates: [
          hoursBy(
            'VISIT.HOURS_BY_COMPANY',
            planned,
            (one) => (one.companyRef as Reference | undefined)?.name,
          ),
          hoursBy('VISIT.HOURS_BY_USER', planned, ({ assigneeRefs }) => assigneeRefs?.[0]?.name),
        ],
      }
    },
  },
  routes(app, { store }) {
    app.get('/tulan/scheduleable/:kind/:concept', (c) => {
      const { records, user } = c.var
      const kind = kinds[c.req.param('kind')]
      if (!kind) throw notFound()
      records.demand(kind.list)
      const asked = new URL(c.req.url).searchParams
      const owners = ownersOf(c.req.param('concept'), asked, user._id)
      return c.json({ list: scheduleOf(records, kind.path, owners, asked) })
    })
    app.post('/tulan/scheduleable', async (c) => {
      const change = await c.req.json<ScheduleChange>()
      const { path, known } = toPlan(c.var.records, change)
      const { dueDate, durationInMilliseconds: duration } = change
      // Written as "not above 0" so that a missing time, which becomes NaN, is refused along with
      // zero and negative ones.
      if (!(Number(dueDate) > 0) || !(Number(duration) > 0)) throw malformed()
      const times = { dueDate, durationInMilliseconds: duration, endDate: dueDate! + duration! }
      // Only the times are taken from the request; the rest of the record stays as stored.
      return c.json(store.put(path, { ...known, ...times }))
    })
    app.put('/tulan/scheduleable/unschedule', async (c) => {
      const { path, known } = toPlan(c.var.records, await c.req.json<ScheduleChange>())
      // The duration is kept, so the work can be planned again with its old length.
      const { dueDate: _begin, endDate: _end, ...waiting } = known
      return c.json(store.put(path, waiting as Schedulable))
    })
  },
  seeds: {
    waitingWork: {
      after: ['cooperation'],
      fill({ samples, sites }) {
        for (const site of sites) addWaitingWork(samples, site)
      },
    },
  },
})
