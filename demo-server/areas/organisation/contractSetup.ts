/*
 * Serves the figures and pictures needed when a contract is set up: who already works on it, how
 * many minutes of visits a company requires, how busy the users of a role are, and a drawing of
 * the process stages. The first and the third answer are worked out from stored jobs, the second
 * from `visitMinutes` and the company's own data. The seed adds staff to the starter tenant.
 */
import { createUser } from '../../access/tenants.ts'
import { defineArea } from '../../areas.ts'
import type { Reference, User } from '../../context.ts'
import type { StoredRecord } from '../../records/store.ts'
import { notFound, Refusal } from '../../refusal.ts'
import { sampleEmail, sampleUserId } from '../../seed/accounts.ts'
import { starterId } from '../../seed/tenants.ts'
import { jobContracts } from './workLists.ts'

/**
 * The fields are optional because a job may lack them; the readers below fall back to an empty
 * list, zero or an open period.
 */
interface Job extends StoredRecord {
  jobOwningEntity?: Reference
  eventContractRef?: Reference
  jobAssignments?: { userRef?: Reference }[]
  requiredVisits?: Record<string, { monthlyRequiredMinutes?: number }>
  durationScope?: { startDate?: number; endDate?: number }
}

/** Minutes a month for each employee, by role and hazard class. */
export const visitMinutes: Record<string, Record<string, number>> = {
  SAFETY_SPECIALIST: { LOW: 10, NORMAL: 20, HIGH: 40 },
  DOCTOR: { LOW: 5, NORMAL: 10, HIGH: 15 },
  HEALTH_SUPPORT: { LOW: 0, NORMAL: 0, HIGH: 15 },
}
/** Of full-time work. */
export const monthlyCapacityMinutes = 11_700

/**
 * An assignment without a user gives undefined, so the result can hold gaps.
 */
const assigneeIds = ({ jobAssignments = [] }: Job) => jobAssignments.map(({ userRef }) => userRef?._id)

const stages = {
  en: ['First assessment', 'Training', 'Measurements', 'Risk assessment', 'Protective equipment'],
  tr: ['İlk değerlendirme', 'Eğitim', 'Ortam ölçümleri', 'Risk değerlendirmesi', 'KKD seçimi'],
}

/**
 * Draws the names as a row of boxes joined by arrows. Names go into the markup as they are, so
 * they must not hold characters such as & or <.
 */
function diagramOf(names: string[]): string {
  const boxes = names.map((name, index) => {
    // Boxes are 160 wide with a gap of 30, hence the step of 190. The second box starts at 200 and
    // ends at 360, where the arrow to the third one, at 390, begins. The first box has no arrow.
    const x = 10 + index * 190
    const arrow = index ? `<path d="M${x - 30} 40h28m-7-5l7 5-7 5" fill="none" stroke="#51606e"/>` : ''
    const box = `<rect x="${x}" y="10" width="160" height="60" rx="8" fill="#e7eff1" stroke="#0b5f73"/>`
    return `${arrow}${box}<text x="${x + 80}" y="45" text-anchor="middle">${name}</text>`
  })
  // Leaves a margin of 10 on the right as on the left: five boxes give 940, and the last one ends
  // at 930.
  const width = names.length * 190 - 10
  const size = `width="${width}" height="80" viewBox="0 0 ${width} 80"`
  return `<svg xmlns="http://www.w3.org/2000/svg" ${size} font-family="sans-serif" font-size="14">${boxes.join('')}</svg>`
}

const starterStaff = {
  cem: ['Cem', 'Özbay', 'SAFETY_SPECIALIST'],
  pelin: ['Pelin', 'Akarsu', 'SAFETY_SPECIALIST'],
  rana: ['Rana', 'Erdinç', 'DOCTOR'],
  umut: ['Umut', 'Sayın', 'HEALTH_SUPPORT'],
} as const

export default defineArea({
  routes(app) {
    app.get('/tulan/company/contract-owner/:company/:contract', (c) => {
      const { _id } = c.var.records.get('company', c.req.param('company'))
      const jobs = c.var.records
        .all<Job>('job')
        .filter((job) => job.jobOwningEntity?._id === _id)
        .filter((job) => job.eventContractRef?._id === c.req.param('contract'))
      // A user assigned to several jobs of this contract is named once.
      return c.json([...new Set(jobs.flatMap(assigneeIds))])
    })

    app.get('/tulan/company/required-visit/:company/:role', (c) => {
      const company = c.var.records.get('company', c.req.param('company'))
      // A company without a class counts as LOW, and an unknown role or class requires nothing. A
      // doctor at a HIGH company with 50 employees needs 15 × 50 = 750 minutes a month.
      const minutes = visitMinutes[c.req.param('role')]?.[String(company.warningClassification ?? 'LOW')] ?? 0
      return c.json(minutes * Number(company.totalEmployeeCount ?? 0))
    })

    app.post('/tulan/capacity-plan/role/:role', async (c) => {
      const role = c.req.param('role')
      const { beginDate, endDate } = await c.req.json<{ beginDate?: number; endDate?: number }>()
      if (!beginDate || !endDate) throw new Refusal(400, 'MALFORMED_REQUEST')
      // Keeps jobs whose period overlaps the asked one, both ends included. A job without a start
      // has run since the beginning of time, one without an end goes on for good.
      const running = c.var.records
        .all<Job>('job')
        .filter(({ durationScope: period }) => (period?.startDate ?? 0) <= endDate)
        .filter(({ durationScope: period }) => (period?.endDate ?? Infinity) >= beginDate)
      // Adds up the minutes required of the role over the running jobs of one user. A job shared
      // by two users counts in full for both, as it is not divided.
      const minutesOf = (userId: string) =>
        running
          .filter((job) => assigneeIds(job).includes(userId))
          .reduce((sum, job) => sum + (job.requiredVisits?.[role]?.monthlyRequiredMinutes ?? 0), 0)
      const capacities = c.var.records.query<User>('user', { roles: [role] }).map(({ _id, name }) => ({
        userRef: { type: 'MANAGING_USER', _id, name },
        monthlyCapacityMinutes,
        monthlyRequiredMinutes: minutesOf(_id),
      }))
      return c.json({ role, beginDate, endDate, capacities })
    })

    // Registered with and without the closing slash, so that both forms of the address reach the
    // drawing.
    app.on(
      'GET',
      ['diagram', 'diagram/'].map((end) => `/tulan/simple-task/process-definition/:id/${end}`),
      (c) => {
        // The id only has to belong to some contract; the stages drawn are the same for all of
        // them.
        if (!jobContracts.some((one) => one.processDefinitionId === c.req.param('id'))) throw notFound()
        const names = c.var.user.languageId.toLowerCase() === 'tr' ? stages.tr : stages.en
        return c.body(diagramOf(names), 200, { 'Content-Type': 'image/svg+xml' })
      },
    )
  },
  seeds: {
    starterStaff: {
      fill({ store }) {
        // The key gives both the id and the e-mail address of the user, so renaming one changes
        // both.
        for (const [key, [givenName, surname, role]] of Object.entries(starterStaff)) {
          const user = { _id: sampleUserId(key), email: sampleEmail(key), givenName, surname }
          createUser(store, { ...user, ownerIds: [starterId], roles: [role, 'DEFAULT_USER_MANAGED_MANENT'] })
        }
      },
    },
  },
})
