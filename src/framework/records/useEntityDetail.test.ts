/*
 * Mounts the real record screen logic in a router view and checks what becomes of the record, the
 * requests and the page when saves, deletions, revisions and navigation succeed, fail or overlap.
 * A test calls open, which sets the shared record and options and then navigates, so that the
 * component's setup reads them and leaves its result in screen. Requests end up in server.answer,
 * which looks for a reply in answers by method and path. The router, its address and the mounted
 * view live on from test to test, while beforeEach renews the mocks, the user, the answers and the
 * server's default reply. A test that spies on clock.wait or offline.isOffline has to restore it
 * itself.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { defineComponent, h, shallowRef } from 'vue'
import { offline } from '@/core/http/hooks'
import { testServer } from '@/core/http/testServer'
import { page } from '@/core/page'
import { stateBefore } from '@/core/records/changedFrom'
import { entityService } from '@/core/records/entityService'
import { ManagingEntity } from '@/core/tenants/managingEntity'
import { SessionUser } from '@/core/session/sessionUser'
import { go, type GoOptions, registerStates, useRouter, useState } from '@/framework/router/router'
import UiView from '@/framework/router/UiView.vue'
import { clock } from '@/ui/clock'
import { ask, confirm, inform, openDialogs, openForm } from '@/ui/dialogs/dialogs'
import { events } from '@/ui/events'
import { myalert, toasts } from '@/ui/messages/myalert'
import { t } from '@/ui/translate'
import './lifeCycle/ChangeNote.vue'
import type { DetailRecord, EntityDetail, EntityDetailOptions } from './entityDetail'
import { editAgain } from './lifeCycle/keptEdit'
import { hasUnsavedWork } from './lifeCycle/unsavedWork'
import { registerRecordModule } from './recordModules'
import { useEntityDetail } from './useEntityDetail'

// Vitest moves this call above the imports, so the factory can't use variables of this module.
// openDialogs is a plain array because one test puts an open question into it and empties it
// again.
vi.mock('@/ui/dialogs/dialogs', () => ({
  ask: vi.fn(),
  confirm: vi.fn(),
  inform: vi.fn(),
  openForm: vi.fn(),
  openDialogs: [],
}))

// The traits that a class name has. Tests pick a behaviour through _class: Inspection asks for a
// history note, Course is revised instead of edited, Notice can be kept by the device, and Plan
// belongs to several companies. A plain Drill has none of these.
vi.mock('@/core/assetFile', () => ({
  readAssetFile: async () => ({
    Drill: ['CreatedByActorEntity'],
    Inspection: ['HistoryOwner'],
    Course: ['RevisableEntity'],
    Notice: ['OfflineCapableEntity'],
    Plan: ['MultipleCompanySpanningEntity'],
  }),
}))

interface Drill extends DetailRecord {
  place?: { hall?: string }
  tags?: string[]
}

/**
 * The same object is registered here and handed over as the module option in Screen. Nothing else
 * in these tests ties the screen to the address drill and to the states drill and drills.
 */
const drillModule = {}
registerRecordModule(drillModule, {
  address: 'drill',
  listTitle: 'Drills',
  states: { record: 'drill', list: 'drills' },
})

/**
 * These must be set before the navigation that mounts Screen, because options is spread once,
 * during setup. A later mount overwrites screen, so a test that compares two pages keeps the first
 * one in a constant of its own.
 */
let record: Drill
let options: Partial<EntityDetailOptions<Drill>>
let screen: EntityDetail<Drill>
const Screen = defineComponent({
  setup() {
    screen = useEntityDetail<Drill>({
      module: drillModule,
      // The options are spread after this line, so a test can put its own record function in place
      // of this one, for instance one that has no record to give at first.
      record: () => record,
      ...options,
    })
    return () => h('p')
  },
})

/**
 * Replaced with the resolver whenever slowDrills begins to load. Calling it before the navigation
 * has got that far does nothing, so tests flush promises first.
 */
let arrive = () => {}
// Both newDrill and drill show Screen, and they differ in that drill carries an id. The list
// states have no component, so going there takes the form off the page without putting another in
// its place.
registerStates([
  { name: 'drills', url: '/drills' },
  {
    name: 'slowDrills',
    url: '/slow-drills',
    resolve: { records: () => new Promise<void>((resolve) => (arrive = resolve)) },
  },
  { name: 'newDrill', url: '/drill-new', component: Screen },
  { name: 'drill', url: '/drill/:drillId?justSaved&beingEdited', component: Screen },
])
mount(UiView)
const state = useState()

/**
 * Keyed by method and path without the tulan/ prefix, for example "PUT drill". A function that
 * returns null makes the request fail with status 500, and one that returns a pending promise
 * keeps it on its way.
 */
const answers: Record<string, (body: never) => object | null | Promise<object | null>> = {}
const server = testServer()
/**
 * Whatever isn't a GET counts as a write, so a lookup by POST drill/query is in here too. Tests
 * where such a lookup may happen filter by path or drop the queries.
 */
const writes = () => server.seen.filter(({ method }) => method !== 'GET')
const sent = () => writes().map(({ method, path }) => `${method} ${path.replace('tulan/', '')}`)

/**
 * Rights are granted unless a test takes them away, since permissionsMap is spread last.
 * MODULE_AUTHORIZATION_DELEGATION is not among the defaults although its module is active, so
 * tests about delegated rights set it explicitly.
 */
function signIn(permissionsMap = {}): void {
  const rights = { UI_GENERAL_MODIFY: true, UI_GENERAL_DELETE: true, OTHERUSER_RELATED_DATA_MODIFY: true }
  const others = { OTHERUSER_RELATED_DATA_DELETE: true, MODULE_ENTITY_HISTORY: true }
  const user = new SessionUser({
    _id: 'me',
    _class: '.ManagingUser',
    account: { _id: 'me', name: 'Me', permissionsMap: { ...rights, ...others, ...permissionsMap } },
  })
  const activeModules = [
    { module: { _id: 'ENTITY_HISTORY' } },
    { module: { _id: 'AUTHORIZATION_DELEGATION' } },
  ]
  // The id is the ownerId that open gives to its records, so that they belong to the company of
  // this user.
  user.managingEntities = [new ManagingEntity({ _id: 't', activeModules })]
  page.user = user
}

/** Opens the record that is stored, or the form for a new one. */
async function open(own: Partial<Drill>, more: Partial<EntityDetailOptions<Drill>> = {}): Promise<void> {
  // Going to the list first takes the previous form off the page before its record and options are
  // replaced. Without that step a second open of the same state might find the old screen still in
  // place.
  await go('drills')
  // The creator is the user that signIn sets, so a record counts as the user's own unless a test
  // passes another createdByRef. What the test gives is spread last and wins.
  record = { _class: 'Drill', ownerId: 't', createdByRef: { _id: 'me', type: 'MANAGING_USER' }, ...own }
  options = more
  // An _id decides for the page of a stored record. A test that wants a new record with an id, as
  // the device gives one, passes the isNew prop as well.
  await go(own._id ? 'drill' : 'newDrill', { drillId: own._id })
  await flushPromises()
  // Requests made while the page was opening, such as the question for the user's rights, are
  // dropped, so that a test counts its own requests from zero.
  server.seen.length = 0
}

/** Its answer is on the way until the test gives one. */
async function beginSave() {
  screen.touch()
  screen.record.name = 'Fire drill'
  let answer = (_body: Drill | null) => {}
  answers['POST drill'] = () => new Promise<Drill | null>((resolve) => (answer = resolve))
  const saving = screen.save()
  // The resolver is assigned when the request arrives, so it must not be returned earlier: the
  // caller would get the function that does nothing. The pending save goes back inside an object,
  // because an async function that returned the promise itself would wait for it.
  await vi.waitFor(() => expect(sent()).toEqual(['POST drill']))
  return { saving, answer }
}

// Resetting a mock also removes its implementation, so the consenting defaults are set again right
// after. The server's reply is assigned anew too, since several tests replace it and don't put it
// back.
beforeEach(() => {
  vi.mocked(ask).mockReset().mockResolvedValue(true)
  vi.mocked(confirm).mockReset().mockResolvedValue(true)
  vi.mocked(openForm).mockReset().mockResolvedValue(true)
  vi.mocked(inform).mockReset()
  signIn()
  for (const key of Object.keys(answers)) delete answers[key]
  server.answer = async ({ method, path, body }) => {
    const answer = answers[`${method} ${path.replace('tulan/', '')}`]
    // Without a reply of its own a request is echoed, as if stored. The body is spread last, so a
    // record sent with _id d1 comes back as d1, and one without an id comes back as new.
    const given = answer
      ? await answer(body as never)
      : { _id: 'new', uniqueName: 'DRI-1', ...(body as object) }
    return given ? { body: given } : { status: 500, body: {} }
  }
})

test('a record whose first save fails stays as typed and is created once', async () => {
  const postSave = vi.fn()
  // What the form hides isn't sent.
  const preSave = () => void (screen.record.tags = screen.record.place!.hall = undefined)
  await open({ name: '', tags: ['Night'], place: { hall: 'A' } }, { preSave, postSave })
  expect([screen.isNew, screen.beingEdited]).toEqual([true, true])
  screen.record.name = 'Fire drill'

  // By the time this request fails, preSave has already emptied tags and hall. Finding both on the
  // record afterwards shows that a failed save undoes what preSave did.
  answers['POST drill'] = () => null
  await expect(screen.save()).rejects.toMatchObject({ status: 500 })
  expect([screen.isNew, screen.beingEdited, screen.busy]).toEqual([true, true, false])
  expect(screen.record).toMatchObject({ name: 'Fire drill', tags: ['Night'], place: { hall: 'A' } })

  delete answers['POST drill']
  // The second save starts while the first is still running and is rejected instead of queued. Two
  // creations are therefore expected in all: the one that failed above and a single successful
  // one.
  const [saved, second] = await Promise.allSettled([screen.save(), screen.save()])
  expect([saved.status, second.status]).toEqual(['fulfilled', 'rejected'])
  expect(sent()).toEqual(['POST drill', 'POST drill'])
  expect(JSON.stringify(writes())).not.toMatch(/Night|hall/)
  expect(postSave).toHaveBeenCalledTimes(1)
  expect([state.name, state.params]).toEqual(['drill', { drillId: 'new', justSaved: 'true' }])
})

test('a record that is given to other companies leaves the one that it was made for', async () => {
  const [mill, farm, yard] = ['mill', 'farm', 'yard'].map((_id) => ({ _id, type: 'COMPANY' }))
  // The company that the plan was made for is not among the new ones, farm and yard, so companyRef
  // has to move to the first of them, farm. Keeping mill would name a company that no longer has
  // the record.
  await open({ _class: 'Plan', companyRef: mill, companyRefs: [mill!] })
  screen.record.companyRefs = [farm!, yard!]
  await screen.save()
  expect(writes()[0]?.body).toMatchObject({ companyRef: farm, companyRefs: [farm, yard] })
})

test('Back after creating a record does not lead to the empty form', async () => {
  await open({ name: 'Fire drill' })
  // Read after the form is open. An unchanged length after the save shows that the address of the
  // form was replaced; a pushed entry would make it one longer and let Back reach the empty form.
  const entries = window.history.length
  await screen.save()
  expect([state.name, window.history.length]).toEqual(['drill', entries])
})

test('a new record has its address as soon as it is stored, and on the way back nobody is told of that again', async () => {
  let finish = () => {}
  const postSave = () => new Promise<void>((resolve) => (finish = resolve))
  await open({ name: 'Fire drill' }, { postSave })
  const saving = screen.save()
  // postSave is still pending here. The address already names the stored record while the state is
  // still newDrill, so the two change at different moments and have to be checked separately.
  await vi.waitFor(() => expect(window.location.hash).toBe('#/drill/new'))
  expect(state.name).toBe('newDrill')

  finish()
  await saving
  expect(window.location.hash).toBe('#/drill/new?justSaved=true')
  // As the trail does.
  await go('drills', {}, { returns: true })
  // The entry in the history has lost justSaved, so going back doesn't announce the save a second
  // time. Going forward again proves that nothing was pushed on the way, as a new entry would have
  // discarded the one of the list.
  window.history.back()
  await vi.waitFor(() => expect(window.location.hash).toBe('#/drill/new'))
  window.history.forward()
  await vi.waitFor(() => expect(window.location.hash).toBe('#/drills'))
})

test('a create without an answer may be stored, and is sent again only after a question', async () => {
  await open({ name: 'Fire drill' })
  const { answer } = server
  server.answer = () => Promise.reject(new TypeError('Failed to fetch'))
  await expect(screen.save()).rejects.toMatchObject({ status: 0 })
  expect([screen.mayBeStored, screen.list]).toEqual([true, { state: 'drills', title: 'Drills' }])

  server.answer = answer
  window.dispatchEvent(new Event('click'))
  // The refusal holds for one call, after which confirm agrees again. So the second save sends
  // nothing and the count stays at 1, and the third sends the same body as the first. Creations
  // are counted by path because lookups are POST requests too.
  vi.mocked(confirm).mockResolvedValueOnce(false)
  await expect(screen.save()).rejects.toThrow()
  const creations = () => server.seen.filter(({ path }) => path === 'tulan/drill')
  expect(creations()).toHaveLength(1)
  await screen.save()
  expect(creations()[1]?.body).toEqual(creations()[0]?.body)
  expect([screen.mayBeStored, state.name]).toEqual([false, 'drill'])
})

// The columns are the stored id, the name on the form at the end, whether the whole line fails or
// just the creation, what the user does, and the number of requests to tulan/drill. That path
// serves PUT as well, so 2 means the lost creation and one later write.
test.each<[string, string, boolean, () => Promise<unknown>, number]>([
  ['found at once', 'Fire drill', false, () => screen.save(), 1],
  ['saved again', 'Fire drill', true, () => screen.save(), 2],
  ['corrected', 'Night drill', true, () => screen.save(), 2],
  ['given up', 'Fire drill', true, () => screen.cancel(), 1],
])('a new record that was stored without an answer: %s', async (id, name, isLineCut, act, times) => {
  await open({ _id: undefined, name: 'Fire drill' })
  const { answer } = server
  const stored = { ...record, _id: id, uniqueName: 'DRI-7' }
  // The first hit has another name, so the screen can't simply take the head of the list. The page
  // must end at the id that this lookup alone provides.
  answers['POST drill/query'] = () => ({ list: [{ ...stored, _id: 'other', name: 'Other' }, stored] })
  // With the line intact just the creation gets 504, and the same save can look the record up at
  // once. With the line cut the lookup fails too, so the save is rejected and the record is found
  // by the next action.
  server.answer = (request) =>
    isLineCut || request.path === 'tulan/drill' ? { status: 504 } : answer(request)
  if (isLineCut) {
    await expect(screen.save()).rejects.toMatchObject({ status: 504 })
    server.answer = answer
    window.dispatchEvent(new Event('click'))
  }
  screen.record.name = name
  await act()
  expect(confirm).not.toHaveBeenCalled()
  expect([state.name, state.params.drillId, screen.record.name]).toEqual(['drill', id, name])
  expect(server.seen.filter(({ path }) => path === 'tulan/drill')).toHaveLength(times)
})

test.each<[string, boolean, string]>([
  ['waits for the answer and is not asked', true, 'drills'],
  ['is asked when it fails', false, 'newDrill'],
])('whoever leaves during a save %s', async (_what, succeeds, page) => {
  vi.mocked(ask).mockResolvedValue(false)
  await open({})
  const { saving: failing, answer } = await beginSave()
  // A rejection that nobody handles would fail the test run, so it is caught here. Whether the
  // save failed shows in the page that is reached.
  const saving = failing.catch(() => {})
  const leaving = go('drills')
  // The navigation is now waiting for the save: no question was asked and the form is still there.
  // The answer then decides: a stored record lets the user go unasked, a failure brings up the
  // question, which is declined here.
  await flushPromises()
  expect([vi.mocked(ask).mock.calls.length, state.name]).toEqual([0, 'newDrill'])

  answer(succeeds ? { _id: 'new' } : null)
  await Promise.all([saving, leaving])
  expect([vi.mocked(ask).mock.calls.length, state.name]).toEqual([succeeds ? 0 : 1, page])
})

/**
 * Leaves the question open until the caller aborts its signal, and then resolves to undefined as a
 * dismissed dialog. A caller that passes no signal would wait for ever.
 */
const untilDismissed = ({ signal }: { signal?: AbortSignal }) =>
  new Promise<undefined>((resolve) => signal?.addEventListener('abort', () => resolve(undefined)))

test('whoever was asked during a long save is led on as soon as the answer comes', async () => {
  await open({})
  // Waiting costs no time here, so the patience of the leave guard runs out at once and its
  // question appears while the save is still pending. The arriving answer must dismiss that
  // question and let the navigation go on, without a second one.
  const wait = vi.spyOn(clock, 'wait').mockResolvedValue()
  vi.mocked(ask).mockReset().mockImplementation(untilDismissed)
  const { saving, answer } = await beginSave()
  const leaving = go('drills')
  await vi.waitFor(() => expect(ask).toHaveBeenCalledTimes(1))
  answer({ _id: 'new' })
  await Promise.all([saving, leaving])
  expect([vi.mocked(ask).mock.calls.length, state.name]).toEqual([1, 'drills'])
  wait.mockRestore()
})

test('what a save asks is answered before the question whether to leave', async () => {
  await open({})
  // The dialog that the save has opened stays for 1000 rounds of waiting and then disappears. More
  // than 1000 rounds by the time ask is called show that the question about leaving held back
  // until the other one was gone.
  let waits = 0
  const wait = vi.spyOn(clock, 'wait').mockImplementation(async () => {
    if (++waits === 1000) openDialogs.length = 0
  })
  vi.mocked(ask).mockReset().mockImplementation(untilDismissed)
  const { saving, answer } = await beginSave()
  openDialogs.push({ id: 1, component: {}, props: {}, isQuestion: true, close() {} })
  const leaving = go('drills')
  await vi.waitFor(() => expect(ask).toHaveBeenCalledTimes(1))
  expect(waits).toBeGreaterThan(1000)
  answer({ _id: 'new' })
  await Promise.all([saving, leaving])
  wait.mockRestore()
})

test('of two pages that are asked for during a save, the later one opens', async () => {
  await open({})
  const { saving, answer } = await beginSave()
  let lookAgain = () => {}
  const wait = vi
    .spyOn(clock, 'wait')
    .mockImplementation(() => new Promise((resolve) => (lookAgain = resolve)))
  const first = go('drill', { drillId: 'd9' })
  await flushPromises()
  // Keeps the resolver of the first navigation, because lookAgain is overwritten by a further
  // wait. The first navigation is released after the second has begun, and it must notice that it
  // is out of date instead of opening d9.
  const stillWaiting = lookAgain
  answer({ _id: 'new' })
  await saving
  const second = go('drills')
  stillWaiting()
  await Promise.all([first, second])
  expect(state.name).toBe('drills')
  wait.mockRestore()
})

test('what follows on a save does not come between two pages that are asked for', async () => {
  let end = () => {}
  await open({}, { postSave: () => new Promise<void>((resolve) => (end = resolve)) })
  const { saving, answer } = await beginSave()
  const waits: (() => void)[] = []
  const wait = vi.spyOn(clock, 'wait').mockImplementation(() => new Promise((resolve) => waits.push(resolve)))
  const leaving = [go('drill', { drillId: 'd9' }), go('drills')]
  await flushPromises()
  answer({ _id: 'new' })
  await flushPromises()
  // Wakes the first navigation after the record is stored but while postSave is still running.
  // Later the loop calls this resolver again, which is harmless since a promise settles once.
  waits[0]!()
  await flushPromises()
  end()
  await saving
  for (const goOn of waits) goOn()
  await Promise.all(leaving)
  expect(state.name).toBe('drills')
  wait.mockRestore()
})

test('whoever thinks better of leaving during a save is led to its record', async () => {
  await open({})
  const { saving, answer } = await beginSave()
  const leaving = go('drills')
  await flushPromises()
  // Asking for the page that is already shown withdraws the navigation that is waiting. The save
  // then does its usual step and opens the new record, where it would otherwise have left the user
  // to the list.
  await go('newDrill')
  answer({ _id: 'new' })
  await Promise.all([saving, leaving])
  expect([state.name, state.params.drillId]).toEqual(['drill', 'new'])
})

test('the question whether to leave goes when the user returns to the form', async () => {
  await open({})
  vi.mocked(ask).mockReset().mockImplementation(untilDismissed)
  screen.touch()
  screen.record.name = 'Typed'
  const leaving = go('drills')
  await vi.waitFor(() => expect(ask).toHaveBeenCalledTimes(1))
  // Returning to the form aborts the question, so the waiting navigation resolves to false and not
  // to an error. The name is cleared at the end, so that no unsaved text is left for the next
  // test.
  await go('newDrill')
  expect([await leaving, state.name]).toEqual([false, 'newDrill'])
  screen.record.name = undefined
})

// The columns are whether something was typed before leaving, how the navigation was started,
// whether it opens, and how often ask is called. In the second row the one question comes before
// the page loads, and what is typed afterwards doesn't bring another. What follows on a save gives
// way to typing without asking.
test.each<[string, boolean, GoOptions, boolean, number]>([
  ['a link', false, {}, true, 1],
  ['a link for which something was given up already', true, {}, true, 1],
  ['a deletion', false, { unasked: true }, true, 0],
  ['what follows on a save', false, { follows: true }, false, 0],
])('typing until the next page is there, after %s', async (_what, isTyped, way, opens, questions) => {
  await open({})
  screen.touch()
  if (isTyped) screen.record.name = 'Typed'
  const leaving = go('slowDrills', {}, way)
  await flushPromises()
  screen.record.name = 'Typed on'
  arrive()
  expect(await leaving).toBe(opens)
  expect(ask).toHaveBeenCalledTimes(questions)
  screen.record.name = undefined
})

test('whoever goes back twice during a save gets the page with its own address', async () => {
  const { urlService } = useRouter()
  await open({})
  const { saving, answer } = await beginSave()
  // Setting the address and then syncing is how a move through the browser history reaches the
  // router. Both moves fall into the same save, and afterwards state and address have to agree on
  // the second one.
  for (const address of ['/drill/d9', '/drills']) {
    urlService.url(address)
    urlService.sync()
    await flushPromises()
  }
  answer({ _id: 'new' })
  await saving
  await vi.waitFor(() => expect(state.name).toBe('drills'))
  expect(urlService.url()).toBe('/drills')
})

test('a line that carries nothing keeps nobody on a form, and nothing is claimed of what was sent', async () => {
  vi.mocked(ask).mockResolvedValue(true)
  // Never settles, so whatever waits for it needs a limit of its own. With clock.wait resolving at
  // once that limit is reached immediately: cancel leaves although the lookup hangs, and leaving
  // during the hanging save asks with the message that it is still being saved.
  const noAnswer = () => new Promise<null>(() => {})
  await open({ name: 'Fire drill' })
  const { answer } = server
  server.answer = () => ({ status: 504 })
  await expect(screen.save()).rejects.toThrow()
  server.answer = answer
  answers['POST drill/query'] = noAnswer
  const wait = vi.spyOn(clock, 'wait').mockResolvedValue()
  await screen.cancel()
  expect(state.name).toBe('drills')

  await open({})
  screen.touch()
  screen.record.name = 'Night drill'
  answers['POST drill'] = noAnswer
  void screen.save()
  await vi.waitFor(() => expect(sent().at(-1)).toBe('POST drill'))
  await go('drill', { drillId: 'd9' })
  expect(vi.mocked(ask).mock.lastCall![0].message).toBe(t('BOOTBOX.ALERTS.STILL_SAVING'))
  wait.mockRestore()
})

test.each<[string, Partial<Drill>, (own: typeof screen) => Promise<unknown>]>([
  ['a save whose photos take longer', {}, (own) => own.save()],
  ['a deletion', { _id: 'd1' }, (own) => own.deleteEntity()],
  ['a revision', { _id: 'd1' }, (own) => own.createRevision()],
])('what follows on %s leaves the next page alone', async (_what, own, act) => {
  let end = () => {}
  // One promise holds up postSave, the answer to the deletion and the answer to the revision, so
  // that the same steps serve the three cases. It is released after the user has moved to d9, and
  // no further state change may start then.
  const photos = new Promise<void>((resolve) => (end = resolve))
  await open(own, { postSave: () => photos })
  answers['DELETE drill/d1'] = () => photos.then(() => ({ removed: true }))
  answers['PUT drill/revision'] = () => photos.then(() => ({ _id: 'd2' }))
  const acting = act(screen)
  await vi.waitFor(() => expect(sent()).toHaveLength(1))
  await flushPromises()
  await go('drill', { drillId: 'd9' })
  const changed = vi.fn()
  const stop = events.on('state-change-start', changed)

  end()
  await acting
  stop()
  expect([changed.mock.calls, state.params]).toEqual([[], { drillId: 'd9' }])
})

test('whoever leaves the form while a save waits for what is typed has given it up', async () => {
  await open({})
  let settled = () => {}
  const settle = () => new Promise<void>((resolve) => (settled = resolve))
  screen.registerField({ name: 'place', settle, valid: () => true, message: () => undefined, focus() {} })
  // The check waits for the field to settle. The field is valid in the end, yet the result must be
  // false, since the user left in the meantime and a caller would otherwise go on to save a form
  // that was given up.
  const checking = screen.checkFields()
  await flushPromises()
  await go('drills')
  settled()
  expect(await checking).toBe(false)
})

test('a destructured record follows the one that arrives late', async () => {
  const late = shallowRef<Drill>()
  await open({}, { record: () => late.value })
  // Taken while there is no record yet. It has to be the same object that is filled later, or the
  // template of a screen that destructures it would go on showing nothing, and what is typed into
  // it would not be saved.
  const { record: shown } = screen
  await expect(screen.save()).rejects.toThrow('not arrived')

  late.value = { _id: 'd1', name: 'Stored' }
  await flushPromises()
  expect([shown.name, screen.isLoading, screen.isNew]).toEqual(['Stored', false, false])
  await screen.edit()
  shown.name = 'Typed'
  await screen.save()
  expect(writes()).toMatchObject([{ method: 'PUT', body: { _id: 'd1', name: 'Typed' } }])
})

test.each<[string, object, Partial<Drill>, boolean]>([
  ['its creator', {}, {}, true],
  ['a reader', { UI_GENERAL_MODIFY: false }, {}, false],
  [
    'a colleague',
    { OTHERUSER_RELATED_DATA_MODIFY: false, MODULE_AUTHORIZATION_DELEGATION: false },
    { createdByRef: { _id: 'other' } },
    false,
  ],
  ['its creator, once it is archived', {}, { archived: true }, false],
])('a link to the form of a record, followed by %s', async (_case, permissions, fields, isEdited) => {
  signIn(permissions)
  await open({ _id: 'd1', ...fields }, { props: { beingEdited: true } })
  expect(screen.beingEdited).toBe(isEdited)
})

test('parts are saved in their order, and a failed one is tried again without what is stored', async () => {
  const order: string[] = []
  const part = (name: string, place: number, failures = 0) => ({
    name,
    order: place,
    // Fails as many times as failures says and then succeeds, because the counter belongs to this
    // one part. The name is noted before the throw, so failed attempts are in the order as well.
    save: () => {
      order.push(name)
      if (failures-- > 0) throw Object.assign(new Error(name), { _ignorable: true })
    },
  })
  await open({ name: 'Fire drill' })
  screen.register(part('Scores', 20, 1))
  screen.register(part('Photos', 10))
  screen.register(part('Questions', -10))
  answers['POST drill'] = (body: Drill) => (order.push('record'), { ...body, _id: 'new' })

  // Parts with a negative order run before the record and the others after it, whatever the order
  // of registration: -10, record, 10, 20.
  await expect(screen.save()).rejects.toThrow('Scores')
  expect(order).toEqual(['Questions', 'record', 'Photos', 'Scores'])
  expect([screen.failedPart, screen.beingEdited, state.name]).toEqual(['Scores', true, 'newDrill'])
  expect(screen.failedBeforeRecord).toBe(false)
  // A reload leads to the stored record.
  expect(window.location.hash).toBe('#/drill/new')

  // The record, Questions and Photos are already stored, so just Scores runs again. Repeating the
  // others would store them twice; the fifth entry of order must therefore be the last.
  await screen.save()
  expect(order.slice(4)).toEqual(['Scores'])
  expect(state.params.drillId).toBe('new')
})

test.each([
  ['of its own for all that it stores', 'saved', ['saved']],
  ['in general when the server has none for it', undefined, ['RECORD.CHANGES_SAVED']],
])('a save has one message: %s', async (_what, own, shown) => {
  toasts.splice(0)
  await open({ _id: 'd1', name: 'Fire drill' })
  await screen.edit()
  // One part before the record and one after it, both with a message of their own. Neither may
  // show up, because the user made one save and is to see one message.
  for (const order of [-10, 10])
    screen.register({ name: 'Photos', order, save: async () => myalert('pop-success', 'Photos saved') })
  answers['PUT drill'] = (body: Drill) => (myalert('pop-success', own), body)
  await screen.save()
  expect(toasts.map(({ message }) => message)).toEqual(shown)
})

test('what a refused record has hidden comes back after a half-done save too', async () => {
  const preSave = () => void (screen.record.state === 'Planned' && (screen.record.tags = undefined))
  await open({ name: 'Fire drill', tags: ['Night'] }, { preSave })
  screen.register({ name: 'Photos', order: 10, save: () => Promise.reject(new Error('Photos')) })
  // The record is stored here and just the photos fail, so the next attempt is a PUT. preSave
  // hides the tags in that attempt alone, as it tests for Planned, and the refusal has to bring
  // them back although an earlier save was half done.
  await expect(screen.save()).rejects.toThrow('Photos')
  screen.record.state = 'Planned'
  answers['PUT drill'] = () => null
  await expect(screen.save()).rejects.toMatchObject({ status: 500 })
  expect(screen.record.tags).toEqual(['Night'])
})

test('a part that fails before the record says that the record is not saved either', async () => {
  await open({ name: 'Fire drill' })
  const failure = Object.assign(new Error('Answers'), { _ignorable: true })
  screen.register({ name: 'Answers', order: -1, save: () => Promise.reject(failure) })
  await expect(screen.save()).rejects.toThrow('Answers')
  expect([screen.failedPart, screen.failedBeforeRecord, screen.isNew]).toEqual(['Answers', true, true])
})

test('a form with a missing value names it and takes the user there', async () => {
  await open({})
  const shift = {
    name: 'shift',
    label: 'Shift',
    valid: () => false,
    message: () => 'Choose one',
    focus: vi.fn(),
  }
  // The copy shares the focus mock with shift, so the single call counts for both fields together.
  // The valid field comes first to show that the form doesn't just take the first one registered.
  screen.registerField({ ...shift, name: 'title', valid: () => true })
  screen.registerField(shift)
  expect(await screen.checkFields()).toBe(false)
  expect(screen.invalidFields).toEqual([shift])
  expect(shift.focus).toHaveBeenCalledTimes(1)
})

test('cancelling an edit brings back what was there', async () => {
  await open({ _id: 'd1', name: 'Old', place: { hall: 'A' } })
  const { record: shown } = screen
  await screen.edit()
  Object.assign(shown, { name: 'New', uniqueName: 'X' })
  // A change inside a nested object comes back only if the copy kept for cancelling is deep. The
  // check for uniqueName is separate because a field that was added has to disappear, and
  // objectContaining would not notice it.
  shown.place!.hall = 'B'
  await screen.cancel()
  expect([screen.beingEdited, sent()]).toEqual([false, []])
  expect(shown).toEqual(expect.objectContaining({ name: 'Old', place: { hall: 'A' } }))
  expect(shown).not.toHaveProperty('uniqueName')
})

test.each([
  [true, 'drills'],
  [undefined, 'newDrill'],
])('a new record is given up only after a question (%s)', async (answer, page) => {
  vi.mocked(ask).mockResolvedValue(answer)
  await open({})
  await screen.cancel()
  expect([state.name, screen.beingEdited]).toEqual([page, page === 'newDrill'])
})

test.each([
  ['changeState', { state: 'Open' }, () => screen.changeState('Completed')],
  ['revive', { archived: true }, () => screen.revive()],
  ['resurrect', { archived: true }, () => screen.resurrect()],
])('%s puts the old value back when it fails', async (_name, fields, act) => {
  await open({ _id: 'd1', ...fields })
  answers['PUT drill'] = () => null
  await expect(act()).rejects.toMatchObject({ status: 500 })
  expect(screen.record).toMatchObject(fields)
  delete answers['PUT drill']
  await act()
  expect(screen.record).not.toMatchObject(fields)
})

test.each([
  ['stays', 'is stored with it', {}, ['filled in']],
  ['follows', 'is not stored', { tags: ['theirs'] }, ['theirs']],
])('what was added to a record before its form got it %s, and %s', async (_stays, _stored, news, tags) => {
  const stored = { _id: 'd1', name: 'Old', state: 'Open' }
  answers['GET drill/d1'] = () => stored
  const own = (await entityService.findById<Drill>('drill', 'd1'))!
  // Added after the record was fetched and before the form has it, so it is neither the server's
  // nor typed by the user. If the server's newer copy has no tags, it is sent along; if a
  // colleague has set tags, those win.
  own.tags = ['filled in']
  await open({ _id: 'd1' }, { record: () => own })
  await screen.edit()
  screen.record.name = 'Mine'
  answers['GET drill/d1'] = () => ({ ...stored, state: 'Completed', ...news })
  await screen.save()
  expect(writes()[0]?.body).toEqual({ _id: 'd1', name: 'Mine', state: 'Completed', tags })
})

test('a save keeps what a colleague has saved since, and shows it', async () => {
  await open({ _id: 'd1', name: 'Old', state: 'Open', place: { hall: 'A' }, tags: ['a'] })
  await screen.edit()
  Object.assign(screen.record, { name: 'Mine', tags: ['a', 'mine'] })
  // Starting from ["a"], this user added mine and the colleague added theirs, so the lists are
  // joined to ["a", "theirs", "mine"]. A field that one side changed takes that side's value: the
  // name from here, state and place from there.
  const theirs = { _id: 'd1', name: 'Old', state: 'Completed', place: { hall: 'B' }, tags: ['a', 'theirs'] }
  const merged = { ...theirs, name: 'Mine', tags: ['a', 'theirs', 'mine'] }
  answers['GET drill/d1'] = () => theirs

  answers['PUT drill'] = () => null
  await expect(screen.save()).rejects.toMatchObject({ status: 500 })
  // After the refused PUT the record shows what the user had typed, without the colleague's
  // changes. The merge becomes visible when it is stored, and the next attempt does it again.
  expect(screen.record).toMatchObject({
    name: 'Mine',
    state: 'Open',
    place: { hall: 'A' },
    tags: ['a', 'mine'],
  })

  answers['PUT drill'] = (body) => body
  await screen.save()
  expect(server.seen.at(-1)?.body).toMatchObject(merged)
  expect(screen.record).toMatchObject(merged)
})

test('what the screen has made of a field follows when a colleague changes that field', async () => {
  const stored: Drill = { _id: 'd1', name: 'Old', tags: ['a', 'b'], place: { hall: 'A' } }
  await open(stored, {
    // These two fields are made from others and are not known to the server. When the newer copy
    // has lost tag b and the place, they have to be derived again: chosen becomes ["a"] and title
    // may not stay A.
    prepare(drill: Drill & { chosen?: string[]; title?: string }) {
      drill.chosen = [...(drill.tags ?? [])]
      drill.title = drill.place?.hall
    },
  })
  await screen.edit()
  screen.record.name = 'Mine'
  answers['GET drill/d1'] = () => ({ _id: 'd1', name: 'Old', tags: ['a'] })
  await screen.save()
  const body = server.seen.at(-1)?.body
  expect(body).toMatchObject({ name: 'Mine', tags: ['a'], chosen: ['a'] })
  expect(body).not.toHaveProperty('title', 'A')
})

test.each([
  ['goes from the page', false, false, undefined, undefined],
  ['stays while the device answers in place of the server', false, true, 'Gate', undefined],
  ['stays until the next save where the user goes on', true, false, 'Gate', 'Hall B'],
])('what a rule of the server has emptied %s', async (_what, goesOn, isOffline, uniqueName, hall) => {
  const stored: Drill = { _id: 'd1', name: 'Old', uniqueName: 'Gate', tags: ['a'], place: {} }
  await open(stored)
  let answer = (_drill: Drill) => {}
  answers['PUT drill'] = () => {
    // Swapped in while the PUT is answered, so the read before the save gets the stored copy and
    // the one after it stays pending. The PUT reply lacks both uniqueName and tags; the later read
    // decides that just uniqueName is really gone.
    answers['GET drill/d1'] = () => new Promise<Drill>((resolve) => (answer = resolve))
    return { _id: 'd1', name: 'New', place: { hall: 'A' } }
  }
  answers['GET drill/d1'] = () => stored
  await screen.edit()
  screen.record.name = 'New'
  await screen.save()
  const { place } = screen.record
  if (goesOn) {
    await screen.edit()
    screen.touch()
  }
  const line = vi.spyOn(offline, 'isOffline').mockReturnValue(isOffline)
  answer({ _id: 'd1', name: 'New', tags: ['a'], place: { hall: 'A' } })
  await flushPromises()
  line.mockRestore()
  // Writes through the object that was taken before the second read arrived. It must still be part
  // of the record, otherwise a field that is bound to it would write into nothing.
  if (goesOn) place!.hall = 'Hall B'
  expect(screen.record).toMatchObject({ name: 'New', tags: ['a'], place: { hall: hall ?? 'A' } })
  expect(screen.record.uniqueName).toBe(uniqueName)
})

// The name is counted anew when both sides have changed a source field: state Mine and hall B give
// "Mine B", and when both changed the state, this user's wins and gives "Mine A". If just one side
// touched the sources, its name stands, even a typed one that differs from the formula.
test.each<[string, Partial<Drill>, Partial<Drill>, string]>([
  ['of both', { state: 'Mine' }, { place: { hall: 'B' } }, 'Mine B'],
  ['of both in one field', { state: 'Mine' }, { state: 'Theirs', name: 'Theirs A' }, 'Mine A'],
  ['of the colleague alone', {}, { state: 'Open', place: { hall: 'B' }, name: 'Typed' }, 'Typed'],
  ['of this user alone', { state: 'Mine', name: 'Typed' }, { tags: ['theirs'] }, 'Typed'],
])('what follows from other fields is counted anew after changes %s', async (_whose, mine, theirs, name) => {
  const stored = { _id: 'd1', name: 'Open A', state: 'Open', place: { hall: 'A' } }
  await open(stored)
  screen.countFrom(['state', 'place'], (drill) => (drill.name = `${drill.state} ${drill.place?.hall}`))
  await screen.edit()
  Object.assign(screen.record, { tags: ['mine'], ...mine })
  answers['GET drill/d1'] = () => ({ ...stored, ...theirs })
  await screen.save()
  expect(writes()).toMatchObject([{ body: { name } }])
})

test('two changes that leave no valid record are shown, and not stored', async () => {
  await open({ _id: 'd1', name: 'Old', tags: ['a', 'b'] })
  await screen.edit()
  const problem = () => (screen.record.tags?.length ? undefined : 'Choose one')
  screen.registerField({
    name: 'tags',
    valid: () => !problem(),
    isUnfinished: () => !!problem(),
    message: problem,
    focus: vi.fn(),
  })
  // This user removes b and the colleague removes a, so what both leave of ["a", "b"] is empty.
  // Each change was valid alone; the merged record isn't, so it is shown with the invalid field
  // and no PUT goes out.
  screen.record.tags = ['a']
  answers['GET drill/d1'] = () => ({ _id: 'd1', name: 'Theirs', tags: ['b'] })
  await expect(screen.save()).rejects.toThrow('not valid')
  expect(sent()).toEqual([])
  expect([screen.record.name, screen.record.tags, screen.invalidFields.length]).toEqual(['Theirs', [], 1])

  screen.record.tags = ['c']
  await screen.save()
  expect(writes()).toMatchObject([{ body: { name: 'Theirs', tags: ['c'] } }])
})

test('nor are two after which the page would not offer to save', async () => {
  await open({ _id: 'd1', state: 'Open', place: { hall: 'A' } })
  await screen.edit()
  // Either field may be empty, but not both. The state is emptied here and the place by the
  // colleague, so the condition becomes true through the merge alone, and the save has to test it
  // again after merging.
  screen.refuseWhile(() => !screen.record.state && !screen.record.place)
  screen.record.state = undefined
  answers['GET drill/d1'] = () => ({ _id: 'd1', state: 'Open' })
  await expect(screen.save()).rejects.toThrow('not valid')
  expect(sent()).toEqual([])
})

test('the device learns what the page had before each change that it keeps', async () => {
  const isOffline = vi.spyOn(offline, 'isOffline').mockReturnValue(true)
  const before: unknown[] = []
  answers['PUT drill'] = (body: Drill) => {
    // Read while the request is being handled, because the earlier state is available just for the
    // time of the sending; after the save it is undefined. The second change starts from the first
    // one, so its earlier state already has the name Mine.
    before.push(stateBefore('d1'))
    return { ...body, _queued: true }
  }
  const stored = { _id: 'd1', name: 'Old', state: 'Open' }
  await open(stored, { prepare: (drill) => (drill.tags ??= ['derived']) })
  for (const change of [{ name: 'Mine' }, { state: 'Completed' }]) {
    await screen.edit()
    Object.assign(screen.record, change)
    await screen.save()
  }
  isOffline.mockRestore()
  expect(before).toMatchObject([stored, { ...stored, name: 'Mine' }])
  expect(stateBefore('d1')).toBeUndefined()
})

test('a state button changes nothing else', async () => {
  await open({ _id: 'd1', name: 'Old', state: 'Open' })
  // The page still has the name Old. The state button must send the colleague's name with the new
  // state, since nothing was typed here that could justify writing Old back.
  answers['GET drill/d1'] = () => ({ _id: 'd1', name: 'Theirs', state: 'Open' })
  await screen.changeState('Completed')
  expect(server.seen.at(-1)?.body).toMatchObject({ name: 'Theirs', state: 'Completed' })
})

test('a newer copy is shown under what is being typed, and stays when the edit is cancelled', async () => {
  await open({ _id: 'd1', name: 'Old', state: 'Open', tags: ['a'] })
  await screen.edit()
  screen.record.name = 'Mine'
  // The newer copy also becomes what cancelling returns to. So cancel drops the typed name but
  // keeps Completed and ["b"], instead of going back to the record as it was first opened.
  screen.renew({ _id: 'd1', name: 'Old', state: 'Completed', tags: ['b'] })
  expect(screen.record).toMatchObject({ name: 'Mine', state: 'Completed', tags: ['b'] })
  await screen.cancel()
  expect(screen.record).toMatchObject({ name: 'Old', state: 'Completed', tags: ['b'] })
})

test('a record that was deleted meanwhile is not stored again', async () => {
  await open({ _id: 'd1', name: 'Old' })
  await screen.edit()
  screen.record.name = 'Mine'
  const { answer } = server
  // The read before the save reports that the record is gone. Sending the PUT anyway would create
  // it again, so the user is told once, and what was typed stays on the form.
  server.answer = async (call) => (call.method === 'GET' ? { status: 404, body: {} } : answer(call))
  screen.touch(new Event('input'))
  await expect(screen.save()).rejects.toThrow('deleted')
  expect([sent(), vi.mocked(inform).mock.calls.length]).toEqual([[], 1])
  expect([screen.beingEdited, screen.record.name]).toEqual([true, 'Mine'])
})

test('nothing is sent when no answer says what others have saved', async () => {
  await open({ _id: 'd1', name: 'Old' })
  await screen.edit()
  screen.record.name = 'Mine'
  const { answer } = server
  // Just the read fails while a PUT would work. Without knowing the current copy a save could
  // overwrite a colleague's changes unnoticed, so it gives up before sending.
  server.answer = async (call) => (call.method === 'GET' ? { status: 504 } : answer(call))
  await expect(screen.save()).rejects.toMatchObject({ status: 504 })
  expect([sent(), screen.beingEdited, screen.record.name]).toEqual([[], true, 'Mine'])
})

// The company that is already named stays as long as it is among the chosen ones, wherever it
// stands in the list. Otherwise the first chosen one takes over: port for ["port", "yard"].
test.each([
  [['port', 'mill'], 'mill'],
  [['port', 'yard'], 'port'],
])('a record of the mill that is given to %j names %s as its company', async (chosen, named) => {
  const stored = { _id: 'd1', companyRef: { _id: 'mill' }, companyRefs: [{ _id: 'mill' }] }
  await open(stored)
  answers['GET drill/d1'] = () => stored
  await screen.edit()
  screen.record.companyRefs = chosen.map((_id) => ({ _id }))
  await screen.save()
  expect(server.seen.at(-1)?.body).toMatchObject({ companyRef: { _id: named } })
})

test('what can not be combined is replaced only after a question', async () => {
  await open({ _id: 'd1', companyRefs: [{ _id: 'a' }] })
  await screen.edit()
  screen.record.companyRefs = [{ _id: 'b' }]
  // The company went from a to b here and from a to c on the server, and these two are not joined
  // as tags would be. The first save is declined and sends nothing; the second is confirmed and
  // stores b.
  answers['GET drill/d1'] = () => ({ _id: 'd1', companyRefs: [{ _id: 'c' }] })
  vi.mocked(confirm).mockResolvedValueOnce(false)
  await expect(screen.save()).rejects.toThrow()
  expect(sent()).toEqual([])
  await screen.save()
  expect(server.seen.at(-1)?.body).toMatchObject({ companyRefs: [{ _id: 'b' }] })
})

test.each([
  ['changed again', 'c'],
  ['taken back', 'a'],
])('what this page has stored without an answer can be %s, unasked', async (_what, _id) => {
  await open({ _id: 'd1', companyRefs: [{ _id: 'a' }] })
  const stored = { ...record }
  answers['GET drill/d1'] = () => stored
  await screen.edit()
  screen.record.companyRefs = [{ _id: 'b' }]
  const { answer } = server
  server.answer = (request) => (request.method === 'PUT' ? { status: 504 } : answer(request))
  await expect(screen.save()).rejects.toMatchObject({ status: 504 })

  server.answer = answer
  // The PUT did arrive although its answer was lost. The page must recognise b as its own earlier
  // change and not as a colleague's, or it would ask about a conflict with itself. Returning to a
  // has to be sent too, even though a is what the page was opened with.
  stored.companyRefs = [{ _id: 'b' }]
  screen.record.companyRefs = [{ _id }]
  await screen.save()
  expect(confirm).not.toHaveBeenCalled()
  expect(server.seen.at(-1)?.body).toMatchObject({ companyRefs: [{ _id }] })
})

/** Stores what is sent; an answer may be lost, on the way there or back. */
function storeIn(stored: Drill) {
  const line = { isLost: false, arrives: true }
  answers['GET drill/d1'] = () => ({ ...stored })
  const { answer } = server
  server.answer = async (call) => {
    if (call.method !== 'PUT') return answer(call)
    // With isLost set, arrives tells the two cases apart: true stores the change and loses the
    // answer, false loses the request itself. The page sees the same 504 either way. The returned
    // line is changed by the test as it goes.
    if (line.arrives) Object.assign(stored, call.body)
    return line.isLost ? { status: 504 } : { body: { ...stored } }
  }
  return line
}

test.each([1, 2])('what was stored without an answer can be taken back (after %i tries)', async (tries) => {
  const postSave = vi.fn()
  const stored: Drill = { _id: 'd1', name: 'Old', state: 'Open' }
  await open({ ...stored }, { postSave, offlineEnabled: true })
  const line = storeIn(stored)
  await screen.edit()
  line.isLost = true
  for (let time = 1; time <= tries; time++) {
    screen.record.name = `Mine ${time}`
    await expect(screen.save()).rejects.toMatchObject({ status: 504 })
  }
  line.isLost = false
  // A colleague's change between the tries, which must survive when the name is taken back.
  // postSave is still told Old as the earlier name, since that was on the server before the first
  // of these tries.
  stored.state = 'Completed'
  screen.record.name = 'Old'
  await screen.save()
  expect(stored).toMatchObject({ name: 'Old', state: 'Completed' })
  expect(postSave.mock.lastCall![1]).toMatchObject({ name: 'Old' })
})

test('in any order of typing, saving and lost answers the server gets what was typed, and keeps what others entered', async () => {
  let seed = 7
  // A fixed seed gives the same sequence in each run, so a failure can be repeated. The first step
  // works out as 7 * 48271 = 337897, and 337897 % 3 is 1, which picks uniqueName. The products
  // stay far below the largest exact integer.
  const random = (count: number) => (seed = (seed * 48_271) % 2_147_483_647) % count
  const usual = server.answer
  for (let run = 0; run < 100; run++) {
    const stored: Drill = { _id: 'd1', name: 'Old', uniqueName: 'Old', state: 'Open' }
    const expected = { ...stored }
    // storeIn wraps the reply that is current, so without this line the runs would pile up layers,
    // and open would go through the line of the run before.
    server.answer = usual
    await open({ ...stored })
    const line = storeIn(stored)
    await screen.edit()
    const played: string[] = []
    for (let step = 0; step < 9; step++) {
      const field = (['name', 'uniqueName', 'state'] as const)[random(3)]!
      const value = ['Old', 'A', 'B'][random(3)]!
      // The last step is a save in any case, and the line below doesn't let its answer get lost,
      // so a run always ends with a comparison against the server.
      const isSaved = step === 8 || random(2) > 0
      if (!isSaved) {
        expected[field] = value
        // The state plays the colleague's part and is written straight to the server, while the
        // other two fields are typed on the page. expected takes both, as they never touch the
        // same field.
        if (field === 'state') stored.state = value
        else screen.record[field] = value
        played.push(`${field} ${value}`)
        continue
      }
      Object.assign(line, { isLost: step < 8 && random(3) > 0, arrives: true })
      if (line.isLost) line.arrives = random(2) > 0
      played.push(`save ${JSON.stringify(line)}`)
      await screen.save().catch(() => {})
      // A phone may close the page now, and go on with its draft.
      const continued = { ...stored }
      // The draft is laid over a fresh copy from the server after each save, even one whose answer
      // was lost. The result must already be the expected record, as that is all a reopened page
      // has to go on.
      editAgain(continued, screen.keptEdit())
      expect(continued, played.join(', ')).toMatchObject(expected)
      // After a lost answer the server may lack the change and the form is still being edited, so
      // neither the comparison nor a new edit is due. Both wait for a save that was answered.
      if (line.isLost) continue
      expect(stored, played.join(', ')).toMatchObject(expected)
      await screen.edit()
    }
  }
})

test('a state button leaves alone what another one has stored without an answer', async () => {
  const stored: Drill = { _id: 'd1', state: 'Open' }
  await open({ ...stored })
  const line = storeIn(stored)
  line.isLost = true
  await expect(screen.changeState('Completed')).rejects.toMatchObject({ status: 504 })
  line.isLost = false
  // With field set, this button writes Approved into the name and leaves the state out of its
  // change. The state must stay Completed, which the server has even though the page was never
  // told.
  await screen.changeState('Approved', { field: 'name' })
  expect(stored).toMatchObject({ name: 'Approved', state: 'Completed' })
})

test.each<[string, number, boolean]>([
  ['at the first try', 0, false],
  ['after a lost answer', 504, false],
  ['after a lost answer and another edit', 504, true],
  ['after a part that failed', 500, false],
])('a save tells what the server had before it, %s', async (_what, failure, isGivenUp) => {
  const postSave = vi.fn()
  const stored: Drill = { _id: 'd1', name: 'Old', tags: ['a'] }
  await open({ ...stored }, { postSave })
  answers['GET drill/d1'] = () => stored
  let failing = failure
  const part = vi.fn(() => {
    if (failing === 500) throw new Error('The stock')
  })
  screen.register({ order: 1, name: 'Stock', save: part })
  const { answer } = server
  server.answer = async (call) => {
    if (call.method !== 'PUT') return answer(call)
    Object.assign(stored, call.body)
    return failing === 504 ? { status: 504 } : { body: { ...stored } }
  }

  await screen.edit()
  if (!isGivenUp) stored.tags = ['a', 'theirs']
  // What the server had before the first attempt. After a lost answer or a failed part it already
  // has Mine, yet the part and postSave must be given this older copy, or they would work out the
  // difference from the wrong start.
  const before = { ...stored }
  screen.record.name = 'Mine'
  if (failure) await expect(screen.save()).rejects.toThrow()
  failing = 0
  // Cancelling and editing again doesn't settle the lost save: its change may be on the server and
  // nobody was told of it. So the earlier state has to outlive the edit.
  if (isGivenUp) {
    await screen.cancel()
    await screen.edit()
  }
  screen.record.name = 'Mine too'
  await screen.save()
  expect(part).toHaveBeenLastCalledWith(screen.record, expect.objectContaining(before))
  expect(postSave).toHaveBeenCalledExactlyOnceWith(expect.anything(), expect.objectContaining(before))
})

test.each([
  ['Mine', 'input'],
  ['Old', 'input'],
  ['Mine', 'keydown'],
])('what is entered during a save is neither lost nor taken for saved (%s, %s)', async (name, entry) => {
  const stored: Drill = { _id: 'd1', name: 'Old', tags: ['a'] }
  await open({ ...stored })
  answers['GET drill/d1'] = () => ({ ...stored, tags: ['a', 'theirs'] })
  let answer = (_body: Drill | null) => {}
  answers['PUT drill'] = () => new Promise((resolve) => (answer = resolve))
  await screen.edit()
  screen.record.name = 'Mine'
  const saving = screen.save().catch(() => {})
  await vi.waitFor(() => expect(sent()).toEqual(['PUT drill']))
  // Typing while the request is on its way. A stored Mine then becomes the new base and a refusal
  // leaves Old as the base, but in both cases the form stays open with the longer text and counts
  // as unsaved work.
  screen.touch(new KeyboardEvent(entry))
  screen.record.name = 'Mine, and more'
  answer(name === 'Mine' ? { ...screen.record, name } : null)
  await saving
  expect([screen.beingEdited, screen.record.name, screen.stored.name]).toEqual([true, 'Mine, and more', name])
  expect(hasUnsavedWork()).toBe(true)

  stored.name = name
  answers['PUT drill'] = (body: Drill) => body
  await screen.save()
  expect(writes()[1]!.body).toMatchObject({ name: 'Mine, and more', tags: ['a', 'theirs'] })
  expect(screen.beingEdited).toBe(false)
})

const removed = () => ({ removed: true })
const other = { _id: 'other', type: 'MANAGING_USER' }
// The refused case answers with a normal status but without removed, which must not pass for a
// deletion. In the last two cases the call still resolves, the page stays and busy is false again,
// so the user can retry.
test.each([
  ['own', {}, true, removed, 'drills'],
  ['own, not confirmed', {}, false, removed, 'drill'],
  ["somebody else's", { createdByRef: other }, true, removed, 'drills'],
  ["somebody else's, not confirmed", { createdByRef: other }, false, removed, 'drill'],
  ['refused', {}, true, () => ({ resolution: 'Forbidden' }), 'drill'],
  ['failed', {}, true, () => null, 'drill'],
])('deleting a record: %s', async (_case, fields, isConfirmed, answer, page) => {
  vi.mocked(confirm).mockResolvedValue(isConfirmed)
  await open({ _id: 'd1', ...fields })
  answers['DELETE drill/d1'] = answer
  await screen.checkCreatedByRefAndDeleteEntity()
  expect(confirm).toHaveBeenCalledTimes(1)
  expect(sent()).toEqual(isConfirmed ? ['DELETE drill/d1'] : [])
  expect([state.name, screen.busy]).toEqual([page, false])
})

test('an approved deletion closes the page of that record only', async () => {
  await open({ _id: 'd1' })
  const approve = (_id: string) =>
    events.emit('command-performed', {
      approveOrReject: 'approve',
      request: { _class: '.DeleteUnownedEntityApprovalCommandRequest', contextEntityRef: { _id } },
    })
  // The approval of another record's deletion is heard by this page as well. It has to compare the
  // id, or an event for d2 would close the page of d1.
  approve('d2')
  await flushPromises()
  expect(state.name).toBe('drill')
  approve('d1')
  await flushPromises()
  expect(state.name).toBe('drills')
})

test("a history-keeping record asks what is changed, then runs the screen's own save", async () => {
  const own = vi.fn()
  await open(
    { _id: 'i1', _class: 'Inspection', name: 'Old' },
    {
      replace: (defaults) => ({
        async save() {
          own()
          return defaults.save()
        },
      }),
    },
  )
  // Fills the entry in place and confirms, as the real form hands its text back through the same
  // object.
  vi.mocked(openForm).mockImplementation(async ({ props }) => {
    Object.assign(props!.entry as object, { text: 'Wrong hall' })
    return true
  })
  answers['POST entity-history'] = () => null
  await screen.edit()
  expect(await screen.describeChange()).toBe(true)
  await expect(screen.save()).rejects.toMatchObject({ status: 500 })

  delete answers['POST entity-history']
  // The note is already given and still waits to be stored, so this call doesn't open the form
  // again. The save then repeats the history entry alone, with the same _id, so the record isn't
  // written a second time and the entry stays one and the same.
  await screen.describeChange()
  await screen.save()
  expect([vi.mocked(openForm).mock.calls.length, own.mock.calls.length]).toEqual([1, 2])
  expect(sent()).toEqual(['PUT drill', 'POST entity-history', 'POST entity-history'])
  const [first, second] = server.seen.slice(-2).map(({ body }) => body)
  expect(first).toMatchObject({ _id: expect.any(String), note: 'Wrong hall', entityRef: { _id: 'i1' } })
  expect(second).toEqual(first)
})

test('a step whose answer was lost is sent once, with the note that was given for it', async () => {
  const stored: Drill = { _id: 'i1', _class: 'Inspection', state: 'Open' }
  await open({ ...stored })
  vi.mocked(openForm).mockImplementation(async ({ props }) => {
    Object.assign(props!.entry as object, { text: 'Ladder replaced' })
    return true
  })
  answers['GET drill/i1'] = () => ({ ...stored })
  const { answer } = server
  server.answer = (call) => {
    if (call.method !== 'PUT') return answer(call)
    // Whoever is only responsible for a record may complete it, and not change it afterwards.
    if (stored.state === 'Completed') return { status: 403 }
    Object.assign(stored, call.body, { uniqueName: 'Closed' })
    return { status: 504 }
  }
  const complete = () => screen.changeState('Completed', { label: 'Complete' })
  await expect(complete()).rejects.toMatchObject({ status: 504 })
  expect(screen.record.state).toBe('Open')
  await complete()
  expect(screen.record).toMatchObject({ state: 'Completed', uniqueName: 'Closed' })
  expect(openForm).toHaveBeenCalledOnce()
  expect(sent()).toEqual(['PUT drill', 'POST entity-history'])
  expect(server.seen.at(-1)!.body).toMatchObject({ note: 'Ladder replaced' })
})

test('what was said for a step that got no answer is not taken for another change', async () => {
  await open({ _id: 'd1', _class: 'Inspection', state: 'Open' })
  storeIn({ _id: 'd1', state: 'Open' }).isLost = true
  await expect(screen.changeState('Completed', { label: 'Complete' })).rejects.toMatchObject({ status: 504 })
  // The note for Complete must not be attached to this edit, although it was never sent. Two
  // openings of the form show that the edit asks for a text of its own.
  await screen.edit()
  await screen.describeChange()
  expect(openForm).toHaveBeenCalledTimes(2)
})

test('what was said for a step that was refused is offered again, and goes with no other', async () => {
  await open({ _id: 'd1', _class: 'Inspection', state: 'Open' })
  const offered: string[] = []
  vi.mocked(openForm).mockImplementation(async ({ props }) => {
    const entry = props!.entry as { text: string }
    offered.push(entry.text)
    // Types just where nothing is offered, so the recorded texts show what was remembered: Reject
    // starts empty, Approve starts empty as well and doesn't get the note of Reject, and the
    // second Reject offers "Not ours".
    entry.text ||= 'Not ours'
    return true
  })
  answers['PUT drill'] = () => null
  const reject = () => screen.changeState('Refused', { label: 'Reject' })
  await expect(reject()).rejects.toMatchObject({ status: 500 })
  await expect(screen.changeState('Open', { label: 'Approve' })).rejects.toMatchObject({ status: 500 })
  await expect(reject()).rejects.toMatchObject({ status: 500 })
  expect(offered).toEqual(['', '', 'Not ours'])
})

test('the reason of a deletion is stored before the record goes, and nothing goes without it', async () => {
  await open({ _id: 'i1', _class: 'Inspection' })
  const offered: string[] = []
  vi.mocked(openForm).mockImplementation(async ({ props }) => {
    const entry = props!.entry as { text: string }
    offered.push(entry.text)
    entry.text ||= 'Made twice'
    return true
  })
  answers['DELETE drill/i1'] = () => ({ removed: true })
  answers['POST entity-history'] = () => null
  // The deletion depends on describeChange, which stores the reason first and gives false if that
  // fails. So with the failing history the record stays, and no DELETE is sent.
  const remove = async () =>
    (await screen.describeChange('delete')) && screen.checkCreatedByRefAndDeleteEntity()
  expect(await remove()).toBe(false)
  expect(state.name).toBe('drill')
  // What is changed in the meantime has reasons of its own; the next press still asks, with what was typed.
  await screen.describeChange()
  await screen.cancel()
  delete answers['POST entity-history']
  expect(await remove()).toBe(true)
  expect(offered).toEqual(['', '', 'Made twice'])
  expect(sent()).toEqual(['POST entity-history', 'POST entity-history', 'DELETE drill/i1'])
  // A record that could not be deleted keeps the entry.
  const [reason, again] = server.seen.filter(({ path }) => path.endsWith('entity-history'))
  expect(reason!.body).toMatchObject({ note: 'ENTITY_HISTORY.FOR_DELETION' })
  // The second attempt sends the very same entry, its id included, so a reason that had been
  // stored after all would not turn into two.
  expect(again!.body).toEqual(reason!.body)
  expect(state.name).toBe('drills')
})

test('a record saved without a connection leaves the form ready for the next one', async () => {
  await open({ _id: 'first', _class: 'Notice', place: {} }, { props: { isNew: true }, postReset() {} })
  screen.touch()
  Object.assign(screen.record, { name: 'Wet floor', place: { hall: 'A' } })
  // The _queued mark says that the device has kept the record in place of the server. There is
  // then no stored record to open, so the form is emptied in place, with the class kept and a
  // fresh id for the next one.
  answers['POST drill'] = (body: Drill) => ({ ...body, _queued: true })
  await screen.save()
  expect(server.seen[0]?.headers.get('X-Offline-Enabled')).toBe('true')
  expect([state.name, screen.isNew, screen.beingEdited]).toEqual(['drill', true, true])
  expect(screen.record).toMatchObject({ _class: 'Notice', place: {} })
  expect(screen.record).not.toHaveProperty('name')
  expect(screen.record._id).toMatch(/^[0-9a-f]{24}$/)
})

// Without postReset the screen can't empty itself, so the state is opened again and a new screen
// takes its place. If new records need a connection, the page goes to the list, which mounts no
// Screen, and so the variable still holds the first one.
test.each([
  ['opens again, without what it kept beside the record', {}, ['newDrill', false]],
  ['that needs a connection leads to its list', { needsConnection: true }, ['drills', true]],
])('after a save without a connection a page for new records %s', async (_what, more, expected) => {
  await open({}, { ...more, after: { cancelNew: 'drills' } })
  const first = screen
  answers['POST drill'] = (body: Drill) => ({ ...body, _queued: true })
  await screen.save()
  expect([state.name, screen === first]).toEqual(expected)
})

test.each([
  ['the device has kept', true, 'is emptied', { postReset() {} }, false],
  ['the device has kept', true, 'opens again', {}, true],
  ['the server has stored', false, 'is emptied', { postReset() {} }, false],
  ['the server has stored', false, 'opens again', {}, true],
])(
  'what is typed until %s a new record is saved with it, and without a connection (%s) the page then %s',
  async (_by, _queued, _what, more, opensAnew) => {
    await open({ _class: 'Notice' }, { props: { isNew: true }, ...more })
    const form = screen
    const { saving, answer } = await beginSave()
    form.touch(new Event('input'))
    form.record.name = 'Fire drill at night'
    // The reply carries the name as it was sent, before the user typed on. The form must keep the
    // longer text and stop being new, so that the next save changes this record with a PUT instead
    // of creating a second one.
    const kept = { _id: form.record._id, _class: 'Notice', name: 'Fire drill', _queued }
    answer(kept)
    await saving
    expect([form.isNew, form.beingEdited, form.record.name]).toEqual([false, true, 'Fire drill at night'])

    answers['PUT drill'] = (body: Drill) => ({ ...body, _queued: true })
    await form.save()
    expect(writes().at(-1)!.body).toMatchObject({ name: 'Fire drill at night' })
    // Once the later text is kept too, the page is ready for another new record. It is the same
    // screen where postReset is given and a fresh one where it isn't, and the user is not asked in
    // either case.
    expect([screen.isNew, screen !== form]).toEqual([true, opensAnew])
    expect(window.location.hash).toBe('#/drill-new')
    expect(ask).not.toHaveBeenCalled()
  },
)

test('editing a record that must be revised creates a revision and opens it', async () => {
  await open({ _id: 'c1', _class: 'Course' })
  answers['PUT drill/revision'] = () => ({ _id: 'c2' })
  // A Course isn't edited in place: the press on edit makes the revision c2 and opens that one for
  // editing, while c1 stays as it was.
  await screen.editIfApplicable()
  expect(sent()).toEqual(['PUT drill/revision'])
  expect(state.params).toEqual({ drillId: 'c2', beingEdited: 'true' })
})

test.each<[string, boolean, Partial<Drill>, string[]]>([
  ['what was typed goes on in theirs', true, { name: 'Typed', tags: ['theirs'] }, ['PUT drill']],
  ['a new state does not', false, { state: 'Draft' }, []],
  ['a second revision is not made', false, {}, []],
])('when somebody else has revised a record, %s', async (what, beingEdited, expected, requests) => {
  const first = { _id: 'c1', _class: 'Course', name: 'First', state: 'Draft', revisionNumber: 1 }
  const second = { ...first, _id: 'c2', tags: ['theirs'], revisionNumber: 2 }
  await open(first)
  // The opened revision turns out to be archived, and the query leads to c2 with revisionNumber 2.
  // Typed text is carried over and stored in c2 with the colleague's tags. A state change or a
  // revision was meant for the old one, so it is rejected, but the user still ends up at c2.
  answers['GET drill/c1'] = () => ({ ...first, archived: true })
  answers['GET drill/c2'] = () => second
  answers['POST drill/query'] = () => ({ list: [{ ...first, archived: true }, second] })
  if (beingEdited) {
    await screen.edit()
    screen.record.name = 'Typed'
    await screen.save()
  } else {
    const action = what.includes('state') ? screen.changeState('Published') : screen.editIfApplicable()
    await expect(action).rejects.toThrow('replaced')
  }
  expect(sent().filter((request) => !request.endsWith('query'))).toEqual(requests)
  // Where no change is sent, the last write is the lookup, and an empty object matches that
  // without a further claim.
  expect(writes().at(-1)!.body).toMatchObject(requests.length ? { _id: 'c2', ...expected } : {})
  expect([state.name, state.params.drillId]).toEqual(['drill', 'c2'])
})

test.each([
  [undefined, 'newDrill'],
  [false, 'newDrill'],
  [true, 'drills'],
])('a page with unsaved changes is left only after a question (%s)', async (answer, page) => {
  vi.mocked(ask).mockResolvedValue(answer)
  await open({})
  // Touching the form alone is not unsaved work, so the first navigation asks nothing. The
  // question needs a value that really differs, as in the second half, and closing it without an
  // answer counts as staying.
  screen.touch()
  await go('drill', { drillId: 'd1' })
  expect(ask).not.toHaveBeenCalled()

  await open({})
  screen.touch()
  screen.record.name = 'Typed'
  await go('drills')
  expect(ask).toHaveBeenCalledTimes(1)
  expect(state.name).toBe(page)
  screen.record.name = undefined
})

// The server's answer matters just for records of others when the general right for those is
// missing and delegation is permitted: canModify then gives AUTHORIZED, and otherwise the user may
// send a request. Without delegation there is nothing to request.
test.each<[string, object, Partial<Drill>, object, string]>([
  ['own', { OTHERUSER_RELATED_DATA_MODIFY: false }, {}, {}, 'AUTHORIZED'],
  ['without the general right', { UI_GENERAL_MODIFY: false }, {}, {}, 'NOT_AUTHORIZED'],
  ['of another', {}, { createdByRef: other }, {}, 'AUTHORIZED'],
  [
    'of an employee',
    { OTHERUSER_RELATED_DATA_MODIFY: false },
    { createdByRef: other, origin: 'EMPLOYEE' },
    {},
    'AUTHORIZED',
  ],
  [
    'allowed by the server',
    { OTHERUSER_RELATED_DATA_MODIFY: false, MODULE_AUTHORIZATION_DELEGATION: true },
    { createdByRef: other },
    { canModify: true },
    'AUTHORIZED',
  ],
  [
    'not allowed',
    { OTHERUSER_RELATED_DATA_MODIFY: false, MODULE_AUTHORIZATION_DELEGATION: true },
    { createdByRef: other },
    { canModify: false },
    'MAY_REQUEST',
  ],
  [
    'without the module',
    { OTHERUSER_RELATED_DATA_MODIFY: false, MODULE_AUTHORIZATION_DELEGATION: false },
    { createdByRef: other },
    {},
    'NOT_AUTHORIZED',
  ],
])('the right to change a record: %s', async (_case, permissions, fields, answer, right) => {
  // The user has to be in place before the page opens, because opening it is what works out the
  // rights.
  signIn(permissions)
  answers['GET auth-delegation/can-modify-entity/d1'] = () => answer
  await open({ _id: 'd1', ...fields })
  expect(screen.modificationAuthorization).toBe(right)
})

test.each([
  [true, 'AUTHORIZED'],
  [false, 'MAY_REQUEST'],
])('deleting the record of another, delegated: %s', async (canModify, right) => {
  signIn({
    OTHERUSER_RELATED_DATA_MODIFY: false,
    OTHERUSER_RELATED_DATA_DELETE: false,
    MODULE_AUTHORIZATION_DELEGATION: true,
  })
  // Deletion is decided by the same answer about modifying, so canModify true is enough to allow
  // it although the right to delete data of others is missing.
  answers['GET auth-delegation/can-modify-entity/d1'] = () => ({ canModify })
  await open({ _id: 'd1', createdByRef: other })
  expect(screen.deletionAuthorization).toBe(right)
})
