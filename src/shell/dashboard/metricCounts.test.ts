/*
 * Checks how reported figures are added up under each rule, with the clock standing at 15 March
 * 2026 so that the month before is February.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { type Metric, metricCount } from './metricCounts'

beforeEach(() => vi.useFakeTimers({ now: new Date(2026, 2, 15) }))
afterEach(() => vi.useRealTimers())

const march = new Date(2026, 2, 1).getTime()
const reported = (company: string, validOnDate: number, value: number | string): Metric => ({
  name: 'hours',
  companyRef: { _id: company },
  validOnDate,
  value,
})
/**
 * All six add up to 1125. The latest are 100 and 1000, as b's 1000 stands before its 5. For
 * February a gives 10 and b gives 0, since its figure from 23:00 counts as 1 March.
 */
const metrics = [
  reported('a', march - 40 * 86_400_000, 7),
  reported('a', march - 1, '10'),
  reported('a', march, 100),
  // Typed in Baku.
  reported('b', march - 3_600_000, 3),
  reported('b', march, 1000),
  reported('b', march, 5),
]

it.each([
  ['all values', {}, 1125],
  ['the latest, of equal dates the first', { onlyLast: true }, 1100],
  ['the last of the month before', { onlyLastValueOfPreviousMonth: true, onlyLast: true }, 10],
])('counts %s of each company', (_, rule, count) => {
  expect(metricCount(metrics, 'hours', rule)).toBe(count)
})

it('tells nothing of a metric that nobody has reported', () => {
  expect(metricCount(metrics, 'accidents', {})).toBeUndefined()
})
