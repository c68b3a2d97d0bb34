/*
 * Checks the default period of the capacity plan and the percentage of its load.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { loadOf, periodOf } from './capacityPlan'

afterEach(() => vi.useRealTimers())

test('the plan begins with last month and ends with the next one, unless the address names a period', () => {
  // Months count from 0, so this is noon on 15 May 2024, and the standard period runs from 1 April
  // to the last millisecond of June.
  vi.useFakeTimers({ now: new Date(2024, 4, 15, 12) })
  const standard = {
    beginDate: new Date(2024, 3, 1).getTime(),
    endDate: new Date(2024, 6, 1).getTime() - 1,
  }
  expect(periodOf({})).toEqual(standard)
  expect(periodOf({ beginDate: '5', endDate: '7' })).toEqual({ beginDate: 5, endDate: 7 })
  // Each end falls back by itself.
  expect(periodOf({ beginDate: '5' })).toEqual({ ...standard, beginDate: 5 })
})

test.each([
  [50, 100, 50],
  [130, 100, 130],
  [0, 0, 0],
  [10, 0, Infinity],
])('%i of %i minutes are %i %%', (required, capacity, load) => {
  expect(loadOf(required, capacity)).toBe(load)
})
