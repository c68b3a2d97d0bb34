/*
 * Sets the minutes that professionals have in a month against the minutes that their jobs ask for.
 * professionals gathers a tenant's people with their jobs and visits; planOf lays these out over
 * the months of a period and adds the planned visits, while reportOf looks at the present moment.
 * The route picks between them by whether the request has a body. Amounts are in minutes, so visit
 * durations, which are stored in milliseconds, are converted.
 */
import { defineArea } from '../../areas.ts'
import type { Reference, Services, User } from '../../context.ts'
import type { Records } from '../../records/records.ts'
import type { StoredRecord } from '../../records/store.ts'
import { Refusal } from '../../refusal.ts'
import { minute } from '../../seed/random.ts'
import { monthlyCapacityMinutes, visitMinutes } from '../organisation/contractSetup.ts'
import type { Schedulable } from './schedule.ts'

interface Job extends StoredRecord {
  companyRef?: Reference
  jobAssignments?: { userRef?: Reference; managingRole?: string }[]
  requiredVisits?: Record<string, { monthlyRequiredMinutes?: number }>
  durationScope?: { startDate?: number; endDate?: number }
}

/**
 * The result is in minutes per month, with the standard capacity for users who have no agreed
 * total.
 */
const hoursOf = (user: User) =>
  (user.workDedication as { totalMinutesPerMonth?: number } | undefined)?.totalMinutesPerMonth ??
  monthlyCapacityMinutes

/** Minutes a month that a job takes in a role: as agreed, or as the law wants them. */
function minutesOf(store: Services['store'], job: Job, role: string): number {
  const agreed = job.requiredVisits?.[role]?.monthlyRequiredMinutes
  // An agreed 0 counts as agreed and doesn't fall back to the calculation.
  if (agreed !== undefined) return agreed
  const company = job.companyRef && store.get('company', job.companyRef._id)
  // A company without a classification counts as LOW, and a role or class missing from the table
  // gives 0. With 10 minutes for each of 50 employees the job takes 500.
  const each = visitMinutes[role]?.[String(company?.warningClassification ?? 'LOW')] ?? 0
  return each * Number(company?.totalEmployeeCount ?? 0)
}

/**
 * Overlap with open ends: a job that ends exactly when the month begins isn't part of it. A
 * missing start or end leaves the job unlimited on that side.
 */
const runsIn =
  (begin: number, end: number) =>
  ({ durationScope: scope }: Job) =>
    (scope?.startDate ?? 0) < end && (scope?.endDate ?? Infinity) > begin

const roles = Object.keys(visitMinutes)

/** The tenant's professionals, each with what he or she does, also for companies that the asking user doesn't serve. */
function professionals({ store }: Services, records: Records) {
  const ofTenant = <Kind extends StoredRecord>(path: string) =>
    store.all<Kind>(path).filter((record) => records.owns(record) && !record.archived)
  const jobs = ofTenant<Job>('job')
  const visits = ofTenant<Schedulable>('visit')
  return ofTenant<User>('user')
    .toSorted((one, other) => one.name.localeCompare(other.name, 'tr'))
    .flatMap((user) => {
      // The first role with visit times decides, also for the minutes of the jobs; users without
      // such a role are left out.
      const managingRole = user.managingRoles.find((role) => roles.includes(role))
      if (!managingRole) return []
      // The default lets assignments without a user pass through as no match instead of failing.
      const isUser = ({ _id }: Partial<Reference> = {}) => _id === user._id
      const services = jobs
        .filter(({ jobAssignments = [] }) => jobAssignments.some(({ userRef }) => isUser(userRef)))
        .map((job) => ({ ...job, minutes: minutesOf(store, job, managingRole) }))
      return [
        {
          userRef: { type: 'MANAGING_USER', _id: user._id, name: user.name },
          managingRole,
          workDedication: user.workDedication ?? { _class: '.FullTimeWorkDedication' },
          capacityMinutes: hoursOf(user),
          services,
          visits: visits.filter(({ assigneeRefs = [] }) => assigneeRefs.some(isUser)),
        },
      ]
    })
}

const sum = (numbers: number[]) => numbers.reduce((total, one) => total + one, 0)

/** The calendar months of a period, whose ends may be midnight in another time zone. */
function monthsOf(beginDate: number, endDate: number) {
  // A period from midnight of 1 February in Istanbul begins on 31 January at 21:00 UTC. On a
  // server in UTC half a day more gives 1 February 9:00, and so the right month; the end is moved
  // back by as much, so that the following month doesn't slip in.
  const halfDay = 12 * 60 * minute
  const first = new Date(beginDate + halfDay)
  const months = []
  // The limit ends the loop after 60 months, however long the requested period is.
  for (let index = 0; index < 60; index++) {
    // A month index above 11 carries into the next year, so no special case is needed for
    // December.
    const begin = new Date(first.getFullYear(), first.getMonth() + index)
    if (begin.getTime() > endDate - halfDay) break
    const end = new Date(first.getFullYear(), first.getMonth() + index + 1).getTime()
    const name = `${begin.getFullYear()}-${String(begin.getMonth() + 1).padStart(2, '0')}`
    months.push({ name, begin: begin.getTime(), end })
  }
  return months
}

function planOf(services: Services, records: Records, beginDate: number, endDate: number) {
  const months = monthsOf(beginDate, endDate)
  // A job that runs for just part of a month counts with its full monthly minutes. A visit belongs
  // to the month in which it starts, even if it lasts into the next.
  const capacities = professionals(services, records).map((one) => ({
    userRef: one.userRef,
    managingRole: one.managingRole,
    months: months.map(({ name, begin, end }) => ({
      month: name,
      capacityMinutes: one.capacityMinutes,
      requiredMinutes: sum(one.services.filter(runsIn(begin, end)).map(({ minutes }) => minutes)),
      plannedMinutes: sum(
        one.visits
          .filter(({ dueDate = 0 }) => dueDate >= begin && dueDate < end)
          .map(({ durationInMilliseconds = 0 }) => durationInMilliseconds / minute),
      ),
    })),
  }))
  return { beginDate, endDate, capacities }
}

function reportOf(services: Services, records: Records) {
  const now = Date.now()
  const capacities = professionals(services, records).map((one) => {
    // A span of one millisecond picks the jobs running right now. Jobs without a company drop out
    // of the list and thereby out of the total as well.
    const companies = one.services
      .filter(runsIn(now, now + 1))
      .flatMap(({ companyRef, minutes }) =>
        companyRef ? [{ companyRef, requiredMinutesPerMonth: minutes }] : [],
      )
    return {
      userRef: one.userRef,
      managingRole: one.managingRole,
      workDedication: one.workDedication,
      monthlyCapacityMinutes: one.capacityMinutes,
      monthlyRequiredMinutes: sum(companies.map((company) => company.requiredMinutesPerMonth)),
      companies,
    }
  })
  return { capacities }
}

export default defineArea({
  routes(app, services) {
    /** Of a period, month by month; without one, what a month looks like now. */
    app.post('/tulan/capacity-plan/managing-entity', async (c) => {
      const body = await c.req.text()
      if (!body) return c.json(reportOf(services, c.var.records))
      const { beginDate, endDate } = JSON.parse(body) as { beginDate?: number; endDate?: number }
      // Missing dates become NaN and fail the comparison, so they are refused just like a period
      // that is empty or reversed.
      if (!(Number(beginDate) < Number(endDate))) throw new Refusal(400, 'MALFORMED_REQUEST')
      return c.json(planOf(services, c.var.records, beginDate!, endDate!))
    })
  },
})
