/*
 * Checks `endOf` with the time stopped at day 10. The numbers in a row are days of one month:
 * planned start, planned end and, last, the end expected after completing or reopening.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { endOf } from './drill'

const at = (day: number) => new Date(2027, 0, day).getTime()
beforeEach(() => void vi.useFakeTimers({ now: at(10) }))
afterEach(() => void vi.useRealTimers())

test.each([
  ['held as planned', 8, 9, true, 9],
  ['held before its planned end', 9, 12, true, 10],
  ['held before its planned day', 20, 21, true, 10],
  ['opened again', 8, 9, false, 9],
  ['opened again before its planned day', 20, 10, false, 20],
])('a drill that is %s', (_, start, end, completed, expected) => {
  expect(endOf({ dueDate: at(start), completionDate: at(end) }, completed)).toBe(at(expected))
})
