import { page } from '@/core/page'
import { forgetParams, useState } from '@/framework/router/router'
import { dateFilter, startOf } from './dateFilters'
import type { ListFilter } from './listQuery'

export const thisYear = (): ListFilter =>
  dateFilter({ begin: startOf('thisYear') }, { field: 'creationDate', chart: 'CREATION_DATE' })

/** The filters that the link to this list asks for, if it does; `usual` are those that the list opens with. */
export function filtersOfLink(usual: () => readonly ListFilter[]): readonly ListFilter[] | undefined {
  const { durationScope, createdByUser } = useState().params
  if (!durationScope && !createdByUser) return undefined
  // Asked for once: what the user changes then stays.
  forgetParams('durationScope', 'createdByUser')
  const counted = durationScope === 'CURRENT_YEAR' ? [thisYear()] : []
  const { _id = '', name = '' } = page.user ?? {}
  const own = { chart: 'CREATED_BY', name, query: { createdByActorIds: [_id] } }
  return [...(durationScope ? counted : usual()), ...(createdByUser ? [own] : [])]
}
