/*
 * Checks the working-time arithmetic of sessions, with moments written as a day and an hour and
 * converted both ways by two helpers. The tables share one set of default hours, from 9 to 18 with
 * a break from 12 to 13. Tests that move the start of the day create their own set, because the
 * adjustment changes the object it is given.
 */
import { expect, test } from 'vitest'
import { calendarService } from './calendarService'

const days = ['Mon', 'Tue', 'Wed', 'Thu', 'Fri', 'Sat', 'Sun', 'Mon2', 'Tue2']

/** "Tue 09:30" of a week that begins on 5 January 2026. */
function at(text: string): number {
  const [day = '', time = ''] = text.split(' ')
  const [hour, minute] = time.split(':').map(Number)
  // Months count from 0, and the date is local time: "Tue" has index 1 and becomes 6 January.
  return new Date(2026, 0, 5 + days.indexOf(day), hour, minute).getTime()
}

const textOf = (moment?: number) => {
  if (!moment) return undefined
  const date = new Date(moment)
  // Reverses the conversion above, and only holds for 5 to 13 January. Seconds are cut off, so
  // they can't make a row fail.
  return `${days[date.getDate() - 5]} ${date.toTimeString().slice(0, 5)}`
}

const hours = calendarService.createDefaultWorkingHours()

// The break is left out: 480 minutes from 09:00 are 180 before noon and 300 from 13:00, up to
// 18:00. Weekends are passed over from a Friday, but a start on Saturday counts both days, 420 +
// 180 = 600; a late start on Sunday runs on Monday.
test.each([
  ['Mon 09:00', 480, 'Mon 18:00'],
  ['Mon 09:00', 120, 'Mon 11:00'],
  // Nothing ends at noon.
  ['Mon 09:00', 180, 'Mon 13:00'],
  ['Mon 12:30', 60, 'Mon 14:00'],
  ['Mon 12:30', 300, 'Mon 18:00'],
  ['Mon 08:00', 60, 'Mon 10:00'],
  ['Mon 16:00', 240, 'Tue 11:00'],
  ['Mon 17:59', 61, 'Tue 10:00'],
  ['Mon 18:00', 60, 'Tue 10:00'],
  ['Fri 17:00', 120, 'Mon2 10:00'],
  ['Fri 09:00', 960, 'Mon2 18:00'],
  ['Sat 10:00', 600, 'Sun 12:00'],
  ['Sun 17:00', 60, 'Mon2 10:00'],
  ['Mon 09:00', 90.5, 'Mon 10:30'],
  ['Mon 09:00', 9, undefined],
] as const)('a session from %s of %d minutes ends on %s', (start, minutes, end) => {
  expect(textOf(calendarService.calculateEndDateWithWorkingHours(at(start), minutes, hours))).toBe(end)
})

// A weekend inside the range adds nothing, as in 120 + 60 = 180 from Friday to Monday, whereas a
// Saturday that ends it counts: 420 + 4 × 480 + 180 = 2520.
test.each([
  ['Mon 10:00', 'Tue 11:00', 540],
  ['Fri 16:00', 'Mon2 10:00', 180],
  ['Mon 10:00', 'Sat 12:00', 2520],
  ['Sat 10:00', 'Sun 12:00', 600],
  ['Mon 11:30', 'Mon 12:30', 30],
  ['Mon 12:00', 'Mon 13:00', 0],
  ['Mon 19:00', 'Mon 21:00', 0],
  ['Tue 10:00', 'Mon 10:00', 0],
] as const)('between %s and %s there are %d working minutes', (start, end, minutes) => {
  expect(calendarService.calculateWorkingMinutesBetweenDates(at(start), at(end), hours)).toBe(minutes)
})

test('a session lasts an hour at least', () => {
  const earliest = (start: string, minutes?: number) =>
    textOf(calendarService.getMinEndDateTimestamp(at(start), minutes, hours))
  // A missing length and one of 15 minutes both become 60. From 17:30, half of that falls on the
  // next morning.
  expect([earliest('Mon 17:30'), earliest('Mon 09:00', 15), earliest('Mon 09:00', 90)]).toEqual([
    'Tue 09:30',
    'Mon 10:00',
    'Mon 10:30',
  ])
})

test('an early start moves the working day for good, and only of its own form', () => {
  const own = calendarService.createDefaultWorkingHours()
  calendarService.adjustWorkingHoursWindowForEarlyStart(own, at('Mon 07:15'))
  // A later start must not move the day back, so this call leaves the hours set by the one before.
  calendarService.adjustWorkingHoursWindowForEarlyStart(own, at('Mon 10:00'))
  expect(own).toMatchObject({ startHour: 7, endHour: 16, lunchStart: 12 })
  expect(textOf(calendarService.calculateEndDateWithWorkingHours(at('Tue 07:00'), 480, own))).toBe(
    'Tue 16:00',
  )
  const between = (start: string, end: string) =>
    calendarService.calculateWorkingMinutesBetweenDates(at(start), at(end), own)
  // Five hours before the break and two after it make 420 minutes.
  expect(between('Mon 07:00', 'Mon 15:00')).toBe(420)
  // From two to eleven, without lunch.
  calendarService.adjustWorkingHoursWindowForEarlyStart(own, at('Mon 02:00'))
  // The day is over at 11, so a range up to 15:00 gains nothing over one up to 11:00.
  expect([between('Mon 02:00', 'Mon 11:00'), between('Mon 02:00', 'Mon 15:00')]).toEqual([540, 540])
  expect(calendarService.createDefaultWorkingHours().startHour).toBe(9)
})

test.each([0, 1, 2, 3, 8])('a day that begins at %d ends too', (hour) => {
  const own = calendarService.createDefaultWorkingHours()
  const start = new Date(2026, 0, 5, hour).getTime()
  calendarService.adjustWorkingHoursWindowForEarlyStart(own, start)
  // 1000 minutes don't fit into one working day, so the calculation has to carry over to later
  // days and still arrive at an end.
  expect(calendarService.calculateEndDateWithWorkingHours(start, 1000, own)).toBeGreaterThan(start)
})
