import { dayHere } from '@/core/days'
import { i18nService } from '@/core/i18n/i18nService'
import { t } from '@/ui/translate'
import { clock } from '@/ui/clock'
import { dateFormatWithIndefinite, dateWithTime } from '../../formats'
import { type DateRules, readDate, readMonth, readTime } from './typedDates'

/** How exactly a field tells a moment. */
export type DateUnit = 'day' | 'minute' | 'month' | 'time'

interface UnitForm {
  show(moment: number): string
  read(text: string, rules?: DateRules): number | undefined
  /** When a stored value begins here; without it, values are moments. */
  begin?(stored: number): number
}

const inFormat = (format: string) => (moment: number) =>
  i18nService.getDateValueAsString(moment, format) ?? ''

/** A time of day is kept as a moment of the day on which it was entered. */
function readTimeOfDay(text: string): number | undefined {
  const time = readTime(text)
  return time && new Date(clock.now()).setHours(time.hours, time.minutes, 0, 0)
}

/** Records keep an end that never comes as a day in the far future. */
export const indefinite = new Date(2099, 11, 31).getTime()

const readDay = (text: string, { first, last, ahead }: DateRules = {}) =>
  text === t('CERTIFICATE.INDEFINITE') ? indefinite : readDate(text, { first, last, ahead })

export const dateUnits: Record<DateUnit, UnitForm> = {
  day: { show: dateFormatWithIndefinite, read: readDay, begin: dayHere },
  minute: { show: dateWithTime, read: (text, rules) => readDate(text, { ...rules, withTime: true }) },
  month: { show: (month) => inFormat('MM/YYYY')(dayHere(month)), read: readMonth, begin: dayHere },
  time: { show: inFormat('HH:mm'), read: readTimeOfDay },
}

const example = new Date(2026, 11, 31, 14, 20).getTime()

/** What to type for a moment. */
export const exampleOf = (unit: DateUnit): string => dateUnits[unit].show(example)
