import dayjs, { type ManipulateType } from 'dayjs'
import { dayHere } from '@/core/days'
import { clock } from '@/ui/clock'

/** A moment, or a distance from now, such as "0d" for today and "+1h". */
export type DateLimit = number | string

const distance = /^([+-]?\d+)([hdwMmy])$/
const units: Record<string, ManipulateType> = {
  h: 'hour',
  d: 'day',
  w: 'week',
  m: 'month',
  M: 'month',
  y: 'year',
}

/** The first or last moment that a limit lets through, where days or months count as a whole. */
export function momentOfLimit(
  limit: DateLimit | null | undefined,
  edge: 'first' | 'last',
  whole?: 'day' | 'month',
): number | undefined {
  if (limit === null || limit === undefined || limit === '') return undefined
  const [, count, unit = ''] = distance.exec(String(limit)) ?? []
  const moment = count
    ? dayjs(clock.now()).add(Number(count), units[unit])
    : dayjs(whole ? dayHere(Number(limit)) : Number(limit))
  if (!moment.isValid()) return undefined
  const span = whole ?? (count && unit !== 'h' ? 'day' : undefined)
  if (!span) return moment.valueOf()
  return (edge === 'first' ? moment.startOf(span) : moment.endOf(span)).valueOf()
}
