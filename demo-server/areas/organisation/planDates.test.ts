/*
 * Checks that `planDates` reads the cron expressions built by the client's `cronExpressionOf` as
 * the days that were chosen. Each case states only what differs from `startSchedule()`, and `of`
 * fills in the rest. Dates are built and compared in local time.
 */
import { expect, test } from 'vitest'
import { planDates } from './planDates.ts'
import {
  cronExpressionOf,
  type Schedule,
  startSchedule,
} from '../../../src/features/organisation/monitoring/schedule.ts'

const of = (schedule: Partial<Schedule>) => cronExpressionOf({ ...startSchedule(), ...schedule })
const from = new Date(2026, 0, 1).getTime()
const until = new Date(2026, 11, 31, 23).getTime()

// Only the first dates are compared, as many as a case lists. Weekdays count from Sunday as 1, so
// day 6 with week "L" is the last Friday: 30 January 2026.
test.each<[Partial<Schedule>, string[]]>([
  [{ frequency: 'MONTHLY', week: 'L', day: 6 }, ['30/1', '27/2', '27/3', '24/4', '29/5']],
  [{ frequency: 'MONTH_SPECIFIC', months: [11, 2], week: '2', day: 2 }, ['9/2', '9/11']],
  [{ frequency: 'MONTH_ONCE', step: 6, firstMonth: 3, week: '1', day: 1 }, ['1/3', '6/9']],
  [{ frequency: 'WEEKLY', days: [4, 2] }, ['5/1', '7/1', '12/1', '14/1']],
  [{ frequency: 'EVERYDAY' }, ['1/1', '2/1', '3/1']],
])('the server reads %j as it was meant', (schedule, first) => {
  const dates = planDates(of(schedule), from, until).map((time) => new Date(time))
  const days = dates.map((date) => `${date.getDate()}/${date.getMonth() + 1}`)
  expect(days.slice(0, first.length)).toEqual(first)
})

test.each([
  ['typed', new Date(2026, 11, 31)],
  ['proposed by the clock', new Date(2026, 11, 31, 23, 30, 5)],
])('a plan ends with its last day, as %s', (_how, end) => {
  const dates = planDates(of({ frequency: 'EVERYDAY' }), from, end.getTime())
  expect(dates.at(-1)).toBe(new Date(2026, 11, 31, 10).getTime())
})

// Schedules with a needed choice missing must give an empty expression.
test.each<Partial<Schedule>>([
  {},
  { frequency: 'WEEKLY' },
  { frequency: 'WEEKLY', days: [] },
  { frequency: 'MONTH_SPECIFIC' },
  { frequency: 'MONTH_ONCE', firstMonth: undefined },
  { frequency: 'MONTHLY', day: undefined },
])('%j is no schedule yet', (schedule) => {
  expect(of(schedule)).toBe('')
})
