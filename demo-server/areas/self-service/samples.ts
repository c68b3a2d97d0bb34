/*
 * Seeds one employee's own view of the system: reports they made, a task they have, a reminder,
 * notifications and a certificate. The account leads to the employee, and the employee to the site
 * on which everything else is placed. Order matters, because the task refers to the first report
 * and the notifications quote both.
 */
import { defineArea, type SeedContext } from '../../areas.ts'
import type { Reference } from '../../context.ts'
import { namedRecordId } from '../../records/recordIds.ts'
import { sampleUserId, userRef } from '../../seed/accounts.ts'
import { samplePdf } from '../../seed/drawings.ts'
import { at, day } from '../../seed/random.ts'
import { refTo } from '../../seed/samples.ts'
import { addSampleDocument } from '../documents/resources.ts'

/** What the employee with the self-service account has reported, has to do and was told. */
function fill({ samples, sites, store }: SeedContext): void {
  const { employeeRef } = store.get('user', sampleUserId('employee'))! as unknown as {
    employeeRef: Reference
  }
  const self = store.get('employee', employeeRef._id)!
  // The account's employee must work at one of the seeded sites, as all that follows is built on
  // that site.
  const site = sites.find(({ employees }) => employees.some(({ _id }) => _id === self._id))!
  const author = userRef('employee')
  // Fields common to every report, with `fields` last so that a caller can replace them. The zone
  // is the site's second; a site with a single zone gives an empty list.
  const report = (path: string, days: number, state: string, description: string, fields = {}) =>
    samples.of(path, site, {
      name: description,
      description,
      state,
      channel: 'MOBILE_APP',
      origin: 'EMPLOYEE_USER',
      createdByRef: author,
      creationDate: at(days, 10),
      zoneRefs: site.zones.slice(1, 2),
      stemmingEntityRefs: [],
      ...fields,
    })

  // Kept in a variable because the task and a notification refer to it. The score is written out
  // and has to match its factors: 4 × 3 = 12.
  const spill = report('non-conformity', 26, 'ActionPlanned', 'CNC hattının önünde yağ birikiyor.', {
    findingDate: at(26, 10),
    domainContext: 'HSE',
    supervisingUserRef: site.safety,
    riskScoring: { _class: '.MatrixRiskScoring', probability: 4, severity: 3, riskScore: 12 },
  })
  report('near-miss', 61, 'Completed', 'Forklift geri çıkarken yaya yoluna girdi, kimseye çarpmadı.', {
    date: at(61, 9),
  })
  report('suggestion', 9, 'AwaitingApproval', 'Taşlama tezgâhlarının yanına göz duşu konulsun.', {
    assigneeRefs: [],
  })

  // `at` counts days back, so the negative number puts the due date 14 days ahead and the task is
  // still in time. The employee is the assignee while the site's safety user supervises.
  const task = samples.of('preventive', site, {
    name: 'Tezgâh önündeki yağı her vardiya sonunda temizle',
    state: 'Open',
    cpaType: 'CORRECTIVE',
    capaBehaviour: { _class: '.ActionBehaviour' },
    creationDate: at(20, 11),
    dueDate: at(-14, 17),
    assigneeRefs: [employeeRef],
    supervisingUserRef: site.safety,
    stemmingEntityRefs: [refTo('non-conformity', spill)],
    channel: 'WEB',
  })
  // Report and task point to each other, so this half of the link has to wait until the task
  // exists.
  spill.stemmingEntityRefs = [refTo('preventive', task)]

  // `isPersonal` together with the employee in `relatedEntities` makes this a reminder that only
  // this person is shown.
  samples.of('summary', site, {
    _class: '.EmployeesSummary',
    isPersonal: true,
    summaryType: 'DAILY',
    summaryGroupRef: { _id: 'EXAMINATION', name: 'EXAMINATION' },
    summaryDetailName: 'Periyodik muayene',
    count: 1,
    relatedEntities: [employeeRef],
    creationDate: at(1, 7),
  })

  // The last number is the age in days: the report was accepted 24 days ago, two days after it was
  // made, and the task was announced on the day of its creation.
  const told = [
    ['A task for you', `“${task.name}” has been assigned to you.`, refTo('preventive', task), 20],
    ['Your report was accepted', `“${spill.name}” is being worked on.`, refTo('non-conformity', spill), 24],
  ] as const
  // The position is part of the id, which keeps the two notifications apart. Each stays valid for
  // 90 days from its own creation, so the one made 20 days ago has 70 left.
  for (const [index, [subject, content, entityRef, days]] of told.entries())
    store.put('message/notification', {
      _id: namedRecordId(`notification employee ${index}`),
      ownerId: site.ownerId,
      userId: author._id,
      subject,
      content,
      entityRef,
      priority: 'MODERATE',
      read: false,
      creationDate: at(days, 12),
      validUntil: at(days, 12) + 90 * day,
    })

  addSampleDocument(store, {
    owner: self,
    companyRef: site.companyRef,
    name: 'Forklift operatör belgesi.pdf',
    category: 'RC104',
    age: 300,
    file: {
      mimeType: 'application/pdf',
      data: samplePdf('Forklift Operatör Belgesi', [String(self.name), 'G sınıfı']),
    },
    validFor: 1825,
  })
}

/**
 * The other seeds named here have to run first.
 */
export default defineArea({ seeds: { selfService: { after: ['incidents', 'notifications'], fill } } })
