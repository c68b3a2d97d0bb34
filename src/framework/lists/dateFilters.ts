import dayjs, { type ManipulateType } from 'dayjs'
import { firstStored, lastStored } from '@/core/days'
import { queryOf } from '@/core/records/entityQuery'
import { clock } from '@/ui/clock'
import { t } from '@/ui/translate'
import { buildDateRangeQueryKeys } from './listDateFilterFields'
import type { ListFilter } from './listQuery'

/** In milliseconds since 1970, both included; open without an end. */
export interface DateRange {
  begin: number
  end?: number
}

/** How far back a list goes; its first day counts as a whole. */
export type Since = { [Unit in 'weeks' | 'months' | 'years']?: number } | 'thisYear'

interface Dated {
  /** The date of the records that counts. */
  field?: string
  /** Key of its label. */
  chart: string
  /** Entered without a time. */
  isDay?: boolean
}

const day = (moment: number): string => dayjs(moment).format('D MMM YYYY')

export function startOf(since: Since): number {
  const today = dayjs(clock.now()).startOf('day')
  if (since === 'thisYear') return today.startOf('year').valueOf()
  const units = Object.entries(since) as [ManipulateType, number][]
  return units.reduce((date, [unit, count]) => date.subtract(count, unit), today).valueOf()
}

export function dateFilter({ begin, end }: DateRange, { field, chart, isDay }: Dated): ListFilter {
  const { from, to } = buildDateRangeQueryKeys(field)
  const first = isDay ? firstStored(begin) : begin
  if (end === undefined)
    return { chart, name: `${day(begin)} ${t('LIST.GENERAL.AND_LATER')}`, query: queryOf({ [from]: first }) }
  const last = isDay ? lastStored(end) : end
  return { chart, name: `${day(begin)} - ${day(end)}`, query: queryOf({ [from]: first, [to]: last }) }
}

/** The chip that a list opens with, where it names the month in full. */
export function laterThan(since: Since, field: string): ListFilter {
  const begin = dayjs(startOf(since))
  const month = t(`DIRECTIVE.CRON.MONTHS.${begin.month() + 1}`)
  return {
    chart: 'LIST.GENERAL.DATE',
    name: `${begin.date()} ${month} ${begin.year()} ${t('LIST.GENERAL.AND_LATER')}`,
    query: queryOf({ [buildDateRangeQueryKeys(field).from]: begin.valueOf() }),
  }
}
