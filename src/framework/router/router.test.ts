/*
 * Drives the router through one tree of states by calls, links and changes of the hash, and
 * compares the state, the address and the drawn text. The router and `state` outlive the single
 * test, so each begins again at 'home.dashboard' in a newly mounted frame. The promises `record`
 * and `screen` hold back a page's data or its component until a test settles them, which makes the
 * moments in between observable. `created` and `entered` tell what was drawn or entered anew.
 */
import { flushPromises, mount, type VueWrapper } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { onMounted } from 'vue'
import type { Company } from '@/core/companies/company'
import { offline } from '@/core/http/hooks'
import { clearCache } from '@/core/http/myrest'
import { leaveForLogin } from '@/core/leaving'
import { page } from '@/core/page'
import { isLoggedOut } from '@/core/session/login/loginService'
import { SessionUser } from '@/core/session/sessionUser'
import { events } from '@/ui/events'
import { toasts } from '@/ui/messages/myalert'
import { EntityNotSpecified, onMissingRecord } from './missingRecord'
import {
  continueAs,
  forgetParams,
  go,
  href,
  registerStates,
  reload,
  startRouter,
  useRouter,
  useState,
} from './router'
import type { LazyComponent, ViewComponent } from './stateDef'
import UiSref from './UiSref.vue'
import UiView from './UiView.vue'

// With `spy` the module keeps its real behaviour and its calls can still be counted.
vi.mock('@/core/http/myrest', { spy: true })
// Replaced together with the next one, so that a test decides whether the session is over and
// counts the departures to the login.
vi.mock('@/core/leaving', () => ({ leaveForLogin: vi.fn() }))
vi.mock('@/core/session/login/loginService', () => ({ isLoggedOut: vi.fn() }))

/**
 * Types alone: they let the resolves and the parameter of the states below be read by name.
 */
declare module './stateDef' {
  interface StateValues {
    scope: string
    user: string
  }
  interface RichParams {
    samplePeopleQuery?: { chronic: boolean }
  }
}

const created = vi.fn()
/**
 * Makes a component that reports its template to `created` when it is mounted. A template missing
 * from the calls was therefore kept, not drawn again. `props` names the resolved values that it
 * asks for.
 */
const view = (template: string, ...props: string[]): ViewComponent => ({
  components: { UiView, UiSref },
  props,
  template,
  setup: () => onMounted(() => created(template)),
})

/** A promise that a test settles. */
function later<Value>() {
  let give!: (value: Value) => void
  let refuse!: (reason: unknown) => void
  // The executor runs at once, so both functions are set before they are returned.
  const promise = new Promise<Value>((resolve, reject) => ([give, refuse] = [resolve, reject]))
  return { promise, give, refuse }
}

/**
 * The states read this variable when they resolve, not when they are registered, so a test may put
 * a new promise here before it navigates.
 */
let record = later<string>()
let screen = later<Awaited<ReturnType<LazyComponent>>>()
const entered = vi.fn()

// Children come before their parents, as they may when features register them.
registerStates([
  {
    name: 'company.list.incidents',
    url: '/incidents/:action',
    params: { action: { value: null, squash: true } },
    component: view('incidents'),
  },
  {
    name: 'company.list',
    url: '/list',
    abstract: true,
    resolve: {
      // Its own name means the value of the state above, 'all' from the root, so company 7 gives
      // 'all of 7'. Other resolves arrive as promises here, hence the awaits.
      scope: async ({ company, scope }) => `${await scope} of ${(await company)._id}`,
    },
    component: view('<section>{{ scope }}: <ui-view /></section>', 'scope'),
  },
  {
    name: 'company',
    parent: 'root',
    url: '/company/:companyId',
    abstract: true,
    resolve: {
      company: ({ params }) => {
        // An address without a company still matches, as path parameters default to null. The lack
        // is found here, and the error's kind lets a listener choose another way.
        if (!params.companyId) throw new EntityNotSpecified('company')
        return { _id: params.companyId } as Company
      },
    },
    views: { 'header@': view('<b>{{ company._id }} for {{ user }}</b>', 'company', 'user') },
    data: { pageHeader: { title: 'COMPANY.NAME' }, sidebar: { disabled: true } },
    // Unlike in a resolve, the values have settled by now and need no await.
    onEnter: ({ company, user, params }) => entered(company._id, user, params),
  },
  { name: 'company.main', url: '', component: view('main'), data: { pageHeader: { title: 'COMPANY.MAIN' } } },
  { name: 'company.bare', url: '/bare', component: view('bare'), views: { 'header@': null } },
  { name: 'home', parent: 'root', url: '/', abstract: true },
  { name: 'home.null', url: '' },
  { name: 'home.dashboard', url: 'dash', component: view('dashboard') },
  {
    name: 'employees',
    parent: 'root',
    url: '/employees',
    params: { samplePeopleQuery: { value: {}, dynamic: true } },
    component: view('employees'),
  },
  { name: 'quiz', parent: 'root', url: '/quiz', views: { 'content@': view('quiz alone') } },
  {
    name: 'task',
    parent: 'root',
    url: '/task',
    component: view('<ui-view name="step" /><ui-view name="hint" />'),
  },
  { name: 'task.sign', views: { step: view('sign'), hint: view('here') } },
  {
    name: 'record',
    parent: 'root',
    url: '/record/:id?edited&justSaved&justSavedPart',
    params: { beingEdited: null },
    resolve: { found: () => record.promise },
    component: view('record'),
  },
  { name: 'lazy', parent: 'root', url: '/lazy', component: () => screen.promise },
  {
    name: 'root',
    abstract: true,
    resolve: { user: () => 'Ayşe', scope: () => 'all' },
    views: { content: view('<main id="root"><ui-view /></main>') },
  },
])

const state = useState()
const failed = vi.fn()
events.on('state-change-error', failed)
vi.spyOn(console, 'error').mockImplementation(() => {})

let frame: VueWrapper
// The router is started once, as `state.name` is empty only before the first navigation. The
// promises are renewed after the dashboard is open, and the mocks are cleared last, so that calls
// made by this preparation don't count in the test.
beforeEach(async () => {
  frame = mount(view('<header><ui-view name="header" /></header><ui-view name="content" />'))
  if (!state.name) startRouter()
  await go('home.dashboard')
  await settled()
  record = later()
  screen = later()
  vi.clearAllMocks()
})
afterEach(() => frame.unmount())

/** The browser reports a changed address a moment later. */
async function settled(): Promise<void> {
  // The timer lets the address event in first; before that there may be no navigation whose
  // promises could be flushed.
  await new Promise((resolve) => setTimeout(resolve, 5))
  await flushPromises()
}

async function visit(address: string): Promise<void> {
  window.location.hash = address
  await settled()
}

// Where the last column is missing or undefined, the address is expected to stay as given. Unknown
// addresses and the broken escape in '100%' lead to the start state. An encoded slash stays within
// the parameter: 'a%2Fb' is read as 'a/b' and written back encoded.
test.each([
  ['', 'home.null', {}, '#/'],
  ['#/nowhere/at/all', 'home.null', {}, '#/'],
  ['#/record/100%', 'home.null', {}, '#/'],
  ['#/company/7', 'company.main', { companyId: '7' }, '#/company/7'],
  ['#/company/a%2Fb%20%C5%9F', 'company.main', { companyId: 'a/b ş' }, '#/company/a%2Fb%20%C5%9F'],
  ['#/company/7/list/incidents', 'company.list.incidents', { companyId: '7' }, '#/company/7/list/incidents'],
  ['#/company/7/list/incidents/new', 'company.list.incidents', { companyId: '7', action: 'new' }, undefined],
])('the address "%s" opens %s', async (address, name, params, shown = address) => {
  await visit(address)
  expect(state).toMatchObject({ name, params })
  expect(window.location.hash).toBe(shown)
})

test('resolves build on each other and reach the components that ask for them', async () => {
  await go('company.list.incidents', { companyId: '7' })
  expect(frame.html()).toBe(
    '<header><b>7 for Ayşe</b></header>\n<main id="root">\n  <section>all of 7: incidents</section>\n</main>',
  )
  expect(entered).toHaveBeenCalledExactlyOnceWith('7', 'Ayşe', { companyId: '7' })

  // The company isn't named again: its id is inherited, so `company` stays entered and its
  // `onEnter` doesn't run a second time.
  await go('company.main')
  expect(frame.text()).toBe('7 for Ayşemain')
  expect(entered).toHaveBeenCalledOnce()
})

test('the innermost state decides what a view shows; leaving it creates the outer one anew', async () => {
  await go('company.main', { companyId: '7' })
  // Null for 'header@' empties the view that the parent state fills.
  await go('company.bare')
  expect(frame.text()).toBe('bare')

  // 'content@' takes the place of the root's own component, so nothing of the root's frame is left
  // around the quiz.
  await go('quiz')
  expect(frame.text()).toBe('quiz alone')
  created.mockClear()
  await go('task.sign')
  expect(frame.text()).toBe('signhere')
  // The root state was active all along, but its component had been covered by the quiz and has to
  // be mounted anew.
  expect(created.mock.calls).toContainEqual(['<main id="root"><ui-view /></main>'])
})

test('a state says of its page what its parents say, unless it says it itself', async () => {
  await go('company.main', { companyId: '7' })
  expect(state.data.pageHeader).toEqual({ title: 'COMPANY.MAIN' })
  // The child replaces `pageHeader` and says nothing of `sidebar`, which therefore comes from
  // 'company'.
  expect(state.data.sidebar).toEqual({ disabled: true })
})

test('a dynamic parameter outside the address changes without a state change', async () => {
  await go('employees')
  vi.clearAllMocks()
  // The parameter is declared dynamic, so its new value reaches `state` while the cache and the
  // components are left alone.
  await go('employees', { samplePeopleQuery: { chronic: true } })
  expect(state.params.samplePeopleQuery).toEqual({ chronic: true })
  expect(clearCache).not.toHaveBeenCalled()
  expect(created).not.toHaveBeenCalled()
})

test("going back to the shown page's address gives up the page that is still loading", async () => {
  await go('company.main', { companyId: '7' })
  await visit('#/record/1')
  // The state 'company.main' never closed, so this address asks for no new page; it has to cancel
  // the pending one all the same.
  await visit('#/company/7')
  expect(page.stateBeingChanged).toBe(false)
  // A late answer must not bring back the page that was given up.
  record.give('late')
  await settled()
  expect([state.name, window.location.hash]).toEqual(['company.main', '#/company/7'])
})

test('the page waits while a state change runs, and the last one started wins', async () => {
  const first = go('record', { id: 1 })
  await flushPromises()
  expect(page.stateBeingChanged).toBe(true)
  // The cache is cleared once for the navigation, while the old page is still drawn.
  expect(clearCache).toHaveBeenCalledOnce()
  expect(frame.text()).toBe('dashboard')

  expect(await go('task.sign')).toBe(true)
  // The refusal reaches a navigation that has been overtaken. It ends with false, and no error is
  // reported.
  record.refuse(new Error('too late'))
  expect(await first).toBe(false)
  expect(state.name).toBe('task.sign')
  expect(page.stateBeingChanged).toBe(false)
  expect(failed).not.toHaveBeenCalled()
})

test('asking for the page that is still shown gives up the one on its way, which can be asked for again', async () => {
  void go('record', { id: 1 })
  await flushPromises()
  await go('home.dashboard')
  expect(page.stateBeingChanged).toBe(false)

  // The same target as the abandoned navigation has to start a new one, not share the fate of the
  // first.
  const again = go('record', { id: 1 })
  record.give('found')
  expect(await again).toBe(true)
  expect(frame.text()).toBe('record')
})

test.each([
  [false, '#/dash'],
  [true, '#/record/1'],
])('a refused resolve is reported with its reason; handled: %s', async (handled, address) => {
  // The listener answers by changing the error object, which is why the expectation below sees
  // `handled` with that answer. Unhandled, the address returns to '#/dash'; handled, it stays for
  // the listener to deal with.
  failed.mockImplementationOnce((error) => (error.handled = handled))
  const reason = { offlineNotCached: true }
  await visit('#/record/1')
  record.refuse(reason)
  await settled()
  expect(failed).toHaveBeenCalledExactlyOnceWith({
    state: 'record',
    params: { id: '1' },
    reason,
    handled,
    fromAddress: true,
  })
  expect(frame.text()).toBe('dashboard')
  expect(page.stateBeingChanged).toBe(false)
  expect(window.location.hash).toBe(address)
})

test.each(['home', 'no-such-state'])('going to "%s", which has no page, is reported', async (name) => {
  // 'home' is abstract and the other name isn't registered; both give false and a report instead
  // of an exception.
  expect(await go(name)).toBe(false)
  expect(failed).toHaveBeenCalledOnce()
  expect(state.name).toBe('home.dashboard')
})

test('a navigation without its company goes where the chooser says, in place of a refused address', async () => {
  const choose = vi.fn(() => ({ state: 'task.sign', params: {} }))
  const forget = onMissingRecord(choose)
  const replaced = vi.spyOn(window.history, 'replaceState')
  await go('company.list.incidents', { action: 'new' })
  await settled()
  // The missing company is simply absent from the parameters, since those without a value are
  // dropped.
  expect(choose).toHaveBeenCalledExactlyOnceWith({
    kind: 'company',
    state: 'company.list.incidents',
    params: { action: 'new' },
  })
  expect(state.name).toBe('task.sign')
  // This navigation came from a call, so no refused address stands in the history and none has to
  // be replaced.
  expect(replaced).not.toHaveBeenCalled()

  await go('home.dashboard')
  await settled()
  // The same lack, this time from an address with an empty company. The chosen page takes over its
  // history entry, so that going back doesn't meet the refusal again.
  await visit('#/company//bare')
  expect(state.name).toBe('task.sign')
  expect(replaced).toHaveBeenCalledOnce()
  // Takes the listener away, or it would also answer in the tests that follow.
  forget()
})

test('a component is loaded before the old page leaves; without it the old page stays', async () => {
  const arrived = go('lazy')
  await flushPromises()
  expect(frame.text()).toBe('dashboard')
  // The loader answers like a dynamic import, with the component under `default`.
  screen.give({ default: view('loaded') })
  await arrived
  expect(frame.text()).toBe('loaded')

  await go('home.dashboard')
  // The loader is called again for this visit, so the new promise decides although the component
  // arrived once before.
  screen = later()
  const missed = go('lazy')
  await flushPromises()
  screen.refuse(new Error('offline'))
  expect(await missed).toBe(false)
  expect(frame.text()).toBe('dashboard')
  expect(failed).toHaveBeenCalledOnce()
  expect(toasts.at(-1)).toMatchObject({ message: 'RECORD.PAGE_NOT_OPENED' })

  // The same failure gets another message when the device is offline: the connection is named as
  // what is needed, not the page.
  const isOffline = vi.spyOn(offline, 'isOffline').mockReturnValue(true)
  screen = later()
  const missedAgain = go('lazy')
  await flushPromises()
  screen.refuse(new Error('offline'))
  await missedAgain
  isOffline.mockRestore()
  expect(toasts.at(-1)).toMatchObject({ message: 'OFFLINE.NEEDS_CONNECTION' })
})

test('a reload reads the page again and keeps the frame', async () => {
  await go('company.main', { companyId: '7' })
  vi.clearAllMocks()
  await reload()
  expect(entered).toHaveBeenCalledOnce()
  // The company's header and page are drawn again, but the root's template is absent from the
  // list, so the frame was kept.
  expect(created.mock.calls.flat()).toEqual(['<b>{{ company._id }} for {{ user }}</b>', 'main'])
})

test('a link from a record that was just saved says nothing of that for the next one', async () => {
  record.give('r1')
  await go('record', {
    id: '1',
    edited: 'true',
    justSaved: 'true',
    justSavedPart: 'true',
    beingEdited: 'true',
  })
  // 'edited' is inherited like an ordinary parameter. The two that begin with 'justSaved' and
  // 'beingEdited' belong to one visit and are dropped, both from the link and from the navigation
  // below.
  expect(href('record', { id: '2' })).toBe('#/record/2?edited=true')
  await go('record', { id: '2' })
  expect(useState().params).toEqual({ id: '2', edited: 'true' })
})

test('a parameter that only opened the page leaves the address, and the page stays', async () => {
  record.give('r1')
  await visit('/record/1?edited=true')
  vi.clearAllMocks()
  // Changes the address and the parameters in place; the empty list of mounted components proves
  // that the page wasn't reloaded.
  forgetParams('edited')
  await settled()
  expect([window.location.hash, state.params]).toEqual(['#/record/1', { id: '1' }])
  expect(created).not.toHaveBeenCalled()
  // Once forgotten, the parameter counts as a change again and opens the page anew.
  await go('record', { id: '1', edited: 'true' })
  expect([window.location.hash, created.mock.calls.flat()]).toEqual(['#/record/1?edited=true', ['record']])
})

test('a form goes on at the address of its stored record, and the next new one can be opened from there', async () => {
  await go('company.main', { companyId: '7' })
  vi.clearAllMocks()
  // Just the address moves on to the stored record. The form stays mounted, and its state is still
  // 'company.main'.
  continueAs('record', { id: '1' })
  await settled()
  expect([window.location.hash, frame.text(), created.mock.calls]).toEqual([
    '#/record/1',
    '7 for Ayşemain',
    [],
  ])
  expect([state.name, state.includes('company.**')]).toEqual(['company.main', true])

  // Waits until the address is the form's again and its component was mounted anew. The header
  // must not appear in the list, as the company stays the same.
  const opensMainAgain = () =>
    vi.waitFor(() => expect([window.location.hash, created.mock.calls]).toEqual(['#/company/7', [['main']]]))
  // By name this state is already open. It must open afresh all the same, because the address now
  // belongs to the stored record.
  await go('company.main', { companyId: '7' })
  await opensMainAgain()
  record.give('r1')
  // The history entry of the form has become the record's, so going back opens the record's own
  // page.
  window.history.back()
  await vi.waitFor(() => expect(frame.text()).toBe('record'))

  await go('company.main', { companyId: '7' })
  continueAs('record', { id: '1' })
  vi.clearAllMocks()
  // The same return to a new form, this time by an address and not by a call.
  window.location.hash = '#/company/7'
  await opensMainAgain()

  continueAs('record', { id: '1' })
  // A reload goes by the address, so it opens the record and not the form that is still drawn.
  await reload()
  await settled()
  expect([window.location.hash, frame.text()]).toEqual(['#/record/1', 'record'])

  await go('company.main', { companyId: '7' })
  // The way back leads there too, also for whoever was about to leave.
  const leaving = go('employees')
  // The navigation away has begun already; the record's address must go into the entry being left
  // and not onto the new page.
  continueAs('record', { id: '2' })
  await leaving
  expect(window.location.hash).toBe('#/employees')
  window.history.back()
  await vi.waitFor(() => expect([window.location.hash, frame.text()]).toEqual(['#/record/2', 'record']))

  // So it does from a page that is chosen while the record's own is loading, also if that leads on.
  const { stateService, transitionService } = useRouter()
  // 'home' is abstract and is sent on to 'employees', so the loop covers a page that is chosen
  // directly and one that is reached by a redirect.
  const unhook = transitionService.onBefore({ to: 'home' }, () => stateService.target('employees'))
  for (const next of ['employees', 'home']) {
    await go('company.main', { companyId: '7' })
    record = later()
    continueAs('record', { id: next })
    // Left unawaited on purpose: `record` is still pending, so the next navigation overtakes it
    // halfway.
    void go('record', { id: next }, { replace: true })
    await settled()
    await go(next)
    // Settled now so that the record's page can load when the way back leads to it.
    record.give('r3')
    window.history.back()
    await vi.waitFor(() =>
      expect([window.location.hash, frame.text()]).toEqual([`#/record/${next}`, 'record']),
    )
  }
  unhook()
})

test('a stored record whose page did not load is opened later in the place of its form', async () => {
  await go('company.main', { companyId: '7' })
  continueAs('record', { id: '1' })
  // The opening fails, but the record is stored already. Its address therefore stays, with the
  // form still shown beneath it.
  const opening = go('record', { id: '1', justSaved: 'true' }, { replace: true })
  record.refuse({ status: 500 })
  expect([await opening, window.location.hash, frame.text()]).toEqual([false, '#/record/1', '7 for Ayşemain'])
  record = later()
  record.give('r1')
  await go('record', { id: '1' })
  expect(frame.text()).toBe('record')
  // Going back reaches the dashboard at once, which shows that the record took over the form's
  // history entry and added none.
  window.history.back()
  await vi.waitFor(() => expect(window.location.hash).toBe('#/dash'))
})

test('a page that does not open leads to the login if the session has ended, and otherwise says so', async () => {
  page.user = new SessionUser({ _id: 'me', account: { _id: 'me' } })
  const open = async (isOver: boolean) => {
    vi.mocked(isLoggedOut).mockResolvedValueOnce(isOver)
    // The toasts are a shared array and not a mock, so they are emptied by hand. The calls of
    // `leaveForLogin` add up over both runs: none first, then one.
    toasts.length = 0
    record = later()
    const opening = go('record', { id: '1' })
    record.refuse({ status: 401 })
    await opening
    await settled()
    return [toasts.length, vi.mocked(leaveForLogin).mock.calls.length]
  }
  expect(await open(false)).toEqual([1, 0])
  expect(await open(true)).toEqual([0, 1])
  page.user = undefined
})

test('whoever stays on a form after all, which was stored on their way out, is at the address of its record', async () => {
  const place = { key: 'form' }
  // The entry's key tells one place in the history from another. The test changes it by hand where
  // a browser would do so.
  vi.stubGlobal('navigation', { currentEntry: place })
  // Leaves the form for a page that keeps loading, and lets the form's save finish meanwhile.
  const leaveDuringSave = async (id: string) => {
    record = later()
    place.key = 'next'
    await visit('#/record/next')
    continueAs('record', { id })
  }
  await go('company.main', { companyId: '7' })
  await leaveDuringSave('1')
  // While the next page loads, the address is that page's and must not be overwritten by the saved
  // record.
  expect(window.location.hash).toBe('#/record/next')
  // The next page fails, so the form remains, now at the address of the record that it was saved
  // as.
  record.refuse(new Error('gone'))
  await settled()
  expect([window.location.hash, frame.text()]).toEqual(['#/record/1', '7 for Ayşemain'])

  place.key = 'form'
  await go('company.main', { companyId: '7' })
  await leaveDuringSave('2')
  // The old key says that the user went back to the form's own entry. Its address is outdated by
  // the save, so the record's page opens in its place.
  place.key = 'form'
  await visit('#/company/7')
  record.give('r2')
  await settled()
  expect([window.location.hash, frame.text()]).toEqual(['#/record/2', 'record'])
  vi.unstubAllGlobals()
})

test('a hook can send a navigation elsewhere, even from an abstract state', async () => {
  const { stateService, transitionService } = useRouter()
  const unhook = transitionService.onBefore({ to: 'home' }, () => stateService.target('employees'))
  // Without the hook the abstract state would be reported as an error; the redirect has to come
  // before that.
  expect(await go('home')).toBe(true)
  expect(state.name).toBe('employees')
  expect(failed).not.toHaveBeenCalled()
  unhook()
})

test('a link has a real address, opens its state and knows when it is active', async () => {
  // Points at the abstract parent, to show that a link is active while a child state with the same
  // parameters is open.
  const link = mount(UiSref, {
    props: { to: 'company', params: { companyId: '7' } },
    attachTo: document.body,
  })
  const other = mount(UiSref, { props: { to: 'company.main', params: { companyId: '7' } } })
  const press = (keys: MouseEventInit) =>
    other.element.dispatchEvent(new MouseEvent('click', { cancelable: true, ...keys }))
      ? 'left to the browser'
      : 'handled'
  expect(other.attributes('href')).toBe('#/company/7')
  expect(press({ ctrlKey: true })).toBe('left to the browser')
  expect(press({})).toBe('handled')
  await settled()
  expect(state.name).toBe('company.main')
  expect(link.classes('active')).toBe(true)
  await go('company.main', { companyId: '8' })
  expect(link.classes('active')).toBe(false)
  link.unmount()
})

test('an address that is chosen while another page opens is followed', async () => {
  const choose = () => void (window.location.hash = '#/company/7')
  // The high priority changes the address before the other success hooks have run. The limit of
  // one call keeps the hook from firing again on the navigation that it causes.
  useRouter().transitionService.onSuccess({}, choose, { priority: 10_000, invokeLimit: 1 })
  await go('employees')
  await settled()
  expect([state.name, window.location.hash]).toEqual(['company.main', '#/company/7'])
})

test('a first address that does not open leads to the start page', async () => {
  // Otherwise the router of the earlier tests would answer the new address as well.
  useRouter().urlService.listen(false)
  // Makes the import below build a router that has no states and no page yet, as after opening the
  // window.
  vi.resetModules()
  window.location.hash = '#/broken'
  const fresh = await import('./router')
  fresh.registerStates([
    { name: 'home', url: '/' },
    { name: 'broken', url: '/broken', resolve: { record: () => Promise.reject(new Error('gone')) } },
  ])
  fresh.startRouter()
  await settled()
  expect(fresh.useState().name).toBe('home')
})
