import { beforeEach, expect, test, vi } from 'vitest'
import { toasts } from '@/ui/messages/myalert'
import { drillDown } from './drillDown'

const query = { filter: 'Open' }
const options = [{ name: 'open', query }]

const addFilter = vi.fn(async () => {})
beforeEach(() => {
  addFilter.mockClear()
  toasts.splice(0)
})

test.each([
  ['can be switched to the chart’s other values', 'STATE', false, options],
  ['of a map takes the place of all other filters', 'REPORT.GENERAL.REGIONS', true, []],
])('a value %s', async (_about, chart, replaceAll, options) => {
  await drillDown({ addFilter }, { chart, name: 'open', query, options })
  expect(addFilter).toHaveBeenCalledExactlyOnceWith({ chart, name: 'open', query, options }, { replaceAll })
})

test('a value whose records can’t be told apart narrows nothing', async () => {
  await drillDown({ addFilter }, { chart: 'STATE', name: 'other' })
  expect(addFilter).not.toHaveBeenCalled()
  expect(toasts).toMatchObject([{ type: 'error', message: 'POPUP.FILTER_NOTSUPPORTED' }])
})
