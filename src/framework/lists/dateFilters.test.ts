/*
 * Sets the system time late in the evening and checks that startOf and laterThan both begin at
 * local midnight.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { laterThan, type Since, startOf } from './dateFilters'

afterEach(() => void vi.useRealTimers())

// Three months before 31 May would be 31 February, so the day is clamped to the 28th.
it.each<[day: string, Since, first: string]>([
  ['2027-05-31', { months: 3 }, '2027-02-28'],
  ['2028-02-29', { years: 1 }, '2027-02-28'],
  ['2028-02-29', { weeks: 1 }, '2028-02-22'],
  ['2028-01-01', 'thisYear', '2028-01-01'],
])('late on %s a list since %j begins with all of %s', (day, since, first) => {
  vi.setSystemTime(new Date(`${day}T23:30`))
  const begin = new Date(`${first}T00:00`).getTime()
  expect(startOf(since)).toBe(begin)
  expect(laterThan(since, 'creationDate').query).toEqual({ creationDateFrom: begin })
})
