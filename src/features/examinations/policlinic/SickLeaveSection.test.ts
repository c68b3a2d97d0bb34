/*
 * Checks that saving a health record updates its sick leave report field by field, keeping what a
 * colleague changed on the report meanwhile. A small fake server holds one examination and one
 * report in variables; the test mounts the section, saves through the screen and reads the report
 * back from there. Each case first saves both fields, then lets one change on the server while the
 * other changes in the form.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import { defineComponent, h, ref } from 'vue'
import { testServer } from '@/core/http/testServer'
import { page } from '@/core/page'
import { SessionUser } from '@/core/session/sessionUser'
import type { Examination } from '../examination/examination'
import type { Health } from '../healthRecord/health'
import { useHealthRecord } from '../healthRecord/useHealthRecord'
import type { SickLeave } from './sickLeave'
import SickLeaveSection from './SickLeaveSection.vue'

const [ada, ben, eve] = ['Ada', 'Ben', 'Eve'].map((name) => ({ _id: name, name, type: 'MANAGING_USER' }))
const accident = 'OCCUPATIONAL_ACCIDENT'

/** On the server. */
let examination: Examination
/**
 * Replaced by each write to the server and, further down, by the test itself to play the
 * colleague.
 */
let report: SickLeave
testServer(({ method, path, body }) => {
  const isReport = path.startsWith('tulan/examinationReport')
  // Has to come before the writes: a query that isn't a GET would otherwise be stored as a record.
  if (path.endsWith('/query')) return { body: { list: isReport ? [report] : [] } }
  if (method !== 'GET' && isReport) report = body as SickLeave
  else if (method !== 'GET') examination = body as Examination
  return { body: isReport ? report : examination }
})

async function open(): Promise<Health<Examination>> {
  // Assigned in `setup`, which runs during `mount`, so it is set before the function returns.
  let health!: Health<Examination>
  const given = ref(examination)
  const Page = defineComponent({
    setup() {
      health = useHealthRecord<Examination>({
        address: 'examination',
        record: () => given.value,
        employee: () => ({ _id: 'e' }),
        parts: ['report'],
      })
      return () => h(SickLeaveSection, { health })
    },
  })
  mount(Page, { global: { stubs: { SubRecord: true } } })
  // Lets the requests made on mounting finish, so the report is there before anything is edited.
  await flushPromises()
  return health
}

// In the first case the form still says `GENERAL_EXAMINATION`, which alone would give `EXAM`; the
// colleague's `INCIDENT` has to survive while the physician becomes Eve. The second is the
// reverse: Dr Fox stays and the reason turns to `INCIDENT`.
test.each<[string, Partial<SickLeave>, Partial<Examination>, unknown[]]>([
  ['reason', { examinationReportContext: 'INCIDENT' }, { assigneeRefs: [eve!] }, ['INCIDENT', 'Eve']],
  ['physician', { doctorName: 'Dr Fox' }, { examinationReason: accident }, ['INCIDENT', 'Dr Fox']],
])(
  'a %s that a colleague enters on the sick leave’s own page stays while the other changes here',
  async (_, theirs, mine, expected) => {
    page.user = new SessionUser({ _id: 'me', account: { _id: 'me', permissionsMap: {} } })
    const common = { stemmingEntityRefs: [{ _id: 'x', type: '' }], createdByRef: ada }
    examination = { ...common, _id: 'x', examinationReason: accident, assigneeRefs: [ada!] }
    report = { ...common, _id: 'r', examinationReportContext: 'INCIDENT', doctorName: 'Ada', doctorId: 'Ada' }
    const health = await open()
    const save = async (changed: Partial<Examination>) => {
      Object.assign(health.record, changed)
      await health.screen.save()
      return [report.examinationReportContext, report.doctorName]
    }
    // This first save shows that both fields follow the examination as long as nobody else touches
    // the report.
    await health.screen.edit()
    expect(await save({ examinationReason: 'GENERAL_EXAMINATION', assigneeRefs: [ben!] })).toEqual([
      'EXAM',
      'Ben',
    ])
    await health.screen.edit()
    // Comes after `edit` and before the save, so the form doesn't know of it when the user makes
    // the other change.
    report = { ...report, ...theirs }
    expect(await save(mine)).toEqual(expected)
  },
)
