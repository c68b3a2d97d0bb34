/*
 * Opens derived states through the router, against a test server, and checks what a screen is
 * given, which crumbs appear and what is requested. Three record types are registered once, when
 * the module loads, below a few hand-written parent states. Each screen reports its props to the
 * shared mock `shown`. Before each test the user is renewed, the page goes back to `home`, and
 * mocks, cache and seen requests are emptied, so counts belong to one test only.
 */
import { flushPromises, mount, type VueWrapper } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { RecordClass } from '@/catalog'
import { companyService } from '@/core/companies/companyService'
import { showForbiddenDialog } from '@/core/http/forbiddenDialog'
import { clearCache } from '@/core/http/myrest'
import { testServer } from '@/core/http/testServer'
import { page } from '@/core/page'
import { ManagingEntity } from '@/core/tenants/managingEntity'
import { SessionUser } from '@/core/session/sessionUser'
import { sharedConstants } from '@/core/sharedConstants'
import { breadcrumbService } from '@/framework/breadcrumb/breadcrumbService'
import { go, registerStates, startRouter, type StateParams, useState } from '@/framework/router/router'
import UiView from '@/framework/router/UiView.vue'
import { alerts, toasts } from '@/ui/messages/myalert'
import { texts } from '@/ui/translate'
import type { ModuleDefinition } from '../modules/definition'
import { enrichModule } from '../modules/enrichModule'
import { registryEntry } from '@/catalog/recordTypes/recordType'
import { type ModulePages, moduleStates } from './moduleStates'
import { aliasState } from './redirects'

vi.mock('@/core/http/forbiddenDialog', () => ({ showForbiddenDialog: vi.fn() }))

// Keeps errors out of the output, as several tests make requests fail on purpose.
vi.spyOn(console, 'error').mockImplementation(() => {})

const shown = vi.fn()
/** Tells what it was given. */
const screen = (...props: string[]) => ({
  props,
  // Vue passes on only the declared `props`, so an expectation covers just those. The copy keeps
  // the values as they were at setup.
  setup: (given: object) => void shown({ ...given }),
  render: () => null,
})

/**
 * The interfaces decide which references, parents and initial values a type gets. Path and class
 * differ for `Vital`: its state `health-vital` and parameter `healthVitalId` follow the path,
 * while its text keys start with VITAL.
 */
const registry = new Map(
  Object.entries({
    Drill: [
      'drill',
      'SingleOrMultipleCompanyRelatedEntity',
      'MultipleCompanySpanningEntity',
      'TaskStateOwner',
      'AssignableToActor',
      'LocationRelatedEntity',
      'MultipleMachineryRelatedEntity',
    ],
    Vital: ['health-vital', 'CompanyRelatedEntity', 'EmployeeRelatedEntity'],
    Course: ['course', 'OwnableEntity', 'RequirementStrategyOwningEntity'],
  } as const).map(([type, [path, ...interfaces]]) => [
    type,
    registryEntry({ class: type, path, name: type.toUpperCase(), interfaces }),
  ]),
)

function register(type: string, pages: ModulePages, ui: ModuleDefinition['ui'] = {}): void {
  const definition = { moduleName: type.toLowerCase(), primaryEntity: { class: type as RecordClass }, ui }
  registerStates(moduleStates(enrichModule(definition, registry), pages))
}

// The parents that the derived states hang on. `company` loads the company for the pages below it,
// whereas `employee` resolves nothing, so `employee.newHealthVital` has to load the employee
// itself.
registerStates([
  { name: 'root', abstract: true, component: { components: { UiView }, template: '<ui-view />' } },
  { name: 'home', parent: 'root', url: '/home' },
  { name: 'list', parent: 'root', abstract: true, url: '/list' },
  {
    name: 'company',
    parent: 'root',
    abstract: true,
    url: '/company/:companyId',
    resolve: { company: ({ params }) => companyService.getCompany(params.companyId) },
  },
  { name: 'company.list', abstract: true, url: '/list' },
  { name: 'employee', parent: 'root', abstract: true, url: '/employee/:employeeId' },
  {
    name: 'managing-entity',
    parent: 'root',
    url: '/tenant',
    resolve: { managingEntity: () => new ManagingEntity({ _id: 't1' }) },
  },
])
const drillPages: ModulePages = {
  list: async () => ({ default: screen('companyIdMap') }),
  record: screen(
    ...['drill', 'isNew', 'beingEdited', 'justSaved', 'company', 'companyRef', 'companies'],
    ...['selectedCompanies', 'location', 'machineries', 'due'],
  ),
  // Resolved values arrive as promises and must be awaited, while `params` is plain. For company
  // c1 the name becomes 'Mill c1'.
  newRecord: async ({ company, params }) => ({
    attendeeRefs: [],
    state: 'Planned',
    name: `${(await company).name} ${params.companyId}`,
  }),
  states: {
    companyList: { name: 'company.list.exercises', url: '/exercises' },
    edit: { resolve: { due: async ({ record }) => `due ${(await record).name}` } },
  },
  import: screen('companies'),
}
// Being importable is what gives the type its import pages, such as `company.drill-import`.
register('Drill', drillPages, { overrides: { isExcelImportable: true } })
// Without a `list` component no list state is made for this type or the next, so their list names
// stay undefined in the crumbs.
register('Vital', { record: screen('healthVital', 'employee', 'company', 'isNew') })
register('Course', { record: screen('course', 'companies') })
registerStates([
  aliasState({
    name: 'company.new-exercise',
    url: '/exercise/new',
    params: { entityReferences: null },
    redirectTo: 'company.newDrill',
  }),
])

/**
 * Keyed by request path without its 'tulan/' prefix. Some references lead nowhere on purpose:
 * there is no company c9 and no employee 'gone', and one machinery reference has no id.
 */
const records: Record<string, object> = {
  'company/c1': { _id: 'c1', name: 'Mill', ownerId: 't1' },
  'drill/d1': {
    _id: 'd1',
    name: 'Fire',
    companyRefs: [{ _id: 'c1', name: 'Mill' }],
    locationRef: { _id: 'l1' },
    machineryRefs: [{ _id: 'm1' }, { name: 'lost' }],
  },
  'drill/d2': { _id: 'd2', name: 'Flood', companyRefs: [{ _id: 'c9', name: 'Closed' }] },
  'health-vital/v1': { _id: 'v1', companyRef: { _id: 'c1', name: 'Mill' }, employeeRef: { _id: 'gone' } },
  'location/l1': { _id: 'l1', name: 'Yard' },
  'employee/e1': { _id: 'e1', name: 'Ayşe', companyRef: { _id: 'c1', name: 'Mill' } },
  'employee/e9': { _id: 'e9', name: 'Can', companyRef: { _id: 'c9' } },
  'custom-employee-group/g1': { _id: 'g1', name: 'Welders', _class: '.Group' },
  'company/authorized': [
    { _id: 'c1', name: 'Mill' },
    { _id: 'c2', name: 'Farm' },
  ],
  'machinery/query': [{ _id: 'm1', name: 'Press' }],
}
/**
 * Reassigned by the test that takes the authorized companies away.
 */
let answers = records
const server = testServer(({ path }) => {
  const body = answers[path.replace('tulan/', '')]
  // An unknown path ending in '/gone' answers 404, any other unknown path 500. So employee/gone
  // stands for a deleted record, and company/c9 for one that can not be read.
  return body ? { body } : { status: path.endsWith('/gone') ? 404 : 500, body: 'Out of order' }
})

sharedConstants.setConstants('tr', 'tr-TR')
const state = useState()
const createdByRef = { _id: 'u1', name: 'Deniz', type: 'MANAGING_USER' }
let frame: VueWrapper

// The order matters. The user is set before a page can ask for rights, the router is started only
// once, when no state is open yet, and the mocks are cleared after the move to `home`, so that
// nothing from the way there is counted. With the cache emptied, a test can not live on answers
// that an earlier one fetched.
beforeEach(async () => {
  const user = new SessionUser({ _id: 'u1', account: { _id: 'u1', name: 'Deniz' } })
  user.account.permissionsMap = {
    DRILL_LIST: true,
    DRILL_CREATE: true,
    VITAL_CREATE: true,
    COURSE_CREATE: true,
  }
  page.user = user
  frame = mount(UiView, { global: { plugins: [texts] } })
  if (!state.name) startRouter()
  await go('home')
  vi.clearAllMocks()
  clearCache()
  server.seen.length = 0
})
// Leaves a single `UiView` mounted at a time; a second one could render the same page and call
// `shown` twice.
afterEach(() => frame.unmount())

const crumbs = () => breadcrumbService.crumbs.map(({ label, state }) => [label, state])

test('the page of a record has the record, its companies and what it refers to', async () => {
  expect(await go('drill', { drillId: 'd1', justSaved: true })).toBe(true)
  expect(shown).toHaveBeenCalledExactlyOnceWith({
    drill: records['drill/d1'],
    isNew: false,
    beingEdited: false,
    justSaved: true,
    company: records['company/c1'],
    companyRef: { _id: 'c1', name: 'Mill', type: 'COMPANY' },
    companies: records['company/authorized'],
    selectedCompanies: [{ _id: 'c1', name: 'Mill' }],
    location: records['location/l1'],
    machineries: records['machinery/query'],
    due: 'due Fire',
  })
  // The machinery reference without an id is left out, so of the two only m1 is asked for.
  expect(server.seen.find(({ path }) => path === 'tulan/machinery/query')?.body).toEqual({ ids: ['m1'] })
  // The company's list appears as `company.list.exercises`, the name given in `drillPages`, not
  // the derived `company.list.drills`.
  expect(crumbs()).toEqual([
    ['DRILL.MULTIPLE_NAME', 'drills'],
    ['', 'companies'],
    ['Mill', 'company.main'],
    ['DRILL.MULTIPLE_NAME', 'company.list.exercises'],
    ['Fire', undefined],
  ])
})

// The strings '1' and 'false' are both truthy in JavaScript, yet both must give false.
test.each([
  [{ beingEdited: true }, { beingEdited: true, justSaved: false }],
  [
    { beingEdited: '1', justSaved: 'false' },
    { beingEdited: false, justSaved: false },
  ],
])('the parameters %j give %j', async (params, expected) => {
  await go('drill', { drillId: 'd1', ...params })
  expect(shown).toHaveBeenCalledExactlyOnceWith(expect.objectContaining(expected))
})

test('a record opens without the company that its reader may not see', async () => {
  // Company c9 answers with 500, so `company` falls back to the id and name held in the record's
  // own reference. The record has no location reference, which gives null rather than undefined.
  await go('drill', { drillId: 'd2' })
  const company = { _id: 'c9', name: 'Closed' }
  expect(shown).toHaveBeenCalledExactlyOnceWith(
    expect.objectContaining({ company, companyRef: { ...company, type: 'COMPANY' }, location: null }),
  )
})

test('a record whose employee is gone opens without a complaint, and is named after its type', async () => {
  const told = () => [...alerts, ...toasts].length
  // Earlier tests may have left messages, so the count is compared instead of expected to be zero.
  const before = told()
  expect(await go('health-vital', { healthVitalId: 'v1' })).toBe(true)
  expect(told()).toBe(before)
  // The vital has neither name nor title, so its crumb shows the text key of its type.
  expect(crumbs().slice(-2)).toEqual([
    ['VITAL.MULTIPLE_NAME', undefined],
    ['VITAL.NAME', undefined],
  ])
})

test('a record opens while the companies that an edit offers can not be read', async () => {
  const { 'company/authorized': companies, ...others } = records
  answers = others
  expect(await go('drill', { drillId: 'd1' })).toBe(true)
  // A failed request leaves the prop undefined, not an empty list.
  expect(shown.mock.lastCall![0].companies).toBeUndefined()
  answers = { ...others, 'company/authorized': companies! }
})

test('a page without its record is not opened', async () => {
  // This is a failed load: the record answers 404 and the user stays on `home`. Without any id, as
  // below, the state leads to the module's list instead.
  expect(await go('drill', { drillId: 'gone' })).toBe(false)
  expect(state.name).toBe('home')
  await go('drill')
  expect(state.name).toBe('drills')
  // The single call proves that the failed attempt rendered nothing. The map fills itself later,
  // so its content is left open.
  expect(shown).toHaveBeenCalledExactlyOnceWith({ companyIdMap: expect.anything() })
})

// Each case gives the state, its parameters and the props expected. The drill shows the layers of
// a new record: derived values, then those of `newRecord`, then `entityReferences`. The course
// turns `preSelectGroup` g1 into a reference whose type is the group's `_class`.
test.each<[string, StateParams, object]>([
  [
    'company.newDrill',
    { companyId: 'c1', entityReferences: { stemmingEntityRefs: [{ _id: 'i1' }] } },
    {
      drill: {
        _class: 'Drill',
        type: 'Drill',
        createdByRef,
        ownerId: 't1',
        companyRefs: [{ _id: 'c1', name: 'Mill', type: 'COMPANY' }],
        companyRef: { _id: 'c1', name: 'Mill', type: 'COMPANY' },
        state: 'Planned',
        assigneeRefs: [],
        attendeeRefs: [],
        name: 'Mill c1',
        stemmingEntityRefs: [{ _id: 'i1' }],
      },
      company: records['company/c1'],
      companyRef: { _id: 'c1', name: 'Mill', type: 'COMPANY' },
      companies: records['company/authorized'],
      isNew: true,
      beingEdited: true,
    },
  ],
  [
    'employee.newHealthVital',
    { employeeId: 'e1' },
    {
      healthVital: {
        _class: 'Vital',
        type: 'Vital',
        createdByRef,
        ownerId: 't1',
        companyRef: { _id: 'c1', name: 'Mill', type: 'COMPANY' },
        employeeRef: { _id: 'e1', name: 'Ayşe', type: 'EMPLOYEE' },
      },
      employee: records['employee/e1'],
      company: records['company/c1'],
      isNew: true,
    },
  ],
  [
    'managing-entity.course-new',
    { preSelectGroup: 'g1' },
    {
      course: {
        _class: 'Course',
        type: 'Course',
        createdByRef,
        ownerId: 't1',
        requirementStrategy: {
          _class: '.CustomEmployeeGroupBasedRequirementStrategy',
          dynamicGroupRefs: [{ _id: 'g1', name: 'Welders', type: '.Group' }],
        },
      },
      companies: records['company/authorized'],
    },
  ],
])('%s starts with %j', async (name, params, expected) => {
  expect(await go(name, params)).toBe(true)
  // `toEqual` ignores undefined members, so props a case doesn't list, such as `justSaved`, must
  // be undefined.
  expect(shown.mock.lastCall![0]).toEqual(expected)
})

// An existing record opens without its company, a new one does not. Employee e9 can be read, but
// the company it refers to can not.
test.each([
  ['company.newDrill', { companyId: 'c9' }],
  ['employee.newHealthVital', { employeeId: 'e9' }],
])('%s needs a company that can be read', async (name, params) => {
  expect(await go(name, params)).toBe(false)
  expect(shown).not.toHaveBeenCalled()
})

test.each(['company.newDrill', 'company.drill-import'])('%s needs the right to create', async (name) => {
  // Earlier tests opened the drill form with this right, so the case also shows that the right is
  // checked when the page opens, not once at registration.
  page.user!.account.permissionsMap = { DRILL_CREATE: false }
  await go(name, { companyId: 'c1' })
  // Gives the page shown in place of the form time to mount before the calls are counted.
  await flushPromises()
  expect(shown).not.toHaveBeenCalled()
  expect(showForbiddenDialog).toHaveBeenCalledOnce()
})

test.each([
  [true, false, true],
  [false, false, false],
  [false, true, true],
])('right to list: %s, administrator: %s; the list is asked for: %s', async (right, isAdmin, isShown) => {
  page.user!.account.permissionsMap = { DRILL_LIST: right }
  // Mocked on this test's own user, which `beforeEach` replaces for the next one.
  vi.spyOn(page.user!, 'hasRole').mockReturnValue(isAdmin)
  await go('company.list.exercises', { companyId: 'c1' })
  await flushPromises()
  expect(shown).toHaveBeenCalledTimes(isShown ? 1 : 0)
  expect(showForbiddenDialog).toHaveBeenCalledTimes(isShown ? 0 : 1)
})

test('another name of a page opens it and leaves no trace', async () => {
  const before = history.length
  await go('company.new-exercise', { companyId: 'c1', entityReferences: { name: 'Quake' } })
  expect(state.name).toBe('company.newDrill')
  // The name passed in `entityReferences` survives the redirect and wins over 'Mill c1' from
  // `newRecord`.
  expect(shown.mock.lastCall![0].drill.name).toBe('Quake')
  expect(location.hash).toBe('#/company/c1/drill-new')
  // One entry is added for the whole move; the alias doesn't get its own, so going back doesn't
  // land on it.
  expect(history.length).toBe(before + 1)
  expect(crumbs().at(-1)).toEqual(['DRILL.NEW', 'company.newDrill'])
})
