/*
 * Opens list screens through the real router and checks `useListPage` by the requests that reach
 * the test server and by the state of `list`. One `UiView` is mounted for all tests, and
 * navigation swaps the screens in it. A test sets `options` first and then navigates, because
 * `Screen` reads them in its setup and puts the new page into `list`. Promises have to be flushed
 * after navigating before `list` and the recorded requests can be relied on.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { defineComponent, h } from 'vue'
import type { Company } from '@/core/companies/company'
import { testServer } from '@/core/http/testServer'
import { page } from '@/core/page'
import { go, registerStates, type StateParams } from '@/framework/router/router'
import UiView from '@/framework/router/UiView.vue'
import { inform } from '@/ui/dialogs/dialogs'
import { events } from '@/ui/events'
import { toasts } from '@/ui/messages/myalert'
import type { ListFilter } from './listQuery'
import { listParams } from './listParams'
import { type ListPage, type ListPageOptions, useListPage } from './useListPage'

vi.mock('@/ui/dialogs/dialogs', () => ({ inform: vi.fn() }))

let list: ListPage
let options: ListPageOptions = {}
const Screen = defineComponent({
  setup() {
    list = useListPage(options)
    return () => h('p')
  },
})

// The two states under `list` turn `region` 16 into `{ provinceIds: ['16'] }` and a missing region
// into `{}`. They share `Screen` and differ in `saveState`, so a test can tell kept filters from
// lost ones.
registerStates([
  {
    name: 'list',
    abstract: true,
    url: '/list?region',
    params: listParams,
    resolve: { companyQuery: ({ params: { region } }) => (region ? { provinceIds: [region] } : {}) },
  },
  { name: 'drills', parent: 'list', url: '/drills', component: Screen },
  { name: 'risks', parent: 'list', url: '/risks', component: Screen, data: { saveState: false } },
  { name: 'company', abstract: true, url: '/company', resolve: { company: () => ({ _id: 'A' }) as Company } },
  { name: 'company.list', abstract: true, url: '/list' },
  { name: 'company.list.drills', url: '/drills', component: Screen },
  { name: 'elsewhere', url: '/elsewhere' },
])
mount(UiView)

const filter = (name: string, more: Partial<ListFilter> = {}): ListFilter => ({
  chart: 'kind',
  name,
  query: { [name]: true },
  ...more,
})
const names = () => list.filters.map(({ name }) => name)

let server = testServer()
const bodies = () => server.seen.map(({ body }) => body)

// The screen of the test before has to be left first: while it is shown, it still reacts to events
// and could write its filters to the storage again. `page.user` isn't reset here, so a test that
// sets it must clear it.
beforeEach(async () => {
  await go('elsewhere')
  await flushPromises()
  sessionStorage.clear()
  toasts.splice(0)
  options = { entityPath: 'drill', hideReport: true }
  server = testServer(() => ({ body: { list: [{ _id: '1' }] } }))
})

/**
 * Options add up within a test: what one call passes in `more` still holds for the next, until
 * `beforeEach` starts afresh.
 */
async function open(state: string, more: ListPageOptions = {}, params: StateParams = {}): Promise<void> {
  options = { ...options, ...more }
  await go(state, params)
  await flushPromises()
}

const ofTenant = { ownerIds: ['t'] }

// An empty company query counts as none, so `{}` asks the same path as no query at all.
test.each([
  [{}, 'query'],
  [{ hideReport: false }, 'query/report'],
  [{ companyQuery: {} }, 'query'],
  [{ companyQuery: ofTenant }, 'query/with-companyquery'],
  [{ companyQuery: ofTenant, hideReport: false }, 'query/report-with-companyquery'],
])('a list with %j asks for drill/%s', async (more, path) => {
  await open('drills', more)
  expect(server.seen.map((request) => request.path)).toEqual([`tulan/drill/${path}`])
  expect(list.list).toEqual([{ _id: '1' }])
})

test('what a saved comparison says goes before the filters of the list, which count too', async () => {
  // Without the permission `useComparison` doesn't ask for saved specs, so the bodies seen are
  // those of the list. `hideReport` is absent here and wouldn't prevent that request.
  page.user = { hasPermission: () => false, isEmployeeUser: () => false } as never
  const query = { companyIds: ['A'], creationDateFrom: 2 }
  options = { entityPath: 'drill', filters: [filter('now', { query })] }
  await go('drills', { region: '41' })
  await flushPromises()
  const companyQuery = { provinceIds: ['41'] }
  const before = { companyQuery, entityQuery: { zoneIds: [], ...query } }
  expect(bodies().at(-1)).toMatchObject(before)
  const reportConfigWithQuery = { comparisonNeeded: true, companyIds: [], creationDateFrom: 1 }
  await list.comparison.loadSpec({ name: 'Before', reportPathId: 'drill', reportConfigWithQuery })
  // The spec's date 1 wins over the filter's 2, while its empty `companyIds` doesn't displace
  // `['A']`. `reportsToFilter` is empty because no answer had charts.
  expect(bodies().at(-1)).toEqual({
    companyQuery,
    entityQuery: { zoneIds: [], companyIds: ['A'], creationDateFrom: 1 },
    comparisonNeeded: true,
    reportsToFilter: [],
  })
  // A click on one of its months.
  const month = { creationDateFrom: 3, creationDateTo: 4 }
  // A filter added while the comparison is shown does win over the spec: `creationDateFrom` goes
  // from 1 to 3.
  await list.addFilter(filter('month', { query: month }))
  expect(bodies().at(-1)).toMatchObject({ entityQuery: { companyIds: ['A'], ...month } })
  await list.cancelFilter(list.filters.at(-1)!)
  await list.comparison.hideComparison()
  expect(bodies().at(-1)).toMatchObject(before)
  page.user = undefined
})

test('of two loads only the answer to the newer one counts', async () => {
  await open('drills')
  const answers: ((name: string) => void)[] = []
  // Each request waits for its own function in `answers`, in the order of asking, so the test can
  // answer the second one first.
  server.answer = () =>
    new Promise((resolve) => answers.push((name) => resolve({ body: { list: [{ name }] } })))
  const changes = [list.addFilter(filter('a')), list.addFilter(filter('b'))]
  await flushPromises()
  answers[1]!('newer')
  await flushPromises()
  answers[0]!('older')
  await Promise.all(changes)
  expect(list.list).toEqual([{ name: 'newer' }])
  expect(list.isLoading).toBe(false)
})

test('a list that could not be read says so until it can', async () => {
  server.answer = () => ({ status: 500, body: 'Out of order' })
  await open('drills')
  expect(list).toMatchObject({ list: [], hasFailed: true, isLoading: false })
  server.answer = () => ({ body: [{ _id: '1' }] })
  await list.getList()
  expect(list).toMatchObject({ list: [{ _id: '1' }], hasFailed: false })
})

test('a list is found again as this tab left it, with one request', async () => {
  const since = { since: { months: 6 } }
  await open('drills', since)
  const [first] = list.filters
  expect(first).toMatchObject({ chart: 'CREATION_DATE', query: { creationDateFrom: expect.any(Number) } })
  await list.addFilter(filter('a'))
  await list.cancelFilter(first!)

  await open('risks', since)
  expect(names()).toEqual([first!.name])
  // Forgets the earlier requests, so that the check below proves that coming back takes a single
  // one, already with the restored filter. The cancelled `since` filter must not return, although
  // the options still ask for it.
  server.seen.length = 0
  await open('drills', since)
  expect(names()).toEqual(['a'])
  expect(bodies()).toEqual([expect.objectContaining({ a: true })])
})

test('a list without saved state begins anew', async () => {
  await open('risks')
  await list.addFilter(filter('a'))
  await go('elsewhere')
  await open('risks')
  expect(names()).toEqual([])
})

test('company, company query and report settings end with the list that had them', async () => {
  await open('company.list.drills')
  expect(list.context).toBe('COMPANY')
  // Changed in place on purpose: a default object shared between lists would carry `true` into the
  // two bodies that follow.
  list.reportConfig.comparisonNeeded = true
  await open('drills', {}, { region: '16' })
  expect(list.context).toBe('ROOT')
  await open('risks', {}, { region: undefined })
  const rest = { comparisonNeeded: false }
  // With a company query the list's own query moves into `entityQuery`; without one its fields
  // stand at the top level. `companyIds` is `['A']` only inside the company's state.
  expect(bodies()).toEqual([
    { zoneIds: [], companyIds: ['A'], ...rest },
    { companyQuery: { provinceIds: ['16'] }, entityQuery: { zoneIds: [] }, ...rest },
    { zoneIds: [], companyIds: [], ...rest },
  ])
})

test('a filter stays when it is there already, is kept by its owner or is one of too few', async () => {
  await open('drills', { filters: [filter('a'), filter('kept', { postCancelFunction: () => false })] })
  const [one, kept] = list.filters
  // Same chart and name as a present filter, so it is refused with a message and without a load.
  await list.addFilter(filter('a'))
  await list.cancelFilter(kept!)
  expect(names()).toEqual(['a', 'kept'])

  // `cancelFilter` reads the minimum when it is called: two filters with a minimum of 2 leave none
  // to take away, so it informs instead.
  list.options.minNumberOfFilters = 2
  await list.cancelFilter(one!)
  expect(inform).toHaveBeenCalledOnce()
  expect(names()).toEqual(['a', 'kept'])
  expect(server.seen).toHaveLength(1)

  // Replacing asks neither the minimum nor `postCancelFunction`: both filters have the chart
  // `kind`, so both go, even `kept`.
  await list.addFilter(filter('b'), { replaceSameLabel: true })
  expect(names()).toEqual(['b'])
})

test('all filters go at once, but for those that have to stay', async () => {
  const kept = filter('kept', { postCancelFunction: () => false })
  await open('drills', { filters: [filter('a'), filter('b'), kept, filter('c')], minNumberOfFilters: 1 })
  await list.clearFilters()
  // `a` stays because its place 0 is below the minimum of 1, `kept` because its function returns
  // false. The second request is the one load for both removals.
  expect(names()).toEqual(['a', 'kept'])
  expect(server.seen).toHaveLength(2)
})

test('a filter gives way to another of its values, or to one that stands alone', async () => {
  const options = [filter('b'), filter('c')]
  await open('drills', { filters: [filter('a'), filter('b', { options }), filter('d')] })
  // The filter is found by identity, so it has to be the list's own object. Its place and its
  // `options` survive the switch; name and query come from the choice.
  await list.switchFilter(list.filters[1]!, options[1]!)
  expect(list.filters).toMatchObject([
    { name: 'a' },
    { name: 'c', query: { c: true }, options },
    { name: 'd' },
  ])
  await list.addFilter(filter('e'), { replaces: () => true })
  expect(names()).toEqual(['e'])
})

test('a figure is called that of all records only while the list has no filter', async () => {
  const report = { statValues: [{ name: 'INCIDENT.ALL', value: 1 }] }
  server.answer = () => ({ body: { list: [], report } })
  const name = () => list.report!.statValues![0]!.name
  // `since` gives the list a date filter from the start, so the figure is renamed until
  // `clearFilters` takes that away.
  await open('drills', { hideReport: false, since: { months: 3 } })
  expect(name()).toBe('REPORT.INCIDENT.INCIDENTS')
  await list.clearFilters()
  expect(name()).toBe('INCIDENT.ALL')
})

test('a link from a figure opens what that has counted, however the list was left', async () => {
  const since = { since: { months: 3 } }
  const startOfYear = new Date(new Date().getFullYear(), 0).getTime()
  await open('drills', since)
  await list.addFilter(filter('a'))
  await go('elsewhere')
  await open('drills', since, { durationScope: 'CURRENT_YEAR' })
  // The link's period replaces both the saved `a` and the three months of `since`.
  expect(bodies().at(-1)).toEqual({
    zoneIds: [],
    companyIds: [],
    comparisonNeeded: false,
    creationDateFrom: startOfYear,
  })

  await list.addFilter(filter('b'))
  await go('elsewhere')
  await open('drills', since)
  // Opened without a link this time: the filters that the link brought were saved like others, so
  // its period is found again next to `b`.
  expect(names()).toEqual([expect.any(String), 'b'])

  page.user = { _id: 'me', name: 'Ayşe', isEmployeeUser: () => false } as never
  await go('elsewhere')
  // `since` is still among the options, yet `ALL` leaves no date filter, only the one for the
  // user.
  await open('drills', {}, { durationScope: 'ALL', createdByUser: true })
  page.user = undefined
  expect(list.filters).toEqual([{ chart: 'CREATED_BY', name: 'Ayşe', query: { createdByActorIds: ['me'] } }])
})

test('an employee sees own records only', async () => {
  page.user = { _id: 'me', isEmployeeUser: () => true } as never
  // The user's own id has to win over the `other` that the root query asks for.
  await open('drills', { rootQuery: { createdByActorIds: ['other'] } })
  page.user = undefined
  expect(bodies()).toEqual([expect.objectContaining({ createdByActorIds: ['me'] })])
})

test('loads again with the connection, as long as it is shown', async () => {
  const loaded: unknown[] = []
  await open('drills', {
    filters: [filter('a'), filter('b')],
    afterLoad: (rows, { filterQuery }) => loaded.push([rows.length, filterQuery]),
  })
  // Going offline loads again as well, which makes the second entry in `loaded`.
  events.emit('tulan-network-status', { online: false })
  await flushPromises()
  const filterQuery = { a: true, b: true }
  expect(loaded).toEqual([
    [1, filterQuery],
    [1, filterQuery],
  ])

  let answer = () => {}
  server.answer = () => new Promise((resolve) => (answer = () => resolve({ body: [] })))
  // This third request is still open when the screen is left. Its late answer must not reach
  // `afterLoad`, and the next event must not cause a fourth.
  events.emit('tulan-network-status', { online: true })
  await go('elsewhere')
  await flushPromises()
  answer()
  events.emit('tulan-network-status', { online: false })
  await flushPromises()
  expect(loaded).toHaveLength(2)
  expect(server.seen).toHaveLength(3)
})
