/*
 * Turns a cron expression of six fields into the timestamps at which it falls due within a period.
 * `planDates` checks the form, then walks the period day by day, asking `fits` about the day and
 * month and `isWeekday` about the weekday. Hour and minute are single numbers, so a day yields one
 * time at most.
 */
import { dayHere } from '../../../src/core/days.ts'
import { Refusal } from '../../refusal.ts'
import { day } from '../../seed/random.ts'

/** Seconds, minutes, hours, days of the month, months, days of the week. */
const fieldForms = [/^\d+$/, /^\d+$/, /^\d+$/, /^[\d*?,/-]+$/, /^[\d*,/-]+$/, /^[\d*?,/#L-]+$/]

const fits = (field: string, value: number, first: number): boolean =>
  field.split(',').some((part) => {
    const [range = '', step] = part.split('/')
    const [from = '', to = step ? 'end' : from] = range.split('-')
    const start = /[*?]/.test(from) ? first : Number(from)
    const end = /[*?]/.test(range) || to === 'end' ? Infinity : Number(to)
    return value >= start && value <= end && (value - start) % Number(step ?? 1) === 0
  })

/** "2" is every Monday, "2#1" the first of a month and "2L" the last. */
function isWeekday(field: string, date: Date): boolean {
  const [, weekday, which] = /^(\d)(#\d|L)$/.exec(field) ?? []
  // `getDay` starts with Sunday as 0, the field with Sunday as 1.
  if (!weekday || !which) return fits(field, date.getDay() + 1, 1)
  if (Number(weekday) !== date.getDay() + 1) return false
  const nextWeek = new Date(date.getFullYear(), date.getMonth(), date.getDate() + 7)
  // 30 January plus seven days falls in February, so it is the last of its weekday; the 9th gives
  // ceil(9 / 7) = 2, the second.
  return which === 'L'
    ? nextWeek.getMonth() !== date.getMonth()
    : Math.ceil(date.getDate() / 7) === Number(which[1])
}

const longestPlan = 5 * 366 * day

/** When a schedule such as "0 0 10 ? 1,7 2#1" comes within a period, its last day included. */
export function planDates(schedule: unknown, from: number, until: number): number[] {
  const fields = String(schedule).trim().split(/\s+/)
  const isReadable = fields.length === 6 && fieldForms.every((form, index) => form.test(fields[index]!))
  if (!isReadable || until - from > longestPlan) throw new Refusal(400, 'MALFORMED_REQUEST')
  const [, minutes, hours, dayOfMonth = '', month = '', weekday = ''] = fields
  const dates: number[] = []
  const date = new Date(from)
  date.setHours(Number(hours), Number(minutes), 0, 0)
  // `setDate` moves by calendar days, not by 24 hours, so the local hour survives a clock change.
  for (; date.getTime() < dayHere(until) + day; date.setDate(date.getDate() + 1)) {
    const isDue =
      fits(dayOfMonth, date.getDate(), 1) && fits(month, date.getMonth() + 1, 1) && isWeekday(weekday, date)
    // The first day's time may lie before `from`: a start at noon leaves out that day's 10:00.
    if (isDue && date.getTime() >= from) dates.push(date.getTime())
  }
  return dates
}
