/*
 * Checks the half-hour slots, the request for automatic planning and the first day on which a
 * planning can start. Some tests switch the global locale of dayjs, so it is set back to English
 * after each one.
 */
import dayjs from 'dayjs'
import 'dayjs/locale/tr'
import { afterEach, expect, test, vi } from 'vitest'
import { clock } from '@/ui/clock'
import { firstDayOf, newPlanning, planningRequest, slots } from './appointment'

afterEach(() => void dayjs.locale('en'))

test('a day has 48 slots, the last of which ends at midnight', () => {
  expect(slots).toHaveLength(48)
  // Slot 17 begins 17 half hours after midnight: 17 × 1,800,000 = 30,600,000.
  expect(slots[17]).toEqual({ name: '08:30 - 09:00', beginInMillis: 30_600_000, endInMillis: 32_400_000 })
  expect(slots[47]).toEqual({ name: '23:30 - 00:00', beginInMillis: 84_600_000, endInMillis: 86_400_000 })
})

test.each(['en', 'tr'])('Monday to Friday are the days 1 to 5 in the language %s', (language) => {
  dayjs.locale(language)
  const assignee = { _id: 'u1', type: 'MANAGING_USER' }
  const planning = { ...newPlanning(assignee), beginDate: 1, endDate: 2 }
  // Monday is moved to the end of the list. The expected 2, 3, 4, 5, 1 shows that the numbers come
  // from the ids and not from the positions.
  planning.availableDays!.push(planning.availableDays!.shift()!)
  expect(planningRequest(planning, { _id: 'c1', type: 'COMPANY' })).toEqual({
    beginDate: 1,
    endDate: 2,
    availabilityIntervalInMillis: slots.slice(16, 34),
    includedWeekDays: [2, 3, 4, 5, 1],
    assigneeRef: assignee,
    departmentId: undefined,
    durationMillis: 900_000,
    companyRef: { _id: 'c1', type: 'COMPANY' },
  })
})

test.each([
  ['within working hours', '2027-12-28T10:00', '2027-12-28'],
  ['in the evening', '2027-12-28T17:00', '2027-12-29'],
  ['on a Friday evening', '2027-12-31T23:30', '2028-01-03'],
  ['at the weekend', '2028-01-01T00:00', '2028-01-03'],
  ['before now', '2027-12-01T00:00', '2027-12-28'],
])('a planning that begins %s has its first day', (_when, begin, expected) => {
  // Now is a Tuesday at 09:00. The default hours end at 17:00, so a begin at exactly that time
  // already belongs to the next day.
  vi.spyOn(clock, 'now').mockReturnValue(Date.parse('2027-12-28T09:00'))
  const planning = { ...newPlanning(), beginDate: Date.parse(begin) }
  expect(dayjs(firstDayOf(planning)).format('YYYY-MM-DD')).toBe(expected)
})
