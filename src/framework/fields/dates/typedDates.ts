import { i18nService } from '@/core/i18n/i18nService'
import { clock } from '@/ui/clock'

interface Day {
  year: number
  month: number
  day: number
}

const separated = /^(\d{1,4})[./\s-]+(\d{1,2})(?:[./\s-]+(\d{4}|\d{2}))?(?![\d:])/
/** An iPhone's number pad has no separators; a time may follow the year. */
const together = /^(\d{2})(\d{2})(\d{4}(?=\d{4}$)|(?:\d{4}|\d{2})(?!\d))/
const timeOfDay = /^[\s,T]*(\d{1,2})(?:[:.h]?(\d{2}))?(?::\d{2})?\s*(?:([ap])\.?m\.?)?$/i

const yearsAhead = 20

/** "26" is this century, "85" the last one. */
function fullYear(year: string | undefined): number {
  const now = new Date(clock.now()).getFullYear()
  if (!year) return now
  if (year.length === 4) return Number(year)
  const century = now - (now % 100)
  const near = century + Number(year)
  return near > now + yearsAhead ? near - 100 : near
}

const earliestYear = 1800

function isDay({ year, month, day }: Day): boolean {
  const date = new Date(year, month - 1, day)
  return year >= earliestYear && date.getMonth() === month - 1 && date.getDate() === day
}

const isMonthFirst = () => i18nService.defaultDateFormat.startsWith('M')

/** In the order of the user's language, or in the other one where only that makes a date. */
function daysOf(first: string, second: string, third: string | undefined): Day[] {
  if (first.length > 2) return [{ year: Number(first), month: Number(second), day: Number(third) }]
  const year = fullYear(third)
  const dayFirst = { year, month: Number(second), day: Number(first) }
  const monthFirst = { year, month: Number(first), day: Number(second) }
  return isMonthFirst() ? [monthFirst, dayFirst] : [dayFirst, monthFirst]
}

export interface Time {
  hours: number
  minutes: number
}

/** "14:20", "1420", "2.20 pm". */
export function readTime(text: string): Time | undefined {
  const [, hour, minute = '0', half] = timeOfDay.exec(text) ?? []
  if (!hour) return undefined
  const hours = half ? (Number(hour) % 12) + (half.toLowerCase() === 'p' ? 12 : 0) : Number(hour)
  const minutes = Number(minute)
  return hours < 24 && minutes < 60 ? { hours, minutes } : undefined
}

const momentOf = ({ year, month, day }: Day, { hours, minutes }: Time = { hours: 0, minutes: 0 }): number =>
  new Date(year, month - 1, day, hours, minutes).getTime()

/**
 * A date as people write it, such as "18.12.2026", "18/12/26", "181226", "18.12." or "2026-12-18". Without a time it is
 * the day's first moment, or what `onDay` makes of that.
 */
export function readDate(
  text: string,
  withTime = false,
  onDay = (day: number): number => day,
): number | undefined {
  const typed = text.trim()
  const [all = '', first = '', second = '', third] = separated.exec(typed) ?? together.exec(typed) ?? []
  const day = daysOf(first, second, third).find(isDay)
  const rest = typed.slice(all.length).replace(/^\.$/, '')
  if (!day || (rest && !withTime)) return undefined
  if (!rest) return onDay(momentOf(day))
  const time = readTime(rest)
  return time && momentOf(day, time)
}

/** Of the first day: there the month is the same wherever it is read. */
const noon: Time = { hours: 12, minutes: 0 }

/** "12/2026", "12.26", "2026-12", "122026". */
export function readMonth(text: string): number | undefined {
  const [first = '', second = '', ...more] = text.replace(/^(\d{2})(?=\d{4}$)/, '$1/').match(/\d+/g) ?? []
  const [month, year] = first.length > 2 ? [second, first] : [first, second]
  const day = { year: fullYear(year), month: Number(month), day: 1 }
  return more.length || !second || !isDay(day) ? undefined : momentOf(day, noon)
}
