import { expect, test } from 'vitest'
import { calendarDays, resultWithPermits, withoutHourOf } from './healthRules'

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

test.each([
  ['with the hour of the visit', '2029-02-28T23:30'],
  ['as midnight', '2029-02-28T00:00'],
])('the next date is the same day when the server answers it %s', (_, answer) => {
  const next = withoutHourOf(+new Date('2028-02-29T23:30'), +new Date(answer))
  expect(next).toBe(+new Date('2029-02-28T00:00'))
})

test('midnight of a server further east stays as it is', () => {
  const next = +new Date('2029-02-27T22:00')
  expect(withoutHourOf(+new Date('2028-02-29T10:00'), next)).toBe(next)
})
