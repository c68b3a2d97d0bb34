import dayjs, { type Dayjs } from 'dayjs'
import { clock } from '@/ui/clock'

/** What people ask for most: the first and the last day of each period, by its label. */
export const periods: Record<string, () => [Dayjs, Dayjs]> = {
  'TABLE.PERIOD.LAST_7_DAYS': () => [dayjs(clock.now()).subtract(6, 'day'), dayjs(clock.now())],
  'TABLE.PERIOD.LAST_30_DAYS': () => [dayjs(clock.now()).subtract(29, 'day'), dayjs(clock.now())],
  'TABLE.PERIOD.THIS_MONTH': () => whole('month'),
  'TABLE.PERIOD.LAST_MONTH': () => whole('month', 1),
  'TABLE.PERIOD.THIS_YEAR': () => whole('year'),
  'TABLE.PERIOD.LAST_YEAR': () => whole('year', 1),
}

function whole(unit: 'month' | 'year', ago = 0): [Dayjs, Dayjs] {
  const day = dayjs(clock.now()).subtract(ago, unit)
  return [day.startOf(unit), day.endOf(unit)]
}
