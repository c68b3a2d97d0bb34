/*
 * Words training lengths through translated texts: one function writes minutes as hours and
 * minutes, the other as a number of days, with the daily limit worded by the first.
 */
import { t } from '@/ui/translate'

/** "1 h 30 min". */
export function formatDuration(minutes?: number | null): string {
  if (!minutes || minutes < 0) return ''
  const hours = Math.floor(minutes / 60)
  const rest = minutes % 60
  const texts = [
    hours > 0 && t('TRAINING_DURATION.HOURS', { count: hours }),
    rest > 0 && t('TRAINING_DURATION.MINUTES', { count: rest }),
  ]
  return texts.filter(Boolean).join(' ')
}

/** How many days a session takes that is long enough to be one. */
export function durationInfo(minutes: number, dailyWorkMinutes: number): string | undefined {
  if (minutes < 10) return undefined
  if (minutes <= dailyWorkMinutes) return t('TRAINING_DURATION.ONE_DAY')
  // A begun day counts in full: 500 minutes at 480 are 2 days.
  const count = Math.ceil(minutes / dailyWorkMinutes)
  const limit = t('TRAINING_DURATION.DAILY_LIMIT', { limit: formatDuration(dailyWorkMinutes) })
  return `${t('TRAINING_DURATION.DAYS', { count })} ${limit}`
}
