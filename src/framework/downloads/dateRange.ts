import { i18nService } from '@/core/i18n/i18nService'

/** Milliseconds since 1970, or a text such as "2026-03-01T08:00:00Z". */
type Time = number | string

/** A part of a report that fits into one sheet. */
export interface DateRangeChunk {
  from: Time
  to: Time
  count: number
  photoCount?: number
}

export const timeOf = (time: Time): number => new Date(time).getTime()

export const rangeOf = ({ from, to }: DateRangeChunk, format: string, between: string): string =>
  [from, to].map((time) => i18nService.getDateValueAsString(timeOf(time), format)).join(between)
