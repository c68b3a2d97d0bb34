import dayjs from 'dayjs'
import { dayHere, dayOf } from '@/core/days'
import type { DateValue } from '@/core/i18n/dates'
import { i18nService } from '@/core/i18n/i18nService'
import { clock } from '@/ui/clock'

/** "today", "3 days ago", "in 2 months": `timePassed` for a date without a time, whatever the hour is. */
export function dayPassed(date: DateValue): string {
  const moment = date ? i18nService.getMoment(date) : null
  if (!moment) return ''
  const day = dayjs(dayHere(moment.valueOf()))
  const today = dayOf(clock.now())
  const days = day.diff(today, 'day')
  // Most browsers have no word for yesterday in Azerbaijani.
  return Math.abs(days) > (i18nService.language === 'az' ? 0 : 1)
    ? day.from(today)
    : new Intl.RelativeTimeFormat(i18nService.locale, { numeric: 'auto' }).format(days, 'day')
}
