/*
 * Checks the first and last second of the named periods on the evening of a 31st, when stepping
 * back a month meets a shorter one.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { periods } from './periods'

afterEach(() => void vi.useRealTimers())

/**
 * Swedish format gives local time as "2026-03-25 00:00:00".
 */
const written = (time: number) => new Date(time).toLocaleString('sv')

// Today counts as one of the days: 31 - 6 = 25.
it.each([
  ['LAST_7_DAYS', '2026-03-25', '2026-03-31'],
  ['LAST_30_DAYS', '2026-03-02', '2026-03-31'],
  ['THIS_MONTH', '2026-03-01', '2026-03-31'],
  ['LAST_MONTH', '2026-02-01', '2026-02-28'],
  ['LAST_YEAR', '2025-01-01', '2025-12-31'],
])('on 31 March %s is from %s to %s', (name, first, last) => {
  vi.setSystemTime(new Date(2026, 2, 31, 23, 30))
  const { begin, end } = periods[`TABLE.PERIOD.${name}`]!()
  expect([written(begin), written(end)]).toEqual([`${first} 00:00:00`, `${last} 23:59:59`])
})
