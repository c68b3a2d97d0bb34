/*
 * Offers labelled moments at fixed steps after a beginning. The frame picks the steps, and each
 * step's count and unit give both the label, worded by nameOf, and the moment, added by dayjs.
 */
import dayjs from 'dayjs'
import { dayHere } from '@/core/days'
import { nameOf } from './durations'

export type DurationFrame = 'MINUTES' | 'DAYS' | 'WEEKS' | 'MONTHS' | 'YEARS'

/**
 * Units must be known to both nameOf and dayjs.
 */
const steps: Record<DurationFrame, [count: number, unit: Parameters<typeof nameOf>[0]][]> = {
  MINUTES: [
    [15, 'minute'],
    [30, 'minute'],
    [1, 'hour'],
    [2, 'hour'],
  ],
  DAYS: [1, 2, 3, 7].map((count) => [count, 'day']),
  WEEKS: [1, 2, 3, 4].map((count) => [count, 'week']),
  MONTHS: [1, 3, 6, 12].map((count) => [count, 'month']),
  YEARS: [1, 2, 3, 5].map((count) => [count, 'year']),
}

export interface FutureDate {
  label: string
  moment: number
}

/** Moments that often come next, such as a week later. */
export const futureDates = (beginning: number, frame: DurationFrame): FutureDate[] =>
  steps[frame].map(([count, unit]) => {
    // Minutes count from the exact moment, longer frames from the day. Months follow the calendar:
    // one after 31 January is the end of February.
    const date = dayjs(frame === 'MINUTES' ? beginning : dayHere(beginning)).add(count, unit)
    return { label: nameOf(unit, count), moment: date.valueOf() }
  })
