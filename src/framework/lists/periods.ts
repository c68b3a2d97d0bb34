import dayjs from 'dayjs'
import { clock } from '@/ui/clock'
import type { DateRange } from './dateFilters'

/** From the beginning of the first day to the end of the last. */
export const wholeDays = (first: dayjs.ConfigType, last = first): Required<DateRange> => ({
  begin: dayjs(first).startOf('day').valueOf(),
  end: dayjs(last).endOf('day').valueOf(),
})

const lastDays = (count: number) => {
  const today = dayjs(clock.now())
  return wholeDays(today.subtract(count - 1, 'day'), today)
}

function whole(unit: 'month' | 'year', ago = 0) {
  const day = dayjs(clock.now()).subtract(ago, unit)
  return wholeDays(day.startOf(unit), day.endOf(unit))
}

/** What people ask for most, by its label. */
export const periods: Record<string, () => Required<DateRange>> = {
  'TABLE.PERIOD.LAST_7_DAYS': () => lastDays(7),
  'TABLE.PERIOD.LAST_30_DAYS': () => lastDays(30),
  'TABLE.PERIOD.THIS_MONTH': () => whole('month'),
  'TABLE.PERIOD.LAST_MONTH': () => whole('month', 1),
  'TABLE.PERIOD.THIS_YEAR': () => whole('year'),
  'TABLE.PERIOD.LAST_YEAR': () => whole('year', 1),
}
