import dayjs, { type ManipulateType } from 'dayjs'
import { dayHere, firstStored, lastStored } from '@/core/days'
import { longDate } from '@/core/i18n/dates'
import { queryOf } from '@/core/records/entityQuery'
import { clock } from '@/ui/clock'
import { t } from '@/ui/translate'
import { buildDateRangeQueryKeys, commonDates, getDateFilterLabelKey } from './listDateFilterFields'
import type { ListFilter } from './listQuery'
import type { ListSettings } from './listSettings'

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

/** The dates of its records that a list is narrowed by. */
export type DateSettings = Partial<
  Pick<ListSettings, 'dateQueryField' | 'availableDateFields' | 'dateFilterLabelKey'>
>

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

/** The periods that a query asks for. */
export function periodsIn(
  query: object,
  { dateQueryField, availableDateFields = [], dateFilterLabelKey }: DateSettings,
): ListFilter[] {
  const values = query as Record<string, number | string | undefined>
  const dayAt = (word: string) => values[word] && dayHere(Number(new Date(values[word])))
  const own = availableDateFields.map(({ queryField }) => queryField)
  const fields = new Set([...commonDates, ...own, dateQueryField])
  return [...fields].flatMap((field) => {
    const { from, to } = buildDateRangeQueryKeys(field)
    const begin = dayAt(from)
    const chart = getDateFilterLabelKey(field, availableDateFields, dateFilterLabelKey)
    return begin ? dateFilter({ begin, end: dayAt(to) || undefined }, { field, chart }) : []
  })
}

/** The chip that a list opens with, where it names the month in full. */
export function laterThan(since: Since, field: string): ListFilter {
  const begin = startOf(since)
  return {
    chart: 'LIST.GENERAL.DATE',
    name: `${longDate(begin)} ${t('LIST.GENERAL.AND_LATER')}`,
    query: queryOf({ [buildDateRangeQueryKeys(field).from]: begin }),
  }
}
