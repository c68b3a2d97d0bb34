/*
 * Calls `drillDown` with a mocked `addFilter` and looks at what that was given. The mock replaces
 * nothing itself, so the `replaces` callback it received is run over two sample filters
 * afterwards. Calls and toasts outlive a test, which is why `beforeEach` empties both.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import type { DrillDown } from '@/framework/charts/reportChart'
import { toasts } from '@/ui/messages/myalert'
import type { ListFilter } from '../listQuery'
import type { ListFilters } from '../useListFilters'
import { drillDown } from './drillDown'

const query = { filter: 'Open' }
const options = [{ name: 'open', query }]

const addFilter = vi.fn<ListFilters['addFilter']>(async () => {})
beforeEach(() => {
  addFilter.mockClear()
  toasts.splice(0)
})

/**
 * Only A has `companyIds`, which tells a rule about companies from one that hits every filter.
 */
const filters = [
  { chart: 'COMPANY', name: 'A', query: { companyIds: ['a'] } },
  { chart: 'TYPE', name: 'fire', query: { type: 'fire' } },
] as ListFilter[]

test.each<[string, DrillDown, replaced: string[]]>([
  ['can be switched to the chart’s other values', { chart: 'STATE', name: 'open', query, options }, []],
  [
    'of a map takes the place of all other filters',
    { chart: 'REPORT.GENERAL.REGIONS', name: 'TR', query },
    ['A', 'fire'],
  ],
  [
    'takes the place of other companies',
    { chart: 'BY_COMPANY', name: 'B', query: { companyIds: ['b'] } },
    ['A'],
  ],
])('a value %s', async (_about, chosen, replaced) => {
  await drillDown({ addFilter }, chosen)
  const [filter, how] = addFilter.mock.calls[0]!
  // `options` falls back to an empty list; spreading `chosen` last keeps the options of the first
  // case.
  expect(filter).toEqual({ options: [], ...chosen })
  expect(filters.filter(how!.replaces!).map(({ name }) => name)).toEqual(replaced)
})

test('a value whose records can’t be told apart narrows nothing', async () => {
  await drillDown({ addFilter }, { chart: 'STATE', name: 'other' })
  expect(addFilter).not.toHaveBeenCalled()
  expect(toasts).toMatchObject([{ type: 'error', message: 'POPUP.FILTER_NOTSUPPORTED' }])
})
