/*
 * Mounts a page around `useHealthRecord`, with a child that holds a referral, rows of vital signs
 * and a read-only part, and checks what a save, cancel or delete sends to a test server and leaves
 * in the form. `open` fills the shared handles `health`, `referral`, `vitals` and `readOnly`; the
 * tests act through them and read the requests with `writes` and `lastBody`. What the server
 * answers is steered by `failing`, `onServer` and `referralNow`, which are reset before each test.
 * `signIn` has to come before `open`, because the right to complete is read once, during setup.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { defineComponent, h, ref } from 'vue'
import { offline } from '@/core/http/hooks'
import { testServer } from '@/core/http/testServer'
import { page } from '@/core/page'
import { SessionUser } from '@/core/session/sessionUser'
import { ManagingEntity } from '@/core/tenants/managingEntity'
import { hasUnsavedWork } from '@/framework/records/lifeCycle/unsavedWork'
import { confirm } from '@/ui/dialogs/dialogs'
import { toasts } from '@/ui/messages/myalert'
import type { Health, SubRecord } from './health'
import type { HealthRecord } from './healthRecord'
import type { AssessmentResult } from './healthRules'
import { type LinkedRecords, useLinkedRecords } from './useLinkedRecords'
import { useHealthRecord } from './useHealthRecord'
import { useSubRecord } from './useSubRecord'

// Vitest hoists this above the imports, so the code under test gets these dialogs as well. No
// window opens; a test decides what the user answers through `confirm`.
vi.mock('@/ui/dialogs/dialogs', () => ({
  ask: vi.fn(),
  confirm: vi.fn(),
  inform: vi.fn(),
  openForm: vi.fn(),
  openDialogs: [],
}))
vi.mock('@/core/assetFile', () => ({ readAssetFile: async () => ({}) }))

interface Referral extends HealthRecord {
  description?: string
}

const server = testServer()
/** Paths of writes that fail once. */
let failing: string[] = []
/** Vital signs as the server has them by now. */
let onServer: HealthRecord[] = []
/** What a colleague has changed in the referral since; null once it is deleted. */
let referralNow: Referral | null = {}
/**
 * Method and path of what changes data, in the order it was sent. A path that ends in `/query`
 * only reads, whatever its method, so it is left out.
 */
const writes = () =>
  server.seen.flatMap(({ method, path }) =>
    method === 'GET' || path.endsWith('/query') ? [] : `${method} ${path}`,
  )
/**
 * The path must match exactly, so a DELETE with an id at its end isn't found. Without a match this
 * is undefined despite the cast, and reading a field of it throws.
 */
const lastBody = (path: string) => server.seen.findLast((seen) => seen.path === path)?.body as HealthRecord

function signIn(...rights: string[]): void {
  const held = [...rights, 'UI_GENERAL_MODIFY', 'MODULE_HEALTHDATA_STATE']
  // The later spread wins: a right that is passed in turns its `false` here into `true`. Without
  // arguments the user may edit but not complete.
  const permissionsMap = {
    OTHERUSER_RELATED_DATA_MODIFY: false,
    MANDATORY_EXAMINATION_COMPLETE: false,
    ...Object.fromEntries(held.map((right) => [right, true])),
  }
  const user = new SessionUser({
    _id: 'me',
    managingRoles: ['DOCTOR'],
    account: { _id: 'me', name: 'Me', permissionsMap },
  })
  user.managingEntities = [
    new ManagingEntity({ _id: 't', activeModules: [{ module: { _id: 'HEALTHDATA_STATE' } }] }),
  ]
  page.user = user
}

let health: Health
let referral: SubRecord<Referral>
let vitals: LinkedRecords<HealthRecord>
let readOnly: SubRecord

/**
 * Shows the record on a new page and points the shared handles to it. A second call in the same
 * test replaces the handles, so the earlier page can't be reached through them any more.
 */
async function open(examination: HealthRecord): Promise<void> {
  const Parts = defineComponent({
    setup() {
      vitals = useLinkedRecords({
        ...{ health, part: 'vitals', address: 'health-vital' },
        // A row that has a state takes over the one of the examination when it is sent; a row
        // without one goes as it is.
        toSend: (row) => (row.state ? { ...row, state: health.record.state } : row),
      })
      // The three callbacks matter to different tests: `newRecord` copies the notes only when a
      // referral is made, `follow` hands on the diagnoses later too, and `isClosed` marks a
      // referral that no longer follows.
      referral = useSubRecord<Referral>({
        health,
        part: 'referral',
        address: 'healthcare/examination-referral',
        query: (id) => ({ stemmingEntityRefIds: [id] }),
        newRecord: () => ({ description: health.record.notes }),
        isClosed: ({ notes }) => notes === 'Closed',
        follow: (record) => void (record.diagnosisList = health.record.diagnosisList),
      })
      // Present without being switched on, because of `always`, and shown without ever being sent,
      // because of `isReadOnly`.
      readOnly = useSubRecord({
        health,
        part: 'exposure',
        address: 'employee-owned-job-risks',
        query: (id) => ({ stemmingEntityRefIds: [id] }),
        newRecord: () => ({ notes: 'Noise' }),
        always: true,
        isReadOnly: true,
      })
      return () => h('p')
    },
  })
  const given = ref(examination)
  const Page = defineComponent({
    setup() {
      // Assigned in the parent's setup, which runs before that of `Parts`; the child's calls need
      // `health` to be there.
      health = useHealthRecord<HealthRecord>({
        address: 'examination',
        record: () => given.value,
        employee: () => ({ _id: 'e' }),
        completionRight: 'MANDATORY_EXAMINATION_COMPLETE',
        parts: ['referral', 'vitals'],
        // Only the referral depends on a choice: the result MAYWORK hides it, any other result or
        // none shows it.
        isShown: (part, { result }) => part !== 'referral' || result !== 'MAYWORK',
        prepare: (record) => void (record.notes = record.notes?.trim()),
      })
      return () => h(Parts)
    },
  })
  mount(Page)
  // Lets the reads that the page starts by itself finish, so that clearing the list afterwards
  // leaves a test only the requests it causes.
  await flushPromises()
  server.seen.length = 0
}

// Everybody starts as a user who may complete, with a server that stores whatever it gets and a
// user who says yes to each question. `mockReset` also drops a single answer that an earlier test
// left unused.
beforeEach(() => {
  signIn('MANDATORY_EXAMINATION_COMPLETE')
  failing = []
  onServer = []
  referralNow = {}
  vi.mocked(confirm).mockReset().mockResolvedValue(true)
  let made = 0
  // The order of the cases matters: queries are answered before writes are looked at, so a path in
  // `failing` makes only the write fail and never the read that precedes it.
  server.answer = async ({ method, path, body }) => {
    if (path.endsWith('/query')) {
      const { ids = [] } = body as { ids?: string[] }
      // A referral is found by id only, with `referralNow` as its content. A query by origin
      // brings no ids and gets an empty list, so no referral is stored when a page opens.
      const stored = ids.flatMap((_id) => (referralNow ? { ...referralNow, _id } : []))
      return { body: { list: path.startsWith('tulan/health-vital') ? onServer : stored } }
    }
    if (method === 'DELETE') return { body: { removed: true } }
    if (failing.includes(path)) {
      // Taken out at once, so the next try at the same path succeeds.
      failing = failing.filter((one) => one !== path)
      return { status: 500, body: {} }
    }
    // An `_id` in the body wins over the one made here. A failed write returns earlier and uses up
    // no number, so the first record stored without an id is `new0`.
    return { body: { _id: `new${made++}`, ...(body as object) } }
  }
})

// The examination is stored, but the referral's request gets no answer, so it has to keep its id:
// a second one could be stored beside the first. The notes typed by hand survive the switching,
// while the description, merely copied from the examination, is taken afresh and becomes "Dust".
test('what was entered in a record that is switched off by mistake is there again, also after a lost answer', async () => {
  await open({ notes: 'Short of breath' })
  await referral.switchTo(true)
  const { _id } = referral.record
  referral.record.notes = 'Eye clinic'
  const { answer } = server
  // `null` stands for a request without an answer, which the caller sees as status 0. Only the
  // write of the referral is lost; its queries end in `/query` and go through.
  server.answer = async (call) => (call.path.endsWith('examination-referral') ? null : answer!(call))
  await expect(health.screen.save()).rejects.toMatchObject({ status: 0 })
  await referral.switchTo(false)
  health.record.notes = 'Dust'
  await referral.switchTo(true)
  // The server may have it.
  expect(referral.record).toMatchObject({ _id, notes: 'Eye clinic', description: 'Dust' })
  // Without fields, switching on brings back what was there. With fields a new start is made from
  // them: the notes are gone, and it is this new content that the next switching brings back.
  const switchAgain = async (fields?: Partial<Referral>) => {
    await referral.switchTo(false)
    await referral.switchTo(true, fields)
    return [referral.record.notes, referral.record.description]
  }
  expect(await switchAgain()).toEqual(['Eye clinic', 'Dust'])
  expect(await switchAgain({ description: 'Copied' })).toEqual([undefined, 'Copied'])
  expect(await switchAgain()).toEqual([undefined, 'Copied'])
  server.answer = answer
  await health.screen.save()
})

test('what a choice hides stays as it was entered, and is stored only if it is shown', async () => {
  await open({ _id: 'x', _class: 'AdHocExamination', result: 'RESTRICTED', state: 'COMPLETED' })
  // Opens the form and makes sure there is a referral before the result is set, then forgets the
  // requests so far. A referral that is already stored is kept and only gets the given notes.
  const choose = async (result: AssessmentResult, notes?: string) => {
    await health.screen.edit()
    if (!referral.isPresent) await referral.switchTo(true, { notes: 'Eye clinic' })
    if (notes) referral.record.notes = notes
    health.record.result = result
    server.seen.length = 0
  }
  await choose('MAYWORK')
  expect(referral.record.notes).toBe('Eye clinic')
  await health.screen.save()
  expect([writes(), referral.isPresent]).toEqual([['PUT tulan/examination'], false])

  // Here the result changes back before the save, so the referral is shown again and stored with
  // what was typed. The third round thus starts from a stored referral: its hidden change is
  // dropped, and the notes return to "Eye clinic" instead of the whole part disappearing.
  await choose('MAYWORK')
  health.record.result = 'RESTRICTED'
  await health.screen.save()
  expect(lastBody('tulan/healthcare/examination-referral').notes).toBe('Eye clinic')

  await choose('MAYWORK', 'Skin clinic')
  await health.screen.save()
  expect([writes(), referral.record.notes]).toEqual([['PUT tulan/examination'], 'Eye clinic'])
})

// The first save stops at the examination, which has no part name. The second stores it and stops
// at the referral, the third stores that and fails at the vital signs, and the fourth sends the
// rest. That makes two requests for the examination, two for the referral and three for two rows.
test('each step that fails once is named, and the next try stores only what is missing', async () => {
  await open({ _class: 'AdHocExamination', notes: 'Short of breath' })
  await referral.switchTo(true)
  vitals.add({})
  vitals.add({})
  failing = ['tulan/examination', 'tulan/healthcare/examination-referral', 'tulan/health-vital']

  const failed: (string | undefined)[] = []
  for (let time = 0; time < 3; time++) {
    await expect(health.screen.save()).rejects.toMatchObject({ status: 500 })
    failed.push(health.screen.failedPart)
  }
  await health.screen.save()

  expect(failed).toEqual([undefined, 'HEALTH_RECORD.PARTS.referral', 'HEALTH_RECORD.PARTS.vitals'])
  expect(writes()).toEqual([
    'POST tulan/examination',
    'POST tulan/examination',
    'POST tulan/healthcare/examination-referral',
    'POST tulan/healthcare/examination-referral',
    'POST tulan/health-vital',
    'POST tulan/health-vital',
    'POST tulan/health-vital',
  ])
  // The origin is the id the examination got on its second try, so a part can only be sent after
  // the record it belongs to.
  expect(lastBody('tulan/healthcare/examination-referral')).toMatchObject({
    description: 'Short of breath',
    state: 'COMPLETED',
    stemmingEntityRefs: [{ _id: 'new0' }],
  })
  // The repeated tries must not add the same origin again.
  expect(lastBody('tulan/health-vital').stemmingEntityRefs).toHaveLength(1)
})

// The description was copied from the notes when the referral was made, so changing the notes
// later doesn't touch it. The diagnoses are handed on by `follow`, which makes a second PUT
// necessary, until the referral counts as closed.
test('what belongs to a stored record is sent again only when it has to change', async () => {
  await open({ _id: 'x', _class: 'AdHocExamination', state: 'COMPLETED' })
  await health.screen.edit()
  await referral.switchTo(true)
  await health.screen.save()
  await health.screen.edit()
  health.record.notes = 'Changed'
  server.seen.length = 0
  await health.screen.save()
  expect(writes()).toEqual(['PUT tulan/examination'])

  await health.screen.edit()
  health.record.diagnosisList = [{ diagnosisRef: { _id: 'J06' } }]
  server.seen.length = 0
  await health.screen.save()
  expect(writes()).toEqual(['PUT tulan/examination', 'PUT tulan/healthcare/examination-referral'])

  referral.record.notes = 'Closed'
  await health.screen.edit()
  health.record.diagnosisList = []
  server.seen.length = 0
  await health.screen.save()
  expect(writes()).toEqual(['PUT tulan/examination'])
})

// The save asks for the present state first. The referral would change only by following the
// diagnoses, so the colleague's version stays and the form takes it over. The vital signs were
// changed by hand and the server no longer finds them, so they are stored anew, with POST instead
// of PUT.
test.each([
  ['deleted', null],
  ['closed', { notes: 'Closed' }],
])('what a colleague has %s since is stored again only if it was changed here', async (_, since) => {
  await open({ _id: 'x', _class: 'AdHocExamination', state: 'COMPLETED' })
  await health.screen.edit()
  await referral.switchTo(true)
  vitals.add({ _id: 'v' })
  await health.screen.save()
  await health.screen.edit()
  referralNow = since
  // It would follow.
  health.record.diagnosisList = [{ diagnosisRef: { _id: 'J06' } }]
  vitals.replace({ ...vitals.rows.value[0]!, notes: 'Lying down' })
  // It was only chosen here.
  vitals.show([{ _id: 'gone', stemmingEntityRefs: [{ _id: 'other' }] }])
  server.seen.length = 0
  await health.screen.save()
  expect([referral.isPresent, referral.record.notes]).toEqual([!!since, since?.notes])
  expect(writes()).toEqual(['PUT tulan/examination', 'POST tulan/health-vital'])
})

// Without a connection an empty answer only says that the device has no copy. Taking it for a
// deletion would throw away the referral in the form.
test('what a phone doesn’t hold when the line dies in the middle of a save isn’t taken for deleted', async () => {
  await open({ _id: 'x', _class: 'AdHocExamination', state: 'COMPLETED' })
  await health.screen.edit()
  await referral.switchTo(true)
  await health.screen.save()
  await health.screen.edit()
  health.record.diagnosisList = [{ diagnosisRef: { _id: 'J06' } }]
  referralNow = null
  const line = vi.spyOn(offline, 'isOffline')
  // Looked at anew on each call: the connection holds until the referral's query is the latest
  // request, so the examination before it is still stored normally.
  line.mockImplementation(() => !!server.seen.at(-1)?.path.endsWith('examination-referral/query'))
  server.seen.length = 0
  await health.screen.save()
  line.mockRestore()
  expect(referral.isPresent).toBe(true)
  expect(writes()).toEqual(['PUT tulan/examination', 'PUT tulan/healthcare/examination-referral'])
})

const referralPath = 'tulan/healthcare/examination-referral'
/**
 * Loses the answer to a PUT on exactly this path and then lets the server answer again. What the
 * save would have sent after this step isn't sent.
 */
async function saveWithoutAnswer(lostPath: string): Promise<void> {
  const { answer } = server
  server.answer = (call) => (call.method === 'PUT' && call.path === lostPath ? null : answer(call))
  await expect(health.screen.save()).rejects.toMatchObject({ status: 0 })
  server.answer = answer
}

// After a lost answer the last confirmed state proves nothing: the server may already have "Skin
// clinic". So going back to "Eye clinic" has to be sent, although it equals what was stored
// before. The first save stops at the referral; the rows go out in the second, lose their answer
// as well, and are set back by the third.
test('what was sent without an answer and then set back is set back on the server too', async () => {
  await open({ _id: 'x', _class: 'AdHocExamination', state: 'COMPLETED' })
  await health.screen.edit()
  await referral.switchTo(true, { notes: 'Eye clinic' })
  vitals.add({ _id: 'v', notes: 'Sitting' })
  await health.screen.save()
  await health.screen.edit()
  const row = vitals.rows.value[0]!
  onServer = [row]
  referral.record.notes = 'Skin clinic'
  vitals.replace({ ...row, notes: 'Standing' })
  await saveWithoutAnswer(referralPath)
  referral.record.notes = 'Eye clinic'
  await saveWithoutAnswer('tulan/health-vital')
  vitals.replace(row)
  await health.screen.save()
  expect(lastBody(referralPath).notes).toBe('Eye clinic')
  expect(lastBody('tulan/health-vital').notes).toBe('Sitting')
})

const cold = { diagnosisRef: { _id: 'J06' } }
// In the last case the diagnoses have changed too, so the referral would have to follow; being
// closed, it is still left alone.
test.each([
  ['deleted', null, undefined],
  ['closed', { notes: 'Closed' }, undefined],
  ['closed', { notes: 'Closed' }, [cold]],
])(
  'what a colleague has %s since it was sent without an answer is left as it is once it was set back here',
  async (_, since, diagnosisList) => {
    await open({ _id: 'x', _class: 'AdHocExamination', state: 'COMPLETED' })
    await health.screen.edit()
    await referral.switchTo(true, { notes: 'Eye clinic' })
    await health.screen.save()
    await health.screen.edit()
    health.record.diagnosisList = diagnosisList
    referral.record.notes = 'Skin clinic'
    await saveWithoutAnswer(referralPath)
    referral.record.notes = 'Eye clinic'
    // The server did get the lost request, so the colleague worked on that version: all its fields
    // stay, apart from the notes that closing it changed.
    referralNow = since && { ...lastBody(referralPath), ...since }
    server.seen.length = 0
    await health.screen.save()
    // Not even the examination is sent, since the save that broke off had already stored it and
    // nothing in it has changed since.
    expect(writes()).toEqual([])
    expect(referral.isPresent).toBe(!!since)
    expect({ ...referral.record }).toMatchObject({ ...referralNow })
  },
)

// Until it is stored, a referral exists only in the form, so cancelling needs no request.
// Switching off a stored one sends the DELETE at once, without waiting for a save; if the user
// says no, it stays present and nothing is sent.
test('a part that was switched on goes with a cancelled edit; a stored one is deleted after a question', async () => {
  await open({ _id: 'x', _class: 'AdHocExamination', state: 'COMPLETED' })
  await health.screen.edit()
  await referral.switchTo(true)
  await health.screen.cancel()
  await flushPromises()
  expect(referral.isPresent).toBe(false)

  await health.screen.edit()
  await referral.switchTo(true)
  await health.screen.save()
  server.seen.length = 0
  vi.mocked(confirm).mockResolvedValueOnce(false)
  await referral.switchTo(false)
  expect([referral.isPresent, writes()]).toEqual([true, []])
  await referral.switchTo(false)
  expect([referral.isPresent, writes()]).toEqual([
    false,
    [expect.stringMatching(/^DELETE tulan\/healthcare\/examination-referral\//)],
  ])
})

// A waiting record may be changed by whoever may complete it, even if somebody else made it and is
// named in it. Saving it then puts that user in the nurse's place and completes the rows along
// with the record.
test('a nurse leaves a record to be completed, and the physician who completes it answers for it', async () => {
  const nurse = { _id: 'nurse', type: 'MANAGING_USER' }
  signIn()
  await open({ _class: 'AdHocExamination', assigneeRefs: [nurse] })
  await health.screen.save()
  expect(lastBody('tulan/examination')).toMatchObject({ state: 'AWAITING_COMPLETION' })

  signIn('MANDATORY_EXAMINATION_COMPLETE')
  await open({ _id: 'x', state: 'AWAITING_COMPLETION', createdByRef: nurse, assigneeRefs: [nurse] })
  expect(health.screen.modificationAuthorization).toBe('AUTHORIZED')
  onServer = [{ _id: 'v', state: 'AWAITING_COMPLETION', stemmingEntityRefs: [{ _id: 'x' }] }]
  // Somebody has deleted the other one since.
  vitals.show(structuredClone([...onServer, { ...onServer[0]!, _id: 'gone' }]))
  await health.screen.edit()
  await health.screen.save()
  expect(vitals.rows.value.map(({ _id }) => _id)).toEqual(['v'])
  expect(lastBody('tulan/examination')).toMatchObject({ state: 'COMPLETED', assigneeRefs: [{ _id: 'me' }] })
  expect(lastBody('tulan/health-vital')).toMatchObject({ _id: 'v', state: 'COMPLETED' })

  // Nobody is shown as the physician of a record that names none.
  await open({ _id: 'y', state: 'AWAITING_COMPLETION' })
  expect(health.record.assigneeRefs).toBeUndefined()
  await health.screen.edit()
  await health.screen.save()
  expect(lastBody('tulan/examination')).toMatchObject({ assigneeRefs: [{ _id: 'me' }] })
})

// The notes are trimmed by `prepare`, the state of the ministry's system isn't, which shows that
// the whole record was taken over. While the form is open only that state is taken, so typed text
// can't be overwritten.
test('what is read again is prepared like what was opened, and leaves an open form alone', async () => {
  await open({ _id: 'x', _class: 'AdHocExamination', state: 'COMPLETED' })
  const inForm = async (notes: string) => {
    server.answer = async () => ({ body: { _id: 'x', notes, ministerySendState: notes } })
    await health.readAgain()
    return [health.record.notes, health.record.ministerySendState]
  }
  expect(await inForm(' Sent ')).toEqual(['Sent', ' Sent '])
  await health.screen.edit()
  expect(await inForm('Refused')).toEqual(['Sent', 'Refused'])
})

// Opening the form alone is no unsaved work. The row counts although no field of the examination
// itself has changed.
test('a row that was added asks before the page is left', async () => {
  await open({ _id: 'x', _class: 'AdHocExamination', state: 'COMPLETED' })
  await health.screen.edit()
  expect(hasUnsavedWork()).toBe(false)
  vitals.add({})
  expect(hasUnsavedWork()).toBe(true)
  await health.screen.save()
  expect(hasUnsavedWork()).toBe(false)
})

// Merely showing such a row in an open form is unsaved work, because the save will add this record
// to its origins. The former origin stays, and the row isn't listed twice.
test('a row of another record is taken over by the save, and given back with a cancelled edit', async () => {
  await open({ _id: 'x', _class: 'AdHocExamination', state: 'COMPLETED' })
  await health.screen.edit()
  vitals.show([{ _id: 'v', stemmingEntityRefs: [{ _id: 'other' }] }])
  expect(hasUnsavedWork()).toBe(true)
  await health.screen.cancel()
  await flushPromises()
  expect([vitals.rows.value, writes()]).toEqual([[], []])

  await health.screen.edit()
  // The save looks the row up on the server first; one that isn't found there and was only chosen
  // would be dropped instead of sent.
  onServer = [{ _id: 'v', stemmingEntityRefs: [{ _id: 'other' }] }]
  vitals.show(onServer)
  await health.screen.save()
  expect(lastBody('tulan/health-vital').stemmingEntityRefs).toMatchObject([{ _id: 'other' }, { _id: 'x' }])
  expect(vitals.rows.value).toHaveLength(1)
})

// The order comes from `stepOrder`: prescription, report, then steps offered without a part. The
// calls are made in just the opposite order, so sorting by arrival would fail.
test('what usually follows is offered in one order, whichever section has loaded first', async () => {
  await open({ _class: 'AdHocExamination' })
  health.offerSteps(() => [{ name: 'print the referral' }])
  health.offerSteps(() => [{ name: 'print the report' }], 'report')
  health.offerSteps(() => [{ name: 'print the prescription' }], 'prescription')
  expect(health.steps.map(({ name }) => name)).toEqual([
    'print the prescription',
    'print the report',
    'print the referral',
  ])
})

// `unlink` takes the row out of the list at once, but the request waits for the save. That one
// starts from the server's present version, so notes entered meanwhile survive, and it removes
// only this record's origin: "before" stays.
test('a row is taken out by the save, as the server has it by then, and comes back with a cancelled edit', async () => {
  const origins = [{ _id: 'before' }, { _id: 'x' }]
  const row = { _id: 'v', stemmingEntityRefs: origins }
  await open({ _id: 'x', _class: 'AdHocExamination', state: 'COMPLETED' })
  vitals.show([row])
  await health.screen.edit()
  vitals.unlink(row)
  expect([vitals.rows.value, hasUnsavedWork()]).toEqual([[], true])
  await health.screen.cancel()
  await flushPromises()
  expect([vitals.rows.value, writes()]).toEqual([[row], []])

  await health.screen.edit()
  vitals.unlink(row)
  onServer = [{ ...row, notes: 'Entered meanwhile' }]
  await health.screen.save()
  expect(lastBody('tulan/health-vital')).toEqual({
    _id: 'v',
    notes: 'Entered meanwhile',
    stemmingEntityRefs: [{ _id: 'before' }],
  })
  expect(vitals.rows.value).toEqual([])
})

// The unchanged row "a" takes the new content, and "b" keeps what was typed. The unknown "c" isn't
// added: refreshing updates rows that are already shown. They are sorted here because their order
// isn't what is checked.
test('rows show what somebody else has entered, unless they were changed here', async () => {
  const [first, second] = ['a', 'b'].map((_id) => ({ _id, stemmingEntityRefs: [{ _id: 'x' }] }))
  await open({ _id: 'x', _class: 'AdHocExamination', state: 'COMPLETED' })
  vitals.show([first!, second!])
  await health.screen.edit()
  vitals.replace({ ...second!, notes: 'Typed here' })
  vitals.refresh([first!, second!, { _id: 'c' }].map((row) => ({ ...row, notes: 'Entered elsewhere' })))
  expect(vitals.rows.value.map(({ _id, notes }) => [_id, notes]).toSorted()).toEqual([
    ['a', 'Entered elsewhere'],
    ['b', 'Typed here'],
  ])
})

test('what the user may not store is shown and never sent', async () => {
  await open({ _class: 'PeriodicExamination' })
  expect(readOnly.record.notes).toBe('Noise')
  await health.screen.save()
  expect(writes()).toEqual(['POST tulan/examination'])
})

// The question concerns only what belongs to the examination: the answer is no, yet the
// examination itself is deleted. The second call, answered with yes, takes the referral as well.
test('what was stored with a record that is deleted goes only if the user says so', async () => {
  await open({ _id: 'x', _class: 'AdHocExamination', state: 'COMPLETED' })
  await health.screen.edit()
  await referral.switchTo(true)
  await health.screen.save()
  server.seen.length = 0
  vi.mocked(confirm).mockResolvedValueOnce(false)
  await health.screen.deleteEntity()
  expect([referral.isPresent, writes()]).toEqual([true, ['DELETE tulan/examination/x']])
  await health.screen.deleteEntity()
  expect([referral.isPresent, writes().at(-1)]).toEqual([
    false,
    expect.stringMatching(/^DELETE tulan\/healthcare\/examination-referral\//),
  ])
})

// The first denial turns MAYWORK into RESTRICTED and remembers MAYWORK, so the approval can
// restore it. After the second denial the user decides, which forgets the remembered result;
// RESTRICTED is then a choice of its own and stays. A new record is open for editing from the
// start, without which permits change nothing.
test('a result that a permit has restricted comes back with the permit, but not over the choice of the user', async () => {
  await open({ _class: 'PeriodicExamination', result: 'MAYWORK' })
  const after = (approvalStatus: string) => {
    health.decideByPermits([{ approvalStatus }])
    return health.record.result
  }
  expect([after('DENIED'), after('APPROVED')]).toEqual(['RESTRICTED', 'MAYWORK'])
  after('DENIED')
  health.decide('CANNOTWORK')
  health.decide('RESTRICTED')
  expect(after('APPROVED')).toBe('RESTRICTED')
})

test('a result that was given up with the edit is not taken back in the next one', async () => {
  await open({ _id: 'x', _class: 'AdHocExamination', state: 'COMPLETED', result: 'MAYWORK' })
  await health.screen.edit()
  health.decideByPermits([{ approvalStatus: 'DENIED' }])
  expect(health.record.result).toBe('RESTRICTED')
  await health.screen.cancel()
  await health.screen.edit()
  // The list of messages is shared and already holds the one about the restriction, so only what
  // comes after this point counts.
  const before = toasts.length
  health.decideByPermits([{ approvalStatus: 'APPROVED' }])
  expect(toasts.slice(before)).toEqual([])
})

// Typing during a save must neither be replaced by the server's answer, which repeats the older
// text, nor be lost by closing the form. So the save ends well, yet the form stays open and counts
// as unsaved until the next one.
test('what is typed into a part during its save stays, and the form with it', async () => {
  await open({ _class: 'AdHocExamination' })
  await referral.switchTo(true, { description: 'To the eye clinic' })
  const { answer } = server
  let goOn = () => {}
  server.answer = async (call) => {
    // Holds back the answer until the test calls `goOn`, which is set only once this request has
    // arrived.
    if (call.path.endsWith('examination-referral')) await new Promise<void>((resolve) => (goOn = resolve))
    return answer(call)
  }
  const saving = health.screen.save()
  // Two writes mean the examination is stored and the referral is on its way. Typing any earlier
  // would just become part of what is sent.
  await vi.waitFor(() => expect(writes()).toHaveLength(2))
  // Changing the record in code sends no input event, so the form is told of the typing here.
  health.screen.touch(new Event('input'))
  referral.record.description = 'To the eye clinic, today'
  goOn()
  await saving
  expect([health.screen.beingEdited, hasUnsavedWork()]).toEqual([true, true])
  expect(referral.record.description).toBe('To the eye clinic, today')

  server.answer = answer
  await health.screen.save()
  expect(lastBody('tulan/healthcare/examination-referral')).toMatchObject({
    description: 'To the eye clinic, today',
  })
  expect(health.screen.beingEdited).toBe(false)
})
