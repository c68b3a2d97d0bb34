/** How often a check comes, as the user puts it together. */
export interface Schedule {
  frequency?: 'EVERYDAY' | 'WEEKLY' | 'MONTHLY' | 'MONTH_SPECIFIC' | 'MONTH_ONCE'
  /** Days of the week; 1 is Sunday. */
  days?: number[] | null
  /** 1 is January. */
  months?: number[] | null
  /** Once in so many months, of which this is the first. */
  step?: number
  firstMonth?: number | null
  /** Which of the month's weeks; "L" is the last. */
  week?: string | null
  day?: number | null
}

export const startSchedule = (): Schedule => ({ step: 3, firstMonth: 1, week: '1', day: 2 })

/** The months from the first one on, in steps. */
export const monthsEvery = (step: number, first: number): number[] =>
  Array.from({ length: 12 / step }, (_, index) => first + index * step)

const sorted = (numbers: readonly number[]) => numbers.toSorted((one, other) => one - other).join()

/**
 * The schedule as the server reads it: seconds, minutes, hours, day of the month, months and day of the week
 * ("2#1" is the first Monday, "2L" the last). Empty while something is missing.
 */
export function cronExpressionOf(schedule: Schedule): string {
  const { frequency, days, months, step, firstMonth, week, day } = schedule
  if (frequency === 'EVERYDAY') return '0 0 10 * * ?'
  if (frequency === 'WEEKLY') return days?.length ? `0 0 10 ? * ${sorted(days)}` : ''
  const chosenMonths = {
    MONTHLY: '*',
    MONTH_SPECIFIC: sorted(months ?? []),
    MONTH_ONCE: step && firstMonth ? monthsEvery(step, firstMonth).join() : '',
  }[frequency ?? 'MONTH_SPECIFIC']
  if (!chosenMonths || !week || !day) return ''
  return `0 0 10 ? ${chosenMonths} ${day}${week === 'L' ? 'L' : `#${week}`}`
}
