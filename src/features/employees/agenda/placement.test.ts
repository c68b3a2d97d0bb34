import dayjs from 'dayjs'
import { afterEach, expect, test, vi } from 'vitest'
import { nextWorkingHour } from './placement'

afterEach(() => void vi.useRealTimers())

// The first of May 2024 was a Wednesday.
test.each([
  ['later today', '2024-05-01 10:20', '2024-04-29', '2024-05-01 11:00'],
  ['before work', '2024-05-01 05:20', '2024-04-29', '2024-05-01 08:00'],
  ['after work', '2024-05-01 17:20', '2024-04-29', '2024-05-02 08:00'],
  ['after the last working day', '2024-05-03 17:20', '2024-04-29', '2024-05-06 08:00'],
  ['at the weekend', '2024-05-04 10:20', '2024-04-29', '2024-05-06 08:00'],
  ['in a later week', '2024-05-01 10:20', '2024-05-13', '2024-05-13 08:00'],
])('suggests a working hour %s', (_when, now, shownFrom, expected) => {
  vi.useFakeTimers({ now: new Date(now) })
  const suggested = nextWorkingHour(8, dayjs(shownFrom).valueOf())
  expect(dayjs(suggested).format('YYYY-MM-DD HH:mm')).toBe(expected)
})
