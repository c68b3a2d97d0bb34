import { clock } from '@/ui/clock'

// A day that somebody enters, such as a deadline, reads the same everywhere: fields of the kind `date`, columns `DAY` and
// `SORTDAY`, `dayFormat`, and `dayHere` before it is compared or counted. The day of a moment, such as a record's
// creation, has `dateReadOnly`, `DATE`, `SORTDATE` and `dateFormat`. Where a moment fills in or limits a day, it goes
// through `dayOf`: in the evening it would count as the next day.

const minute = 60_000
const hour = 60 * minute
const quarterHour = hour / 4
const day = 24 * hour

/** As exactly as people enter a moment. */
export const thisMinute = (now = clock.now()): number => Math.floor(now / minute) * minute

/** When the day of a moment begins here. */
export const dayOf = (moment: number): number => new Date(moment).setHours(0, 0, 0, 0)

/** The eastern end of where people type: there a day begins so long before it does in UTC. */
const earliest = 6 * hour

/**
 * A date without a time is stored as midnight where it was typed. This is when the same day begins here, so that
 * everybody reads the day that was typed.
 *
 * Some such dates were taken over from a meeting or a training with its hour, which then tells the day as
 * well: that is why a day doesn't begin earlier than in the evening of the one before, as it would for Tokyo.
 */
export function dayHere(stored: number): number {
  const begin = dayOf(stored)
  // Typed here, or filled in by a clock: such a moment is midnight nowhere.
  if (begin === stored || stored % quarterHour) return begin
  const named = new Date(stored + earliest)
  return new Date(named.getUTCFullYear(), named.getUTCMonth(), named.getUTCDate()).getTime()
}

/**
 * The server counts the next date from a visit or a meeting and may keep its hour; of a late evening that would be
 * read as the day after.
 */
export const withoutHourOf = (visit: number, next: number): number =>
  next - dayOf(next) === visit - dayOf(visit) ? dayOf(next) : next

/** A date without a time, such as a deadline, counts until its day is over. */
export const isOver = (stored: number): boolean => dayHere(stored) < dayOf(clock.now())

const inUtc = (moment: number): number => {
  const date = new Date(moment)
  return Date.UTC(date.getFullYear(), date.getMonth(), date.getDate())
}

/** For queries: from when to when the dates of some days are stored, wherever they were typed. */
export const firstStored = (first: number): number => inUtc(first) - earliest
export const lastStored = (last: number): number => inUtc(last) + day - earliest - 1
