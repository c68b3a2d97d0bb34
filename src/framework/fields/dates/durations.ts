import { i18nService } from '@/core/i18n/i18nService'
import { showNumber } from '@/core/i18n/numberFormat'

export interface DurationSettings {
  /** What the value counts; seconds unless given. */
  modelUnit?: 'sec' | 'ms'
  showDays?: boolean
  showHours?: boolean
  showMinutes?: boolean
  showSeconds?: boolean
}

export interface DurationPart {
  unit: 'day' | 'hour' | 'minute' | 'second'
  seconds: number
}

const allParts: (DurationPart & { setting: keyof DurationSettings })[] = [
  { unit: 'day', seconds: 86_400, setting: 'showDays' },
  { unit: 'hour', seconds: 3600, setting: 'showHours' },
  { unit: 'minute', seconds: 60, setting: 'showMinutes' },
  { unit: 'second', seconds: 1, setting: 'showSeconds' },
]

/** What a duration is told in, the largest first; minutes and seconds unless given. */
export function partsOf(settings: DurationSettings): DurationPart[] {
  const parts = allParts.filter(({ setting }) => settings[setting])
  return parts.length ? parts : allParts.slice(2)
}

export const secondsIn = (value: number, { modelUnit }: DurationSettings): number =>
  modelUnit === 'ms' ? value / 1000 : value

export const valueOf = (seconds: number, { modelUnit }: DurationSettings): number =>
  modelUnit === 'ms' ? seconds * 1000 : seconds

/** How much of each part makes the duration; the smallest takes the rest. */
export function split(seconds: number, parts: readonly DurationPart[]): number[] {
  let left = seconds
  return parts.map((part, index) => {
    const count = index === parts.length - 1 ? left / part.seconds : Math.floor(left / part.seconds)
    left -= count * part.seconds
    return count
  })
}

/** Most browsers lack these words. */
const azerbaijani = {
  second: 'saniyə',
  minute: 'dəqiqə',
  hour: 'saat',
  day: 'gün',
  week: 'həftə',
  month: 'ay',
  year: 'il',
}

/** "3 weeks". */
export const nameOf = (unit: keyof typeof azerbaijani, count: number): string =>
  i18nService.language === 'az'
    ? `${showNumber(count)} ${azerbaijani[unit]}`
    : new Intl.NumberFormat(i18nService.locale, { style: 'unit', unit, unitDisplay: 'long' }).format(count)

/** "1 minute 30 seconds", without the parts that are 0. */
export function showDuration(value: number, settings: DurationSettings): string {
  const parts = partsOf(settings)
  const counts = split(secondsIn(value, settings), parts)
  const shown = parts.flatMap(({ unit }, index) => (counts[index] ? [nameOf(unit, counts[index])] : []))
  return shown.join(' ') || nameOf(parts.at(-1)!.unit, 0)
}
