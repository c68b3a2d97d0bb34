/*
 * Answers what a job's people have to do at a company in a year, once as JSON and once as a
 * printed plan. Both routes go through reportOf, which calls workOf for each kind of record and
 * files the result under the kind's name in the user's language. workOf narrows the company's
 * records by year and by the people assigned to the job. The PDF route flattens the same groups
 * into rows, so both answers rest on one selection.
 */
import { defineArea } from '../../areas.ts'
import type { Reference } from '../../context.ts'
import { type Records, typeOf } from '../../records/records.ts'
import type { StoredRecord } from '../../records/store.ts'
import { printPlan } from '../organisation/planPrint.ts'

interface Work extends StoredRecord {
  dueDate?: number
  state?: string
  assigneeRefs?: Reference[]
  supervisingUserRef?: Reference
}

interface Job extends StoredRecord {
  jobOwningEntity?: Reference
  jobAssignments?: { userRef?: Reference }[]
}

const kinds = [
  { path: 'preventive', tr: 'Düzeltici ve önleyici faaliyetler', en: 'Corrective and preventive actions' },
  { path: 'simple-task', tr: 'Görevler', en: 'Tasks' },
]

const usersOf = ({ jobAssignments = [] }: Job) => jobAssignments.map(({ userRef }) => userRef?._id)

/** The work of a job's people; what is done by nobody of the company's jobs stands in the plan of each. */
function workOf(records: Records, path: string, companyId: string, job: Job, year: string): Work[] {
  const others = records.all<Job>('job').filter(({ jobOwningEntity }) => jobOwningEntity?._id === companyId)
  // With user 1 on this job and user 2 on another job of the company, work of user 2 is left out
  // here, while work of user 3, who has no job there, is kept for both jobs.
  const [own, all] = [usersOf(job), others.flatMap(usersOf)]
  // Work without a due date passes for whatever year is asked and sorts to the end, because it
  // counts as Infinity. A missing includeInActivityReport counts as yes; only an explicit false
  // drops the record.
  return records
    .query<Work>(path, { companyIds: [companyId], notPaged: true })
    .filter(({ includeInActivityReport }) => includeInActivityReport !== false)
    .filter(({ dueDate }) => year === '0' || !dueDate || String(new Date(dueDate).getFullYear()) === year)
    .filter(({ assigneeRefs = [], supervisingUserRef }) => {
      const people = [...assigneeRefs, supervisingUserRef].map((person) => person?._id)
      return people.some((id) => own.includes(id)) || !people.some((id) => all.includes(id))
    })
    .toSorted((one, other) => (one.dueDate ?? Infinity) - (other.dueDate ?? Infinity))
    .map((work) => ({ ...work, _class: typeOf(path).className }))
}

/** By the names of the groups; the year "0" stands for all of them. */
function reportOf(records: Records, companyId: string, jobId: string, year: string): Record<string, Work[]> {
  const language = records.user.languageId.toLowerCase() === 'tr' ? 'tr' : 'en'
  const job = records.get<Job>('job', jobId)
  const groups = kinds.map(
    (kind) => [kind[language], workOf(records, kind.path, companyId, job, year)] as const,
  )
  // Kinds without work are dropped, so a job with nothing to do gives an empty object.
  return Object.fromEntries(groups.filter(([, work]) => work.length))
}

export default defineArea({
  routes(app) {
    app.get('/tulan/simple-task/activity-report/company/:company/job/:job/:year', (c) => {
      const { company, job, year } = c.req.param()
      c.var.records.get('company', company)
      return c.json({ groupedScheduleables: reportOf(c.var.records, company, job, year) })
    })
    app.get('/tulan/simple-task/planning-table/pdf/:company/:job/:year', (c) => {
      const { records } = c.var
      const { company, job, year } = c.req.param()
      // A row carries exactly one date. The _class that workOf stamped on the record decides
      // hasTime: false for preventive actions, true for tasks.
      return printPlan(c, {
        title: { tr: 'Yıllık çalışma planı', en: 'Annual activity plan' },
        year,
        company: records.get('company', company),
        job: records.get('job', job),
        rows: Object.entries(reportOf(records, company, job, year)).flatMap(([group, work]) =>
          work.map(({ _class, name, assigneeRefs, dueDate, state }) => ({
            group,
            name: String(name),
            assigneeRefs,
            dates: [
              {
                dueDate,
                completed: state === 'Completed',
                hasTime: _class !== typeOf('preventive').className,
              },
            ],
          })),
        ),
      })
    })
  },
})
