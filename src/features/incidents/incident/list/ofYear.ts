import dayjs from 'dayjs'
import type { EntityQuery } from '@/core/records/types'
import { type ListQuery, whole } from '@/framework/downloads/queries'

/** What a list of incidents asks for, but all of one year, whatever dates the list is narrowed to. */
export function ofYear(listQuery: ListQuery, year: number): ListQuery {
  const first = dayjs(new Date(year, 0, 1))
  const dates = { dateFrom: first.valueOf(), dateTo: first.endOf('year').valueOf(), ...whole }
  const { entityQuery } = listQuery
  return entityQuery
    ? { ...listQuery, entityQuery: { ...(entityQuery as EntityQuery), ...dates } }
    : { ...listQuery, ...dates }
}
