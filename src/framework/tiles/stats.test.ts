/*
 * Checks how tiles are ordered, chosen and filled, mostly against the real catalogue, so a change
 * to its tiles can alter the expected names. Before each test a user with every module but without
 * two rights is signed in; tests that need another user call `signIn` again before they ask for
 * tiles. The later tests go through `useStats`, where a test server records the requests and its
 * answers decide whether a figure arrives, turns null or takes its tile away.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { testServer } from '@/core/http/testServer'
import { page } from '@/core/page'
import { SessionUser } from '@/core/session/sessionUser'
import { type StatDef, statDefs } from './statDefs'
import { orderStats, type ShownCompany, statService } from './statService'
import { useStats } from './useStats'

/**
 * A tile may also demand that a right is absent, because `isVisible` compares the answer with
 * `condition`. Lacking these rights therefore doesn't only hide tiles: on the dashboard it shows
 * `TASKS_MY` in place of `TASKS`.
 */
const lacked = ['UI_METRICS_KPI_SUBSTITUTE_EMPLOYEE', 'TASK_STAT_COUNT_TENANT']

/**
 * Replaces the two checks that `isVisible` makes on the user. Without `modules` each module counts
 * as enabled, while an empty list would enable none.
 */
function signIn({ modules, lacks = lacked }: { modules?: string[]; lacks?: string[] } = {}): void {
  page.user = Object.assign(new SessionUser({ _id: 'u1', account: { _id: 'a1' } }), {
    isModuleEnabled: (module: string) => modules?.includes(module) ?? true,
    hasPermission: (right: string) => !lacks.includes(right),
  })
}
beforeEach(() => signIn())

/**
 * One list answers for scopes and concepts alike. `company()` meets no condition, which differs
 * from passing no company at all, where every condition holds.
 */
const company = (...conditions: string[]): ShownCompany => ({
  hasContractScope: (scope) => conditions.includes(scope),
  hasConceptContracted: (concept) => conditions.includes(concept),
})
const names = (options: Parameters<typeof statService.getStats>[0]) =>
  statService.getStats(options).map(({ name }) => name)

const tile = (name: string, beforeStat?: string, more?: Partial<StatDef>): StatDef => ({
  context: 'DASHBOARD',
  name,
  beforeStat,
  ...more,
})

// In the second case `b` goes behind `a`, then `c` goes directly behind `a` too, which pushes `b`
// back: `a c b`. In the circle `a` is marked as placed before its anchor `b` is; `b` finds `a`
// marked but not yet in the list, so it goes to the end, and `a` follows it. A `statKey` makes
// another identity, hence `a a`.
it.each<[string, StatDef[], string]>([
  ['behind the named tile', [tile('b', 'a'), tile('x'), tile('a')], 'a b x'],
  ['the later one first', [tile('a'), tile('b', 'a'), tile('c', 'a')], 'a c b'],
  ['at the end without it', [tile('b', 'a', {}), tile('x'), tile('a', '', { context: 'COMPANY' })], 'b x a'],
  ['by its key', [tile('b', 'KEY'), tile('x'), tile('a', '', { statKey: 'KEY' })], 'a b x'],
  ['once', [tile('a'), tile('a'), tile('a', '', { statKey: 'KEY' })], 'a a'],
  ['in a circle', [tile('a', 'b'), tile('b', 'a')], 'b a'],
])('places tiles %s', (_, defs, order) => {
  expect(
    orderStats(defs)
      .map(({ name }) => name)
      .join(' '),
  ).toBe(order)
})

it('shows the risk groups of a company together, and only what it has contracted', () => {
  const riskGroups = ['olderThen60', 'handicapped', 'pregnant', 'nursing', 'allergic']
  const all = names({ context: 'COMPANY', company: company('OCCUPATIONALHEALTH', 'TRAINING') })
  expect(all.slice(0, 6)).toEqual([...riskGroups.map((group) => `RISK_GROUP.LIST.${group}`), 'PRODUCT'])
  expect(all).toContain('TRAINING')
  const few = names({ context: 'COMPANY', company: company() })
  expect(few).toEqual([
    'PRODUCT',
    'LIST.GENERAL.EMPLOYEES',
    'LIST.GENERAL.EMPLOYEE_STUDENT',
    'LIST.GENERAL.EMPLOYEE_RELATIVE',
  ])
})

it('shows what the user works with and has the rights for', () => {
  const onDashboard = () => names({ context: 'DASHBOARD' }).filter((name) => /^TASKS|EMPLOYEES$/.test(name))
  expect(onDashboard()).toEqual(['LIST.GENERAL.EMPLOYEES', 'TASKS_MY'])
  signIn({ lacks: [] })
  expect(onDashboard()).toEqual(['LIST.GENERAL.EMPLOYEES', 'TASKS'])
  expect(statService.getStats({ context: 'DASHBOARD' })[0]).toMatchObject({ fromInputtedMetric: true })
  signIn({ modules: ['EMPLOYEE'] })
  expect(onDashboard()).toEqual(['LIST.GENERAL.EMPLOYEES'])
})

// The tile's own `employeeQuery` replaces the page's, since its parameters are spread last.
// `durationScope` is `ALL` because the options name no period.
it('opens the list behind a tile with the page’s parameters and its own', () => {
  const stateParams = { companyId: 'c1', employeeQuery: 'any' }
  const [stat] = statService.getStats({
    context: 'COMPANY',
    stateParams,
    company: company('OCCUPATIONALHEALTH'),
  })
  expect(stat!.state).toEqual({
    name: 'company.list.employees',
    params: {
      companyId: 'c1',
      durationScope: 'ALL',
      employeeQuery: { includeOnlyEmployeesInRiskGroupIds: ['olderThen60'] },
    },
  })
})

// The added tile has no `countPath`, so it is never requested and keeps its zero. It stays in the
// shared `statDefs` for the tests after this one.
it('reads every figure on its own, and leaves out a refused one', async () => {
  signIn({ modules: ['TASKMANAGEMENT', 'TRAINING'] })
  let status = 500
  const server = testServer(({ path }) =>
    path.includes('TASK') ? { status } : { body: { count: 3, total: 8 } },
  )
  statDefs.push(tile('Rate', '', { countId: 'rate', fromInputtedMetric: true }))
  const stats = useStats({ context: 'DASHBOARD', durationScope: 'CURRENT_YEAR' }, { ownerIds: ['t1'] })
  // Checked before anything is awaited: two figures are still on their way.
  expect(stats.map(({ figure }) => figure)).toEqual([undefined, undefined, { count: 0 }])
  await vi.waitFor(() => expect(stats[0]!.figure).toBeNull())
  expect(stats[1]!.figure).toEqual({ count: 3, total: 8 })
  expect(server.seen.map(({ method, path, query, body }) => [method, path, query, body])).toEqual([
    ['POST', 'tulan/stats/TASK/USERRELATED/CURRENT_YEAR', 'relatedUserId=a1', { ownerIds: ['t1'] }],
    ['POST', 'tulan/stats/TRAININGSESSION/AUTHORIZED/CURRENT_YEAR', 'relatedUserId=a1', { ownerIds: ['t1'] }],
  ])

  // The server reads `status` at each request, so the same tile that got null for 500 is now
  // removed for 403.
  status = 403
  const allowed = useStats({ context: 'DASHBOARD', durationScope: 'CURRENT_YEAR' })
  await vi.waitFor(() => expect(allowed.map(({ figure }) => figure?.count)).toEqual([3, 0]))
})

// With `ALL` no period is appended, so the `ALL` in the path belongs to the tile's own address.
// Without a company query the request is a GET.
it('asks for the figures of one company, of all years', async () => {
  signIn({ modules: ['EMPLOYEE'] })
  const server = testServer()
  const [stat] = useStats({ context: 'COMPANY', durationScope: 'ALL', queryParams: { companyId: 'c&1' } })
  await vi.waitFor(() => expect(stat!.figure).toBeDefined())
  expect(server.seen.map(({ method, path, query }) => `${method} ${path}?${query}`)).toEqual([
    'GET tulan/stats/EMPLOYEE/ALL?companyId=c%261',
  ])
})
