/*
 * Checks the rules for results, calendar days and visits as plain functions; each table row is one
 * case, and `moveAdmission` is judged by the visit it changes in place.
 */
import { expect, test } from 'vitest'
import { calendarDays, moveAdmission, resultWithPermits } from './healthRules'

test.each([
  ['MAYWORK', 'DENIED', 'RESTRICTED'],
  [undefined, 'DENIED', 'RESTRICTED'],
  ['CANNOTWORK', 'DENIED', 'CANNOTWORK'],
  ['CHANGE_OF_DUTY', 'DENIED', 'CHANGE_OF_DUTY'],
  ['MAYWORK', 'APPROVED', 'MAYWORK'],
] as const)('the result %s with a permit that is %s is %s', (result, approvalStatus, expected) => {
  expect(resultWithPermits(result, [{}, { approvalStatus }])).toBe(expected)
})

test('days are counted by the calendar, also where the clock changes', () => {
  const days = (first: string, last: string) => calendarDays(+new Date(first), +new Date(last))
  expect([
    days('2024-03-30T18:00', '2024-04-01T09:00'),
    days('2024-10-26T00:00', '2024-10-28T00:00'),
    days('2024-03-10T09:00', '2024-03-10T17:00'),
    days('2024-03-11T00:00', '2024-03-10T00:00'),
  ]).toEqual([3, 3, 1, 0])
})

/**
 * Each visit is moved to day 9, and the last number is how many minutes it then lasts. Lengths
 * count whole minutes, so a start 50 seconds past the minute still gives 30, not 29. Zero, a
 * negative length or a day and more become the usual 10.
 */
const [minute, day] = [60_000, 86_400_000]
test.each([
  ['on another day', { startTime: day, endTime: day + 30 * minute }, 30],
  ['that has seconds', { startTime: day + 50_000, endTime: day + 30 * minute }, 30],
  ['of somebody who seems to have stayed for days', { startTime: day, endTime: 4 * day }, 10],
  ['with the discharge before it', { startTime: 3 * day, endTime: day }, 10],
  ['that was emptied first', { endTime: 9 * day + 40 * minute }, 40],
])('an admission %s takes its discharge along', (_, visit, length) => {
  moveAdmission(visit, 9 * day)
  expect(visit).toEqual({ startTime: 9 * day, endTime: 9 * day + length * minute })
})
