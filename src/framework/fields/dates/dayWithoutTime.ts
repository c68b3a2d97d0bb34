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

/** The first and the last minute of a day stand where nobody typed a time. */
function hasTime(moment: number): boolean {
  const time = new Date(moment)
  return ![0, 24 * 60 - 1].includes(60 * time.getHours() + time.getMinutes())
}

/** The moment that a date without a time stands for. It keeps the time that the field had. */
export function momentOn(
  day: number,
  former: number | null | undefined,
  { period, first = -Infinity, last = Infinity }: DayRules = {},
): number {
  const at = (time: keyof typeof times) => new Date(day).setHours(times[time][0], times[time][1])
  // What begins on that day doesn't end in the same moment, but with the day.
  const hasBegun = first > day
  const usual = at(period ?? (hasBegun ? 'end' : 'work'))
  const wanted = former && hasTime(former) ? atTimeOf(former, day) : usual
  const isAllowed = (moment: number) => (hasBegun ? moment > first : moment >= first) && moment <= last
  return [wanted, usual, at('end'), atTimeOf(last, day)].find(isAllowed) ?? wanted
}
