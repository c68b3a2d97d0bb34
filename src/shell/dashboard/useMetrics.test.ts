/*
 * Runs useMetrics against a test server and checks what it asks for, what figure the tile gets and
 * which aggregates remain for the charts. openDashboard sets up the user, the server and one tile;
 * the second test then swaps the answers for a clock in January.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { testServer } from '@/core/http/testServer'
import { page } from '@/core/page'
import { SessionUser } from '@/core/session/sessionUser'
import { sharedConstants } from '@/core/sharedConstants'
import type { ShownStat } from '@/framework/tiles/useStats'
import { useMetrics } from './useMetrics'

const now = new Date(2026, 5, 15, 10, 30)
beforeEach(() => {
  // Just the date is faked: real timers keep running for the requests and for waitFor.
  vi.useFakeTimers({ now, toFake: ['Date'] })
  page.releaseVersion = '5.1'
  sharedConstants.setConstants('tr', 'tr-TR')
})
afterEach(() => vi.useRealTimers())

const spec = (name: string) => ({ _id: name, name })
/**
 * The figure is from 1 May, the month before the faked June, so the tile counts it. The report
 * holds one aggregate for the charts and one that only the tile needs.
 */
const answer = {
  list: [
    {
      name: 'employee_count',
      companyRef: { _id: 'a' },
      validOnDate: new Date(2026, 4, 1).getTime(),
      value: 40,
    },
  ],
  report: {
    aggregates: ['near_miss_per_employee', 'employee_count'].map((name) => ({ name: `METRIC.NAME.${name}` })),
  },
}

function openDashboard() {
  page.user = Object.assign(new SessionUser({ _id: 'u', account: { _id: 'u' } }), {
    isModuleEnabled: () => true,
    hasPermission: () => true,
  })
  // No tile or chart wants 'other', so its id must not turn up in the request.
  const server = testServer(({ path }) => ({
    body: path.endsWith('metric-specs')
      ? ['near_miss_per_employee', 'employee_count', 'other'].map(spec)
      : answer,
  }))
  const tile: ShownStat = {
    context: 'DASHBOARD',
    name: '',
    fromInputtedMetric: true,
    onlyLastValueOfPreviousMonth: true,
    countId: 'employee_count',
  }
  const { report } = useMetrics({
    companyQuery: { ids: ['a'] },
    durationScope: 'CURRENT_YEAR',
    stats: [tile],
  })
  return { server, tile, report }
}

it('reads the metrics since the first moment of the year, for charts and tiles', async () => {
  const { server, tile, report } = openDashboard()
  await vi.waitFor(() => expect(tile.figure).toEqual({ count: 40 }))
  expect(report.value?.aggregates?.map(({ name }) => name)).toEqual(['METRIC.NAME.near_miss_per_employee'])
  expect(server.seen.at(-1)).toMatchObject({
    path: 'tulan/metric/query/report-with-companyquery',
    body: {
      companyQuery: { ids: ['a'] },
      entityQuery: {
        specIds: ['near_miss_per_employee', 'employee_count'],
        validOnDateFrom: new Date(2026, 0, 1).getTime(),
      },
    },
  })
})

it('knows the figures of last month in January too', async () => {
  // Half an hour into the year: the month before lies wholly in the old one, which the request
  // from 1 January leaves out.
  vi.setSystemTime(new Date(2028, 0, 1, 0, 30))
  const december = new Date(2027, 11, 1).getTime()
  const { server, tile, report } = openDashboard()
  server.answer = (request) => {
    if (request.path.endsWith('metric-specs'))
      return { body: [spec('near_miss_per_employee'), spec('employee_count')] }
    // The start of the period tells the two requests apart: from 1 December 2027 there is the
    // figure 41 without a report, from 1 January 2028 an empty list with one.
    const { validOnDateFrom } = (request.body as { entityQuery: { validOnDateFrom: number } }).entityQuery
    const list = [{ ...answer.list[0], validOnDate: december, value: 41 }]
    return { body: validOnDateFrom > december ? { ...answer, list: [] } : { list } }
  }
  await vi.waitFor(() => expect(tile.figure).toEqual({ count: 41 }))
  expect(report.value?.aggregates).toHaveLength(1)
})
