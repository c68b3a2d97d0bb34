/*
 * Mounts whole record pages against a fake server and checks which buttons they offer and which
 * requests these send. `show` sets up the user, the record and the slots, and returns the view,
 * the screen and a `press` that clicks a header button by its text and waits until the page has
 * settled. The tests then compare button labels, the state of the screen and the list of writing
 * requests. That list and the server's answer are shared by all tests and set anew before each
 * one, so a test may change the answer midway.
 */
import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { type Component, createCommentVNode, defineComponent, h } from 'vue'
import { testServer } from '@/core/http/testServer'
import { page } from '@/core/page'
import { SessionUser } from '@/core/session/sessionUser'
import { uploads } from '@/core/uploads/uploads'
import { useRecordForm } from '@/framework/fields/form'
import { texts } from '@/ui/translate'
import { vuetify } from '@/ui/theme/vuetify'
import type { DetailRecord, EntityDetail, EntityDetailOptions } from '../entityDetail'
import EntityGenericButtons from '../buttons/EntityGenericButtons.vue'
import RecordPage from './RecordPage.vue'
import StateButtons from '../buttons/StateButtons.vue'
import { useEntityDetail } from '../useEntityDetail'

vi.mock('@/core/assetFile', () => ({ readAssetFile: async () => ({}) }))
// Questions are answered with yes at once, so a press runs through without a dialog.
vi.mock('@/ui/dialogs/dialogs', () => ({ confirm: async () => true, inform: vi.fn(), openDialogs: [] }))
vi.stubGlobal('visualViewport', new EventTarget())
enableAutoUnmount(afterEach)

const server = testServer()
/**
 * Leaves out reading requests and shortens the path: a PUT to `tulan/drill` becomes `PUT drill`.
 */
const sent = () =>
  server.seen
    .filter(({ method }) => method !== 'GET')
    .map(({ method, path }) => `${method} ${path.replace('tulan/', '')}`)
/**
 * Read when a request is answered, so a test can let one save fail and the next succeed.
 */
let status = 200

beforeEach(() => {
  server.seen.length = 0
  status = 200
  // The body is spread last: a record that is sent with an `_id` keeps it, and one without becomes
  // `new`.
  server.answer = ({ body }) => ({ status, body: { _id: 'new', ...(body as object) } })
})

interface Shown {
  record?: Partial<DetailRecord>
  options?: Partial<EntityDetailOptions<DetailRecord>>
  rights?: Record<string, boolean>
  slots?: Record<string, () => unknown>
}

const allRights = {
  UI_GENERAL_MODIFY: true,
  UI_GENERAL_DELETE: true,
  OTHERUSER_RELATED_DATA_MODIFY: true,
  OTHERUSER_RELATED_DATA_DELETE: true,
}

async function show({ record = {}, options = {}, rights = {}, slots = {} }: Shown) {
  const permissionsMap = { ...allRights, ...rights }
  page.user = new SessionUser({ _id: 'me', _class: '.ManagingUser', account: { _id: 'me', permissionsMap } })
  let screen!: EntityDetail
  // A copy, because several cases share `stored`. The creator is somebody other than the user
  // `me`, which makes the OTHERUSER rights count unless a case names another creator.
  const shown = { _class: 'Drill', createdByRef: { _id: 'other' }, ...record }
  const Screen = defineComponent({
    setup() {
      screen = useEntityDetail({ address: 'drill', record: () => shown, ...options })
      return () => h(RecordPage as Component, null, slots)
    },
  })
  const view = mount(Screen, { attachTo: document.body, global: { plugins: [vuetify, texts] } })
  await flushPromises()
  // Forgets what was requested while the page opened, so that `sent` starts with the first press.
  server.seen.length = 0
  // Looked up on each call, since the header gets other buttons when the mode or state changes.
  const buttons = () => view.findAll('.record-header button')
  return {
    view,
    screen,
    labels: () => buttons().map((button) => button.text()),
    async press(label: string) {
      await buttons()
        .find((button) => button.text() === label)!
        .trigger('click')
      // A button that kept loading after a failure would make this time out, so each press also
      // checks that the buttons are released.
      await vi.waitFor(() => expect(view.find('.v-btn--loading').exists()).toBe(false))
      await flushPromises()
    },
  }
}

const stored = { _id: 'd1' }
const revision = { ...stored, archived: true, archivementInfo: { reason: 'revision' } }
// The labels are compared in order, from left to right in the header. A slot that renders only a
// comment still replaces the standard buttons, hence the empty list for the screen that hides its
// own.
test.each<[string, Shown, string[]]>([
  ['a new record', {}, ['ACTIONS.CANCEL', 'ACTIONS.SAVE']],
  ['a record that may be changed', { record: stored }, ['ACTIONS.DELETE', 'ACTIONS.EDIT']],
  [
    'a record of another',
    {
      record: stored,
      rights: { OTHERUSER_RELATED_DATA_MODIFY: false, OTHERUSER_RELATED_DATA_DELETE: false },
    },
    ['FORMS.REQUEST_DELETE_APPROVAL'],
  ],
  ['a reader', { record: stored, rights: { UI_GENERAL_MODIFY: false, UI_GENERAL_DELETE: false } }, []],
  [
    'a screen that hides all of its own',
    { record: stored, slots: { buttons: () => [createCommentVNode('v-if')] } },
    [],
  ],
  ['an archived record', { record: { ...stored, archived: true } }, ['ACTIONS.CLICK_TO_RESURRECT']],
  [
    'a superseded revision',
    { record: revision, options: { latestRevision: () => ({ _id: 'd2' }) } },
    ['REVISABLE_ENTITY.GO_TO_LATEST_REVISION', 'REVISABLE_ENTITY.ROLLBACK_BUTTON'],
  ],
  [
    'a record that waits for a decision',
    {
      record: { ...stored, state: 'AwaitingApproval' },
      options: { decision: { approve: vi.fn(), reject: vi.fn() } },
    },
    ['ACTIONS.DELETE', 'ACTIONS.DENY', 'ACTIONS.APPROVE', 'ACTIONS.EDIT'],
  ],
])('the buttons of %s', async (_case, shown, labels) => {
  expect((await show(shown)).labels()).toEqual(labels)
})

test('saving waits for a valid form and the host, and the button is free again whatever fails', async () => {
  let isAllowed = false
  // Throwing is how the host stops a save: the second press reaches this function but sends
  // nothing.
  const beforeSave = vi.fn(async () => {
    if (!isAllowed) throw Object.assign(new Error('Duplicate'), { _ignorable: true })
  })
  const { screen, press, view } = await show({
    slots: { buttons: () => h(EntityGenericButtons, { beforeSave }) },
  })
  const focus = vi.fn()
  const isFilled = () => !!screen.record.name
  // Registered by hand in place of a real field. `valid` and `message` read the record on each
  // call, so filling in the name is enough to make the form valid.
  screen.registerField({
    name: 'name',
    label: 'Title',
    valid: isFilled,
    message: () => (isFilled() ? undefined : 'Needed'),
    focus,
  })
  await press('ACTIONS.SAVE')
  expect(view.find('[role=alert]').text()).toContain('Title')
  expect([focus.mock.calls.length, beforeSave.mock.calls.length]).toEqual([1, 0])

  screen.record.name = 'Fire drill'
  await press('ACTIONS.SAVE')
  expect([view.find('[role=alert]').exists(), beforeSave.mock.calls.length, sent()]).toEqual([false, 1, []])

  isAllowed = true
  // The third press passes the host but fails at the server, so the form stays in edit mode. The
  // fourth repeats the request, which makes two POSTs in all.
  status = 500
  await press('ACTIONS.SAVE')
  expect(screen.beingEdited).toBe(true)
  status = 200
  await press('ACTIONS.SAVE')
  expect(sent()).toEqual(['POST drill', 'POST drill'])
  expect(screen.beingEdited).toBe(false)
})

/**
 * `next` lists the states that may follow each state, `others` those that follow a state without
 * an entry there, and `actions` the button text for each target.
 */
const cycle = {
  next: { Open: ['Completed', 'Refused'], Completed: ['Open'] },
  others: ['Open'],
  actions: { Completed: 'Complete', Refused: 'Refuse', Open: 'Reopen' },
}
test('a record goes to the states that follow its own, unless the host objects', async () => {
  // Returning false keeps the state and sends nothing; undefined lets the change go on. From Open
  // the cycle allows Completed and Refused, but `applicableToStates` lacks Refused, so only one
  // button is left.
  const preStateChange = vi.fn(async (): Promise<unknown> => false)
  const { screen, press, labels } = await show({
    record: { ...stored, state: 'Open' },
    slots: {
      buttons: () => h(StateButtons, { cycle, applicableToStates: ['Completed', 'Open'], preStateChange }),
    },
  })
  expect(labels()).toEqual(['Complete'])
  await press('Complete')
  expect([screen.record.state, sent()]).toEqual(['Open', []])
  preStateChange.mockResolvedValue(undefined)
  await press('Complete')
  expect([screen.record.state, sent(), labels()]).toEqual(['Completed', ['PUT drill'], ['Reopen']])
})

test('a state that only the server knows is left by the ways of all others', async () => {
  const record = { ...stored, state: 'InReview' }
  const { labels } = await show({ record, slots: { buttons: () => h(StateButtons, { cycle }) } })
  expect(labels()).toEqual(['Reopen'])
})

test('a record within another is edited, saved and given up with it', async () => {
  const vitals = { _id: 'v1', name: 'Pulse 70' }
  const Part = defineComponent({
    setup() {
      const part = useEntityDetail<DetailRecord>({
        address: 'health-vital',
        record: () => vitals,
        withHost: { order: 10, name: 'Vital signs' },
      })
      return () =>
        h(RecordPage as Component, null, { default: () => `${part.beingEdited} ${part.record.name}` })
    },
  })
  const { view, press } = await show({ record: stored, slots: { default: () => h(Part) } })
  const part = view.find('.record-page--part')
  await press('ACTIONS.EDIT')
  expect(part.text()).toBe('true Pulse 70')
  // Changes the very object that the part was given. Cancelling in the host must put the old name
  // back into it, and not merely show the old one.
  vitals.name = 'Pulse 90'
  await press('ACTIONS.CANCEL')
  expect([part.text(), vitals.name, sent()]).toEqual(['false Pulse 70', 'Pulse 70', []])

  await press('ACTIONS.EDIT')
  vitals.name = 'Pulse 80'
  const { answer } = server
  // Plays a user who types on while the part is being saved. The request left with Pulse 80, and
  // the name becomes Pulse 85 before the answer arrives. The normal answer is restored first, so
  // only this one save is disturbed.
  server.answer = async (call) => {
    if (call.method !== 'PUT' || !call.path.endsWith('health-vital')) return answer(call)
    server.answer = answer
    await part.trigger('input')
    vitals.name = 'Pulse 85'
    return answer(call)
  }
  await press('ACTIONS.SAVE')
  expect(sent()).toEqual(['PUT drill', 'PUT health-vital'])
  // The answer must not overwrite the newer name, and the part stays in edit mode because that
  // name is not stored yet. The next save sends it and ends the editing.
  expect(part.text()).toBe('true Pulse 85')
  await press('ACTIONS.SAVE')
  expect([sent().at(-1), part.text()]).toEqual(['PUT health-vital', 'false Pulse 85'])

  const send = vi.fn(async () => [])
  // Files chosen for the part's record must go out with the host's save, even though no field was
  // changed.
  const forgetFiles = uploads.choose({ record: () => vitals, send })
  await press('ACTIONS.EDIT')
  await press('ACTIONS.SAVE')
  forgetFiles()
  expect(send).toHaveBeenCalledOnce()
})

// An empty string counts as not filled in. Once anything is filled in, the part's required name is
// checked too, and a missing one holds back the host's request as well.
test.each<[string, Partial<DetailRecord> | undefined, string[]]>([
  ['left empty', {}, ['PUT drill']],
  ['typed into and emptied', { name: '' }, ['PUT drill']],
  ['filled in', { name: 'Pulse 70' }, ['PUT drill', 'POST health-vital']],
  ['filled in without its required field', { origin: 'Nurse' }, []],
  ['not read yet', undefined, ['PUT drill']],
])('an optional part that is %s', async (_case, typed, requests) => {
  let part!: EntityDetail
  // `ownerId` is there from the start and must not count as filled in, or the empty part would be
  // sent. Without `typed` the record itself is undefined, as before it has been read. It never has
  // an `_id`, so a save is a POST.
  const vitals = typed && { ownerId: 't' }
  const Field = defineComponent(() => {
    const valid = () => !!part.record.name
    useRecordForm()!.register({ name: 'name', valid, message: () => 'Needed', focus: vi.fn() })
    return () => null
  })
  const Part = defineComponent(() => {
    part = useEntityDetail<DetailRecord>({
      address: 'health-vital',
      record: () => vitals,
      withHost: { order: 10, name: 'Vital signs', onlyIfFilledIn: true },
    })
    return () => h('p', h(Field))
  })
  const { view, press } = await show({ record: stored, slots: { default: () => h(Part) } })
  await press('ACTIONS.EDIT')
  // Lets the part notice a user's input before the record is changed directly below.
  await view.find('.record-content p').trigger('keydown')
  Object.assign(part.record, typed)
  await press('ACTIONS.SAVE')
  expect(sent()).toEqual(requests)
})
