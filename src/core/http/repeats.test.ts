/*
 * These tests drive `myhttp` through a stubbed server and check when a call whose answer was lost
 * may go out a second time. A first attempt ends without an answer, `repeats` keeps a doubt about
 * it, and a later press must open a question before anything is sent. A press is a window event,
 * which `repeats` counts; the tests answer the question by closing the entry in `openDialogs`.
 * Doubts live in module state shared by the tests, so they are cleared after each one.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { openDialogs } from '@/ui/dialogs/dialogs'
import { t } from '@/ui/translate'
import { myhttp } from './myhttp'
import { repeats } from './repeats'
import { testServer } from './testServer'
import type { Method } from './types'

vi.mock('@/ui/dialogs/QuestionDialog.vue', () => ({ default: {} }))
// The doubts are kept in a map of the module, so one left behind would make the same call of a
// later test ask on its first press.
afterEach(() => repeats.forget())

/**
 * It has 24 letters and digits, the length by which `isRepeatable` recognises an id within a path.
 */
const id = '65a1b2c3d4e5f60718293a4b'
/**
 * Each row must fail `isRepeatable`, some in spite of an id. The revision is a PUT with an `_id`,
 * yet its path matches `creatingPut`; `training/complete` has an `_id` too, but is no
 * `recordPath`, so it counts as a command. The zone-like posts such as `blueprint` match
 * `recordPath` and fail only because their data has no id.
 */
const writes: [what: string, method: Method, path: string, data?: unknown, root?: string][] = [
  ['an import', 'POST', 'machinery/import/bulk', { newEntities: [{ _id: id }] }],
  ['an import of employees', 'POST', `company/${id}/employees`, [{ _id: id }]],
  ['an import of accounts', 'POST', 'user/user-import-complete', [{ name: 'Ece' }]],
  ['an import of companies', 'PUT', 'company/company-import/complete', [{ company: {} }]],
  ['the conversion into risks', 'POST', 'risk/import/convert', { newEntities: [] }],
  ['the first save of an assessment', 'PUT', 'form', { name: 'Welding' }],
  ['the first save of a floor plan', 'POST', 'blueprint', { name: 'Ground floor' }],
  ['a service contract', 'POST', 'indenture', { name: 'Contract' }],
  ['an appointment', 'POST', 'appointment', { dueDate: 1 }],
  ['planned appointments', 'POST', 'appointment/auto-generate', {}],
  ['a monitoring check', 'PUT', 'monitorable', { name: 'Extinguishers' }],
  ['an agenda item', 'POST', 'meeting-content', { name: 'Noise' }],
  ['a revision', 'PUT', 'checklist-spec/revision', { _id: id }],
  ['an approval request', 'POST', 'command-request', { contextEntityRef: { _id: id } }],
  ['a unit of the chart', 'POST', 'organizational-unit', { name: 'Plant' }],
  ['a scan report', 'POST', 'pharma/literature-scan-report', { name: 'May' }],
  ['a report to the ministry', 'POST', 'ibys/action/send-ibys/by-id', { id }],
  ['a completed session', 'POST', 'training/complete', { _id: id }],
  ['text messages', 'POST', `custom-training-spec/training-call/perform/${id}`, [id]],
  ['links of a live session', 'POST', 'training/create-sync-training', { trainingSessionId: id }],
  ['the call to a drill', 'GET', `drill/send-drill-call/${id}`],
  ['the call to a meeting', 'GET', `meeting/send-meeting-call/${id}`],
  ['a report by mail', 'POST', 'report-mail', { recipients: ['ece@example.com'] }],
  ['a message at the gate', 'GET', `subcontractor-employee/send/job-start-sms/${id}/5321234567`],
  ['a prescription', 'GET', `prescription/sign/perform/${id}`],
  ['a new tenant', 'PUT', 'create-mngorg', { managingOrganization: {} }, 'admin'],
]

// Four presses lead to two requests: the first attempt, and the one repeat that was agreed to.
it.each(writes)('%s whose answer was lost is not sent again without a question', async (_, ...call) => {
  const [method, path, data, root = 'tulan'] = call
  const server = testServer(() => null)
  const press = () => {
    // A doubt only counts when its `press` is lower than the present count. Without this event the
    // repeat would pass as part of the first action and be sent unasked.
    window.dispatchEvent(new Event('click'))
    return myhttp({ method, root, segments: path.split('/'), data, confirmation: '' })
  }
  // Nothing is in doubt yet, so this goes out without a dialog. The null answer makes `fetch`
  // throw, which ends as status 0.
  await press()
  // A gateway error from 502 upwards leaves the same doubt as a lost connection, so the agreed
  // repeat must not settle the matter.
  server.answer = () => ({ status: 504 })
  // Refused, nothing is sent; agreed, the call is sent and gets the 504, which renews the doubt;
  // so the third press is asked again.
  for (const isWanted of [false, true, false]) {
    const again = press()
    // The press can't be awaited before its dialog is closed, as it waits for that answer itself.
    await vi.waitFor(() => expect(openDialogs).toHaveLength(1))
    openDialogs[0]!.close(isWanted)
    await again
  }
  expect(server.seen).toHaveLength(2)
})

// Both names give the same `callId`, because the data of an ordinary write counts only through its
// related records. What tells the two apart here is solely whether something was pressed in
// between.
it('what one press goes on to send is not asked about, and leaves the doubt', async () => {
  // The request is noted before it is answered, so the length is 1 during the first one: that one
  // is lost and later ones succeed.
  const server = testServer(() => (server.seen.length === 1 ? null : {}))
  const add = (name: string) =>
    myhttp({ method: 'POST', root: 'tulan', segments: ['meeting-content-item'], data: { name } })
  await add('Noise')
  // No press came since the failure, so there is no question. For the same reason `noteSuccess`
  // finds no doubt to delete, and the one about the first call stays.
  expect((await add('Dust')).ok).toBe(true)
  // Typing counts as a press as well, so from here on the old doubt applies.
  window.dispatchEvent(new Event('keydown'))
  const again = add('Noise')
  await vi.waitFor(() => expect(openDialogs).toHaveLength(1))
  openDialogs[0]!.close()
  await again
  expect(server.seen).toHaveLength(2)
})

// Only a strict null means that nothing was found. A rejected search is caught and becomes
// undefined, which leads to the same cautious text as a search without a result.
it.each<[string, () => Promise<unknown>, string]>([
  ['was looked for and not found', async () => null, 'NOT_FOUND'],
  ['could not be looked for', () => Promise.reject(new Error('No line')), 'AGAIN_MESSAGE'],
  ['is known to nobody', async () => undefined, 'AGAIN_MESSAGE'],
])('the question says whether the first attempt %s', async (_what, findOutcome, text) => {
  testServer(() => null)
  const press = () => {
    window.dispatchEvent(new Event('click'))
    return myhttp({ method: 'POST', root: 'tulan', segments: ['zone'], data: { name: 'Depot' }, findOutcome })
  }
  await press()
  const again = press()
  await vi.waitFor(() => expect(openDialogs).toHaveLength(1))
  // The key is translated here too, so the test depends on which message is chosen and not on its
  // wording.
  expect(openDialogs[0]!.props.message).toBe(t(`SERVICE_MESSAGES.MAY_BE_DONE.${text}`))
  openDialogs[0]!.close()
  await again
})
