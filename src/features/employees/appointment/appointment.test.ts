import dayjs from 'dayjs'
import 'dayjs/locale/tr'
import { afterEach, expect, test } from 'vitest'
import { newPlanning, planningRequest, slots } from './appointment'

afterEach(() => void dayjs.locale('en'))

test('a day has 48 slots, the last of which ends at midnight', () => {
  expect(slots).toHaveLength(48)
  expect(slots[17]).toEqual({ name: '08:30 - 09:00', beginInMillis: 30_600_000, endInMillis: 32_400_000 })
  expect(slots[47]).toEqual({ name: '23:30 - 00:00', beginInMillis: 84_600_000, endInMillis: 86_400_000 })
})

test.each(['en', 'tr'])('Monday to Friday are the days 1 to 5 in the language %s', (language) => {
  dayjs.locale(language)
  const assignee = { _id: 'u1', type: 'MANAGING_USER' }
  const planning = { ...newPlanning(assignee), beginDate: 1, endDate: 2 }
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
