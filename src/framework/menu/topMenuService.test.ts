/*
 * Runs the side menu service against the real router, page context and built-in trees, with the
 * session service mocked. A test signs a user in with chosen modules and rights, puts entries into
 * the main tree or opens a page, and then reads what the computed trees make of it. User,
 * connection, context and current state are module-wide and are set back before each test.
 * Registered states and entries added with `appendMenuItem` stay for the tests that follow, so
 * their names must not clash.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest'
import { effectScope, nextTick, shallowReactive, shallowRef } from 'vue'
import { companyPage, importPage } from '@/catalog/menu/targets'
import { clearPageContext, pageContext } from '@/core/context'
import { registerOffline, offline as offlineHooks } from '@/core/http/hooks'
import { page } from '@/core/page'
import { authService } from '@/core/session/authService'
import { type Profile, SessionUser } from '@/core/session/sessionUser'
import type { ListSettings } from '@/framework/lists/listSettings'
import { EntityNotSpecified, onMissingRecord } from '@/framework/router/missingRecord'
import { go, registerStates, useState } from '@/framework/router/router'
import type { Params } from '@/framework/router/stateDef'
import { events } from '@/ui/events'
import { addTexts } from '@/ui/translate'
import { isOpen, markNearestEntry, toggleBranchItem } from './branches'
import type { MenuItem, ShownItem } from './menuItem'
import { onAction } from './onAction'
import { topMenuService } from './topMenuService'

// Vitest hoists this above the imports, so the menu service gets the mock too. `user` resolves to
// undefined: enough for `topMenu`, which only waits for it, but `toggle` saves nothing until a
// test puts a user there.
vi.mock('@/core/session/authService', () => ({
  authService: { user: Promise.resolve(), updatePreferences: vi.fn() },
}))

interface Given {
  modules?: string
  rights?: string
  tenant?: string
  menuStyle?: Profile['menuStyle']
}

/**
 * Replaces the current user. A module has to be known twice, as an active module of the managing
 * entity and as a right: 'safety training' gives the modules SAFETY and TRAINING plus the rights
 * MODULE_SAFETY and MODULE_TRAINING. Rights are taken as written, separated by single spaces.
 */
function signIn({
  modules = '',
  rights = '',
  tenant = '.ManagingOrganization',
  menuStyle = 'Package',
}: Given = {}) {
  const ids = modules.toUpperCase().split(' ')
  const held = [...rights.split(' '), ...ids.map((id) => `MODULE_${id}`)]
  const permissionsMap = Object.fromEntries(held.map((id) => [id, true]))
  const user = new SessionUser({ _id: 'u1', account: { _id: 'a1', permissionsMap }, menuStyle })
  user.setManagingEntities(
    [{ _id: 't1', _class: tenant, activeModules: ids.map((_id) => ({ module: { _id } })) }],
    {},
  )
  page.user = shallowReactive(user)
}

/**
 * A ref rather than a plain variable, because the trees read `isOffline()` inside a computed value
 * and must be worked out again when it flips. The spread keeps the other hooks as they are.
 */
const isOffline = shallowRef(false)
registerOffline({ ...offlineHooks, isOffline: () => isOffline.value })

const state = useState()
// Only 'company' takes a parameter, which 'company.main' inherits as its child. 'company.later' is
// left out on purpose: tests use it as a state that doesn't exist.
registerStates(
  ['home', 'tasks', 'inspections', 'company-detail', 'employee-import', 'company', 'company.main'].map(
    (name) => ({
      name,
      url: name === 'company' ? '/company/:companyId' : `/${name}`,
    }),
  ),
)

/**
 * Depth first, with a branch ahead of its own entries; the order matters where whole lists are
 * compared.
 */
const all = (items: ShownItem[] = []): ShownItem[] => items.flatMap((item) => [item, ...all(item.subItems)])
/**
 * Looks in the main and the additional tree but not among the hidden entries, so undefined can
 * also mean that an entry is found by the search only.
 */
const find = (id: string) =>
  all([...topMenuService.items, ...topMenuService.additionalItems]).find((item) => item.id === id)

/** The entry as the user sees it. */
function shown(item: MenuItem): ShownItem {
  // Each call replaces the custom entries of the call before, so the shared id 'tried' stays
  // unique. The result is undefined when the entry is filtered out, despite the `!`; several tests
  // check for just that.
  const { id = 'tried' } = item
  topMenuService.setCustomItems([{ ...item, id }])
  return find(id)!
}

// Going home comes last, when user and context are already reset, so that each test starts from a
// known state. Custom entries are not removed here; the next `setCustomItems` does that.
beforeEach(async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  isOffline.value = false
  clearPageContext()
  signIn()
  await go('home')
})

/**
 * With a contract for OCCUPATIONALSAFETY alone, the safety branch of the company passes its
 * condition and the healthcare branch fails. The quote, the plus and the word "export" in the name
 * must reach the label unchanged.
 */
const company = {
  _id: 'c1',
  name: "O'Hara + export",
  hasJobs: () => true,
  hasContractScope: (scope: string) => scope === 'OCCUPATIONALSAFETY',
}

// Each row gives the user, an id that must be there and one that must not. Entries without an id
// of their own are found by one made from the label: 'MENU.GENERAL.PAYMENTS' becomes
// 'menu-general-payments'. That entry also asks for the class '.ManagingOrganization', so the same
// right shows nothing to a '.ManagingSelfOrganization'.
test.each<[Given, string, string]>([
  [{ modules: 'safety training' }, 'menu-safety-safety', 'menu-safety-training-training_management'],
  [
    { modules: 'safety training', menuStyle: 'Cartridge' },
    'menu-safety-training-training_management',
    'menu-safety-safety',
  ],
  [{ rights: 'UI_LIST_PAYMENTS' }, 'menu-general-payments', 'menu-settings-users'],
  [
    { rights: 'UI_LIST_PAYMENTS', tenant: '.ManagingSelfOrganization' },
    'menu-general-general',
    'menu-general-payments',
  ],
  [{ rights: 'USER_CREATE USER_LIST' }, 'menu-settings-users', 'menu-settings-user_create'],
  [{ rights: 'USER_CREATE' }, 'menu-settings-user_create', 'menu-settings-users'],
  [{ modules: 'pharma' }, 'menu-settings-profile', 'menu-settings-help'],
])('a user with %j sees %s, not %s', (given, seen, unseen) => {
  signIn(given)
  expect(find(seen)).toBeDefined()
  expect(find(unseen)).toBeUndefined()
})

test('no entry leads to a list that refuses the user', () => {
  const list = { rightId: 'INCIDENT_LIST' } as ListSettings
  registerStates([{ name: 'refusing', url: '/refusing', data: { list } }])
  const label = 'MENU.MINE'
  expect(shown({ label, sref: 'refusing' })).toBeUndefined()
  // The refused target alone would remove the entry, but one visible child keeps it as a branch.
  // It then loses its `sref`, so that a click on it can't lead to the refused list.
  const branch = shown({ label, sref: 'refusing', subItems: [{ id: 'other', label, sref: 'tasks' }] })
  expect(branch).toMatchObject({ sref: undefined, subItems: [{ id: 'other' }] })
  signIn({ rights: 'INCIDENT_LIST' })
  expect(shown({ label, sref: 'refusing' })).toBeDefined()
})

test('no entry leads to an import that refuses the user', () => {
  registerStates([{ name: 'metric-import', url: '/metrics', data: { rightId: 'METRIC_CREATE' } }])
  // The right sits directly in the data of the state here, not in a list definition as in the test
  // before.
  const entry = { label: 'MENU.MINE', ...importPage('metric') }
  expect(shown(entry)).toBeUndefined()
  signIn({ rights: 'METRIC_CREATE' })
  expect(shown(entry)).toBeDefined()
})

test('no entry leads to a new record that the user may not store', () => {
  registerStates([{ name: 'zone-new', url: '/zone-new', data: { createPermission: 'ZONE_CREATE' } }])
  const entry = { label: 'MENU.MINE', sref: 'zone-new' }
  expect(shown(entry)).toBeUndefined()
  signIn({ rights: 'ZONE_CREATE' })
  expect(shown(entry)).toBeDefined()
})

test('the menu of a company is there while its page is open, with what it has contracts for', async () => {
  signIn({ modules: 'safety healthcare' })
  Object.assign(pageContext, { company })
  // The company in the context is not enough: the section also asks for `companyId` among the
  // state parameters, and 'home' has none.
  expect(topMenuService.additionalItems).toEqual([])
  await go('company.main', { companyId: 'c1' })
  expect(find('export-company-name')).toMatchObject({ resolved: { label: company.name, isActive: true } })
  expect(find('menu-safety-safety-company')).toBeDefined()
  // The healthcare module is active, so it is the missing contract scope that hides this branch.
  expect(find('menu-healthcare-healthcare-company')).toBeUndefined()
})

test('without a connection only what works then is left', () => {
  signIn({ modules: 'safety taskmanagement' })
  shown({ label: 'MENU.MINE', subItems: [{ sref: 'inspections' }, { sref: 'tasks' }] })
  // Nothing is added after the flip, so the trees must notice the change by themselves. 'tasks'
  // drops out of the custom branch, while the branch stays for 'inspections'; having no `sref`, it
  // is listed by its id.
  isOffline.value = true
  expect(all(topMenuService.items).map((item) => item.sref ?? item.id)).toEqual([
    'home',
    'tried',
    'inspections',
  ])
})

test('the search also finds hidden entries, before those of the menu', async () => {
  signIn({ rights: 'UI_GENERAL_CREATE' })
  // For a hidden entry the parent path is dropped and the entry joins the hidden tree, behind the
  // built-in ones. It isn't marked as temporary, so `setCustomItems` in later tests leaves it in
  // place.
  topMenuService.appendMenuItem({ label: 'New incident', hiddenOnMenu: true }, 'menu-general-general')
  const list = (await topMenuService.topMenu).itemsList.map((item) => item.id)
  expect(list.slice(0, 3)).toEqual([
    'menu-general-document-new_facility_doc',
    'new incident',
    'topmenu_kokpit',
  ])
  expect(find('new incident')).toBeUndefined()
})

test.each<[MenuItem, string]>([
  [{ label: 'MY.TEXT' }, "Today's export + more"],
  [{ label: 'MY.COUNT', translateValues: ({ company }) => ({ count: company?.jobs?.length }) }, '2 jobs'],
  [{ label: ({ company }) => company?.name }, company.name],
  [{ label: ({ selectedUser }) => selectedUser?.name }, ''],
  [{ label: 'Plain: text' }, 'Plain: text'],
])('label %$: %j reads "%s"', (item, label) => {
  // Two jobs make `translateValues` return a count of 2, hence '2 jobs'. No `selectedUser` is set,
  // so that label must come out empty rather than as "undefined".
  Object.assign(pageContext, { company: { ...company, jobs: [{}, {}] } })
  addTexts('en', {
    MY: {
      TEXT: "Today's export + more",
      COUNT: '{{count}} jobs',
    },
  })
  expect(shown(item).resolved.label).toBe(label)
})

// A state counts as part of its dotted parent: 'company' is active on 'company.main' but not on
// 'company-detail', which merely starts with the same word.
test.each<[string, MenuItem, boolean]>([
  ['company.main', { sref: 'company' }, true],
  ['company.main', companyPage('company.main'), true],
  ['company.main', { ...companyPage('company.main'), testId: 'part', isPartOfPage: true }, false],
  ['company-detail', { sref: 'company' }, false],
  ['employee-import', importPage('employee'), true],
  ['employee-import', importPage('zone'), false],
  ['tasks', { sref: 'home', active: ({ state }) => state.includes('tasks.**') }, true],
])('on %s the entry %j is active: %s', async (name, item, isActive) => {
  // The branch gets an id for the case, so that one opened earlier can't pass for open now.
  // `testId` sets the two `companyPage` cases apart, which would otherwise share it.
  const branch = shown({ id: `${name} ${item.testId ?? item.sref}`, subItems: [{ ...item, id: 'inner' }] })
  await go(name, { companyId: 'c1' })
  await nextTick()
  expect(find('inner')!.resolved.isActive).toBe(isActive)
  // A branch opens for an entry that leads to the page. One that is active by its own `active`
  // rule is highlighted, but its branch stays closed.
  expect(isOpen(branch)).toBe(isActive && !item.active)
})

test('of two entries of a page the branch of the one in sight is open alone', async () => {
  topMenuService.setCustomItems(['left', 'seen'].map((id) => ({ id, subItems: [{ sref: 'inspections' }] })))
  const [left, seen] = [find('left')!, find('seen')!]
  // Both branches hold the same target, so opening this one before the page changes is what sets
  // them apart.
  toggleBranchItem(seen)
  await go('inspections')
  await nextTick()
  markNearestEntry([left, seen], ['inspections'])
  expect([isOpen(left), isOpen(seen)]).toEqual([false, true])
})

test('back at the first entry only those branches are open that the user has opened', async () => {
  topMenuService.setCustomItems([
    { id: 'first', sref: 'home' },
    { id: 'own', subItems: [{ sref: 'tasks' }] },
    { id: 'visited', subItems: [{ sref: 'inspections' }] },
  ])
  // Looked up anew on each call, since a recomputed tree consists of new objects.
  const items = () => ['first', 'own', 'visited'].map((id) => find(id)!)
  toggleBranchItem(find('own')!)
  // After the state name come the expected values for 'own' and 'visited'. Navigation opens
  // 'visited' and closes it again at home, while 'own' was opened by the user and stays open.
  for (const [name, ...open] of [
    ['inspections', true, true],
    ['home', true, false],
  ] as const) {
    await go(name)
    await nextTick()
    markNearestEntry(items(), [name])
    expect(items().slice(1).map(isOpen), name).toEqual(open)
  }
})

test.each<[MenuItem, string?]>([
  [{ sref: 'tasks' }, '#/tasks'],
  // It asks for its company.
  [companyPage('company.main'), '#/company//company.main'],
  [{ sref: 'company.later' }, undefined],
])('%j leads to %s', (item, address) => {
  expect(shown(item).resolved.href).toBe(address)
})

describe('a click', () => {
  // Shared by the two listeners, which are registered once and stay, so each case clears it first
  // and then compares the complete list of calls.
  const done = vi.fn()
  events.on('NewDocument', () => done('action'))
  events.on('DeleteCompany', () => done('event'))

  test.each<[MenuItem, string, unknown?]>([
    [{ sref: 'tasks' }, 'tasks'],
    [{ sref: 'company.later' }, 'home'],
    [{ sref: 'company.main', params: () => ({ companyId: 'c7' }) }, 'company.main'],
    [{ sref: 'home', action: 'NewDocument' }, 'home', 'action'],
    [{ sref: 'tasks', action: 'NewDocument' }, 'tasks'],
    [{ event: 'DeleteCompany' }, 'home', 'event'],
    [{ sref: 'tasks', customOnClick: () => done('own') }, 'home', 'own'],
  ])('on %j leads from home to %s', async (item, name, result) => {
    done.mockClear()
    shown(item).onClick()
    await vi.waitFor(() => expect(state.name).toBe(name))
    // Where the expected state is 'home' the wait above succeeds at once. One more turn of the
    // event loop gives an unwanted navigation or a late event the time to show.
    await new Promise((resolve) => setTimeout(resolve))
    expect(state.name).toBe(name)
    expect(done.mock.calls).toEqual(result ? [[result]] : [])
  })

  test('hands its action to the page that it leads to, once', async () => {
    shown({ sref: 'tasks', action: 'NewDocument' }).onClick()
    await vi.waitFor(() => expect(state.name).toBe('tasks'))
    const handler = vi.fn()
    // Two listeners ask for the same action, but it may be handed out a single time; otherwise one
    // click would create two documents. The scope stands in for a component's.
    effectScope().run(() => [1, 2].forEach(() => onAction('NewDocument', handler)))
    await nextTick()
    expect(handler).toHaveBeenCalledOnce()
  })

  test('hands it over also after the question for the company', async () => {
    // Fails the first navigation, which has no company. The handler below then sends the user to
    // 'redirect.company', and the action has to outlast this detour until 'documents' opens with
    // 'c1'.
    const needsCompany = ({ params }: { params: Params }) => {
      if (!params.companyId) throw new EntityNotSpecified('company')
    }
    registerStates([
      { name: 'documents', url: '/documents?companyId', resolve: { needsCompany } },
      { name: 'redirect', abstract: true },
      { name: 'redirect.company', url: '/redirect' },
    ])
    const forget = onMissingRecord(() => ({ state: 'redirect.company', params: {} }))
    shown({ sref: 'documents', action: 'NewDocument' }).onClick()
    await vi.waitFor(() => expect(state.name).toBe('redirect.company'))
    await go('documents', { companyId: 'c1' })
    const handler = vi.fn()
    effectScope().run(() => onAction('NewDocument', handler))
    await nextTick()
    expect(handler).toHaveBeenCalledOnce()
    // Takes the handler away again, so that later tests aren't redirected.
    forget()
  })

  test('keeps the company whose page is open', async () => {
    await go('company', { companyId: 'c1' })
    shown({ sref: 'company.main' }).onClick()
    await vi.waitFor(() => expect(state).toMatchObject({ name: 'company.main', params: { companyId: 'c1' } }))
  })
})

test('the user finds the sidebar as it was left', async () => {
  const saved = vi.mocked(authService.updatePreferences)
  // `toggle` saves for the user that `authService` resolves to, so it has to be the same object as
  // `page.user` for the preferences to be seen below.
  Object.assign(authService, { user: Promise.resolve(page.user) })
  page.user!.preferences = { other: 1 }
  for (const sidebarClosed of [true, false]) {
    await topMenuService.toggle()
    expect(page.sidebarClosed).toBe(sidebarClosed)
    expect(page.user!.preferences).toEqual({ other: 1, uiPreferences: { sidebarClosed } })
    // What is saved is a function, not a finished object. Applied to preferences that differ from
    // the local ones, it must keep `newer` and change the sidebar setting alone.
    const change = saved.mock.lastCall![0]!
    expect(change({ newer: 2 })).toEqual({ newer: 2, uiPreferences: { sidebarClosed } })
  }
})

test('a page without a menu has none', async () => {
  page.suppressTopMenu = true
  // The tree reads its entries through getters, so the flag must stay set until the comparison is
  // done. It is reset by hand because `beforeEach` doesn't touch it.
  expect(await topMenuService.topMenu).toMatchObject({ items: [], itemsList: [] })
  page.suppressTopMenu = false
})
