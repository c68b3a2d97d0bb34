import { beforeEach, expect, test, vi } from 'vitest'
import type { EntityQuery } from '@/core/records/types'
import { toasts } from '@/ui/messages/myalert'
import { drillDown } from './drillDown'

const point = (name: string, query?: EntityQuery) => ({ name, value: { value: 1 }, query })
const [open, closed] = [{ state: 'Open' }, { state: 'Closed' }]
const report = {
  aggregates: [
    {
      name: 'STATE',
      value: [{ name: '', value: [point('open', open), point('closed', closed), point('other')] }],
    },
    { name: 'GROUPS', value: [1, 2].map((id) => ({ name: `${id}`, value: [point('open', open)] })) },
  ],
}

const addFilter = vi.fn(async () => {})
beforeEach(() => {
  addFilter.mockClear()
  toasts.splice(0)
})

test.each([
  [
    'can be switched to the chart’s other values',
    'STATE',
    { replaceAll: false },
    [
      { name: 'open', query: open },
      { name: 'closed', query: closed },
    ],
  ],
  ['of one compared group stands for itself', 'GROUPS', { replaceAll: false }, []],
  ['of a map takes the place of all other filters', 'REPORT.GENERAL.REGIONS', { replaceAll: true }, []],
])('a value %s', async (_about, chart, how, options) => {
  await drillDown({ report, addFilter }, { chart, name: 'open', query: open })
  expect(addFilter).toHaveBeenCalledExactlyOnceWith({ chart, name: 'open', query: open, options }, how)
})

test('a value whose records can’t be told apart narrows nothing', async () => {
  await drillDown({ report, addFilter }, { chart: 'STATE', name: 'other' })
  expect(addFilter).not.toHaveBeenCalled()
  expect(toasts).toMatchObject([{ type: 'error', message: 'POPUP.FILTER_NOTSUPPORTED' }])
})
