import { dayOf } from '@/core/days'

const times = { begin: [0, 0], end: [23, 59], work: [9, 0], workEnd: [18, 0] } as const

export interface DayRules {
  /** What begins or ends takes in the whole day; "workEnd" ends with the working day. */
  period?: 'begin' | 'end' | 'workEnd'
  first?: number
  last?: number
}

/** That day at the time of another moment. */
export function atTimeOf(moment: number, day: number): number {
  const time = new Date(moment)
  return new Date(day).setHours(time.getHours(), time.getMinutes(), 0, 0)
}

/**
 * The moment that a date without a time stands for. It keeps the time that the field had, unless that was midnight:
 * older records have it where nobody typed a time.
 */
export function momentOn(
  day: number,
  former: number | null | undefined,
  { period, first = -Infinity, last = Infinity }: DayRules = {},
): number {
  const [hours, minutes] = times[period ?? 'work']
  const usual = new Date(day).setHours(hours, minutes)
  const wanted = former && former !== dayOf(former) ? atTimeOf(former, day) : usual
  const nearest = [atTimeOf(last, day), dayOf(first) === day ? first : NaN]
  return [wanted, usual, ...nearest].find((moment) => moment >= first && moment <= last) ?? wanted
}
