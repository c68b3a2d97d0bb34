import { expect, test } from 'vitest'
import { dayHere, firstStored, lastStored } from './days'

const here = new Date(2026, 2, 15).getTime()

test.each([
  ['in Omsk', '2026-03-15T00:00+06:00'],
  ['here', '2026-03-15T00:00+03:00'],
  ['in Berlin', '2026-03-15T00:00+01:00'],
  ['in London', '2026-03-15T00:00Z'],
  ['in Honolulu', '2026-03-15T00:00-10:00'],
  ['as the end of a training', '2026-03-15T18:00+03:00'],
])('a day typed %s is the same day here, and is found by it', (_place, date) => {
  const stored = Date.parse(date)
  expect(dayHere(stored)).toBe(here)
  expect([stored >= firstStored(here), stored <= lastStored(here)]).toEqual([true, true])
})

test('a day that a clock filled in stays the day on which that was', () => {
  expect(dayHere(new Date(2026, 2, 15, 23, 10, 5).getTime())).toBe(here)
})
