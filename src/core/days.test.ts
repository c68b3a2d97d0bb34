/*
 * Checks that a stored date names the same day wherever it was typed, that the query limits
 * include it, and that a next date loses an hour it took over from the visit.
 */
import { expect, test } from 'vitest'
import { dayHere, firstStored, lastStored, withoutHourOf } from './days'

/**
 * Months count from 0, so this is the start of 15 March in the time zone of the test run.
 */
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
  // Midnight in Omsk is 18:00 UTC on the 14th; the six hours added by `dayHere` make it 00:00 UTC
  // on the 15th.
  expect(dayHere(stored)).toBe(here)
  // The Omsk date equals `firstStored` exactly, so the lower limit has to be inclusive.
  expect([stored >= firstStored(here), stored <= lastStored(here)]).toEqual([true, true])
})

test('a day that a clock filled in stays the day on which that was', () => {
  // The five odd seconds rule out a whole quarter of an hour, so the local day of the moment is
  // taken.
  expect(dayHere(new Date(2026, 2, 15, 23, 10, 5).getTime())).toBe(here)
})

test.each([
  ['with the hour of the visit', '2029-02-28T23:30'],
  ['as midnight', '2029-02-28T00:00'],
])('the next date is the same day when the server answers it %s', (_, answer) => {
  // At 23:30 both dates are equally far from their midnight, so the hour is cut off; an answer at
  // midnight differs from the visit and is returned as it is.
  const next = withoutHourOf(+new Date('2028-02-29T23:30'), +new Date(answer))
  expect(next).toBe(+new Date('2029-02-28T00:00'))
})

test('midnight of a server further east stays as it is', () => {
  const next = +new Date('2029-02-27T22:00')
  expect(withoutHourOf(+new Date('2028-02-29T10:00'), next)).toBe(next)
})
