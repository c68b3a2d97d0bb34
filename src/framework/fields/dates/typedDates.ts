import { dayOf } from '@/core/days'
import { i18nService } from '@/core/i18n/i18nService'
import { clock } from '@/ui/clock'

/** The more telling ones first: "29.12 14" is two o'clock, but "29.12.14" and "29.12 2014" are long ago. */
const forms = [
  /^(\d{1,4})([./\s-]+)(\d{1,2})\2(\d{4}|\d{2})(?![\d:])/,
  /^(\d{1,2})([./\s-]+)(\d{1,2})[./\s-]+(20\d{2})(?!\d)/,
  /^(\d{1,2})([./\s-]+)(\d{1,2})(?=\.?(?:[\s,]|$))/,
  /^(\d{1,2})([./\s-]+)(\d{1,2})[./\s-]+(\d{4}|\d{2})(?!\d)/,
  // An iPhone's number pad has no separators; a time may follow the year.
  /^(\d{2})()(\d{2})(\d{4}(?=\d{4}$)|(?:\d{4}|\d{2})(?!\d))/,
]
const timeOfDay = /^\s*(\d{1,2})(?:[:.h]?(\d{2}))?(?::\d{2})?\s*(?:([ap])\.?m\.?)?$/i

const earliestYear = 1800
const yearsAhead = 20

/** "26" is this century, "85" the last one. */
function fullYear(year: string): number {
  if (year.length > 2) return Number(year)
  const now = new Date(clock.now()).getFullYear()
  const century = now - (now % 100)
  const near = century + Number(year)
  return near > now + yearsAhead ? near - 100 : near
}

interface Limits {
  /** Moments, of which the day counts. */
  first?: number
  last?: number
  /** The next such day counts, if there is one. */
  ahead?: boolean
}

const nearestTo = ({ first = -Infinity, last = Infinity }: Limits): number =>
  Math.min(Math.max(clock.now(), first), last)

/** Enough of them for a 29 February. */
function yearsAround(moment: number): number[] {
  const year = new Date(moment).getFullYear()
  return Array.from({ length: 9 }, (_, index) => year - 4 + index)
}

const isMonthFirst = () => i18nService.defaultDateFormat.startsWith('M')

/** When that day begins in each of the years that have it. */
function daysIn(years: number[], month: number, day: number): number[] {
  const dates = years.filter((year) => year >= earliestYear).map((year) => new Date(year, month - 1, day))
  return dates.filter((date) => date.getMonth() === month - 1 && date.getDate() === day).map(Number)
}

/** In the order of the user's language, or in the other one where only that makes a date. */
function daysOf(first: number, second: number, years: number[]): number[] {
  const [dayFirst, monthFirst] = [daysIn(years, second, first), daysIn(years, first, second)]
  const [usual, other] = isMonthFirst() ? [monthFirst, dayFirst] : [dayFirst, monthFirst]
  return usual.length ? usual : other
}

/** Of a date without its year the nearest one, or the nearest ahead, if possible within the limits. */
function dayFrom([, first = '', , second = '', third]: string[], limits: Limits): number | undefined {
  if (first.length > 2) return daysIn([Number(first)], Number(second), Number(third))[0]
  const aim = nearestTo(limits)
  const years = third ? [fullYear(third)] : yearsAround(aim)
  const days = daysOf(Number(first), Number(second), years).toSorted(
    (one, other) => Math.abs(one - aim) - Math.abs(other - aim),
  )
  const { first: earliest, last = Infinity, ahead } = limits
  const allowed = days.filter((day) => day <= last && (earliest === undefined || day >= dayOf(earliest)))
  return (ahead && allowed.find((day) => day >= dayOf(clock.now()))) || (allowed[0] ?? days[0])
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

export interface DateRules extends Limits {
  withTime?: boolean
  /** What a day without a time stands for; its first moment unless given. */
  onDay?(day: number): number
}

/** A date as people write it, such as "18.12.2026", "18/12/26", "181226", "18.12." or "2026-12-18". */
export function readDate(
  text: string,
  { withTime = false, onDay = (day) => day, ...limits }: DateRules = {},
): number | undefined {
  const typed = text.trim()
  for (const form of forms) {
    const parts = form.exec(typed) ?? ['']
    const day = dayFrom(parts, limits)
    if (day === undefined) continue
    const rest = typed.slice(parts[0]!.length).replace(/^\.?[\s,T]*/, '')
    if (!rest) return onDay(day)
    const time = withTime && readTime(rest)
    if (time) return new Date(day).setHours(time.hours, time.minutes)
  }
  return undefined
}

/** Of the first day: there the month is the same wherever it is read. */
const noon = 12

/** "12/2026", "12.26", "2026-12", "122026". */
export function readMonth(text: string): number | undefined {
  const [first = '', second = '', ...more] = text.replace(/^(\d{2})(?=\d{4}$)/, '$1/').match(/\d+/g) ?? []
  const [month, year] = first.length > 2 ? [second, first] : [first, second]
  if (more.length || !second) return undefined
  const [day] = daysIn([fullYear(year)], Number(month), 1)
  return day === undefined ? undefined : new Date(day).setHours(noon)
}
