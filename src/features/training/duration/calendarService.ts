/** The working day that a session's end is counted with; hours of the day in local time. */
export interface WorkingHours {
  startHour: number
  endHour: number
  /** Minutes. */
  lunchBreak: number
  lunchStart: number
  lunchEnd: number
  dailyWorkMinutes: number
}

const defaultHours: Readonly<WorkingHours> = Object.freeze({
  startHour: 9,
  endHour: 18,
  lunchBreak: 60,
  lunchStart: 12,
  lunchEnd: 13,
  dailyWorkMinutes: 480,
})

/** A Saturday or Sunday on which people are trained has so many hours, without lunch. */
const weekendHours = 8
const minute = 60_000

const minuteOfDay = (date: Date) => date.getHours() * 60 + date.getMinutes()

const atHour = (date: number | Date, hour: number, days = 0): Date => {
  const moved = new Date(date)
  moved.setDate(moved.getDate() + days)
  moved.setHours(hour, 0, 0, 0)
  return moved
}

function isWeekend(date?: number | Date | null): boolean {
  return !!date && [0, 6].includes(new Date(date).getDay())
}

const shouldIncludeWeekends = (start?: number | null, end?: number | null): boolean =>
  !!start && (isWeekend(start) || isWeekend(end))

function getNextWorkingDay(date: Date, hours: WorkingHours, withWeekends: boolean): Date {
  const next = atHour(date, hours.startHour, 1)
  return !withWeekends && isWeekend(next) ? getNextWorkingDay(next, hours, withWeekends) : next
}

function getRemainingMinutesInDay(date: Date, hours: WorkingHours, withWeekends: boolean): number {
  const now = minuteOfDay(date)
  const start = hours.startHour * 60
  const end = hours.endHour * 60
  if (withWeekends && isWeekend(date)) {
    const length = weekendHours * 60
    return Math.min(length, Math.max(0, start + length - now))
  }
  if (now < start || now >= end) return 0
  const beforeLunch = Math.max(0, hours.lunchStart * 60 - now)
  return Math.max(0, beforeLunch + end - Math.max(now, hours.lunchEnd * 60))
}

/** The day must have so many minutes left. A break begins at once: nothing ends at noon. */
function addMinutesToWorkingDay(
  date: Date,
  minutes: number,
  hours: WorkingHours,
  withWeekends: boolean,
): Date {
  const now = minuteOfDay(date)
  const [lunchStart, lunchEnd] = [hours.lunchStart * 60, hours.lunchEnd * 60]
  let end = now + minutes
  if (!withWeekends || !isWeekend(date)) {
    if (now >= lunchStart && now < lunchEnd) end = lunchEnd + minutes
    else if (now < lunchStart && end >= lunchStart) end += hours.lunchBreak
  }
  const moved = new Date(date)
  moved.setHours(Math.floor(end / 60), Math.floor(end % 60), 0, 0)
  return moved
}

function firstWorkingMoment(start: number, hours: WorkingHours, withWeekends: boolean): Date {
  const date = new Date(start)
  const hour = date.getHours()
  if (hour < hours.startHour) return atHour(date, hours.startHour)
  const endHour = withWeekends ? hours.startHour + weekendHours : hours.endHour
  return hour >= endHour ? getNextWorkingDay(date, hours, withWeekends) : date
}

function calculateEndDateWithWorkingHours(
  start: number | null | undefined,
  minutes: number | null | undefined,
  hours: WorkingHours,
): number | undefined {
  if (!start || !minutes || minutes < 10) return undefined
  const withWeekends = isWeekend(start)
  let date = firstWorkingMoment(start, hours, withWeekends)
  let left = minutes
  for (;;) {
    const today = getRemainingMinutesInDay(date, hours, withWeekends)
    if (today >= left) return addMinutesToWorkingDay(date, left, hours, withWeekends).getTime()
    left -= today
    date = getNextWorkingDay(date, hours, withWeekends)
  }
}

function calculateWorkingMinutesBetweenDates(
  start: number | null | undefined,
  end: number | null | undefined,
  hours: WorkingHours,
): number {
  if (!start || !end || end <= start) return 0
  const withWeekends = shouldIncludeWeekends(start, end)
  const overlap = (from: Date, to: Date) =>
    Math.max(0, Math.min(end, to.getTime()) - Math.max(start, from.getTime()))

  let sum = 0
  for (let day = atHour(start, 0); day.getTime() <= end; day = atHour(day, 0, 1)) {
    const isFree = isWeekend(day)
    if (isFree && !withWeekends) continue
    const from = atHour(day, hours.startHour)
    const to = atHour(day, isFree ? hours.startHour + weekendHours : hours.endHour)
    sum += overlap(from, to)
    // Who begins at night may be gone by noon.
    const lunchEnd = Math.min(hours.lunchEnd, hours.endHour)
    if (!isFree) sum -= overlap(atHour(day, hours.lunchStart), atHour(day, lunchEnd))
  }
  return Math.round(sum / minute)
}

/**
 * Counts working time for training sessions. A weekend is working time only for a session that begins or
 * ends on one. Dates are milliseconds since 1970.
 *
 * @example calendarService.calculateEndDateWithWorkingHours(session.dueDate, 480, hours)
 */
export const calendarService = {
  createDefaultWorkingHours: (): WorkingHours => ({ ...defaultHours }),
  isWeekend,
  shouldIncludeWeekends,
  getNextWorkingDay,
  getRemainingMinutesInDay,
  addMinutesToWorkingDay,

  /** So many working minutes after the start; nothing for less than ten. */
  calculateEndDateWithWorkingHours,
  calculateWorkingMinutesBetweenDates,

  /** A session takes an hour at least. */
  getMinEndDateTimestamp(
    start: number | null | undefined,
    minutes: number | null | undefined,
    hours: WorkingHours,
  ): number | undefined {
    if (!start) return undefined
    return calculateEndDateWithWorkingHours(start, Math.max(60, minutes || 0), hours) ?? start
  },

  /** Who begins before nine works nine hours from then on, on all days. */
  adjustWorkingHoursWindowForEarlyStart(hours: WorkingHours, start: number | null | undefined): void {
    const hour = start ? new Date(start).getHours() : defaultHours.startHour
    if (hour >= defaultHours.startHour) return
    hours.startHour = hour
    hours.endHour = hour + 9
  },
}
