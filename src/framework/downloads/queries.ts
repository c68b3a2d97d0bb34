import { pageContext } from '@/core/context'
import { entityService } from '@/core/records/entityService'
import { type EntityQuery, queryOf } from '@/core/records/entityQuery'
import type { ReportQuery } from '@/core/records/types'

export type ListQuery = EntityQuery | ReportQuery

/** Words that go into the address too, and what the file is like. */
export interface DownloadQuery extends Omit<EntityQuery, 'entityQuery'> {
  entityQuery?: EntityQuery
  withPhoto?: boolean
  labelPresetCode?: string
  labelWidthMm?: number
  labelHeightMm?: number
}

export interface ExportedList {
  /** Address of the records, such as "incident" or "healthcare/examination-referral". */
  path: string
  /** What they were listed by. The last query of the address unless given; null leaves `query` alone. */
  listQuery?: ListQuery | null
  /** Of those, the ones that a search has left. */
  foundIds?: string[]
  query?: DownloadQuery
}

/** Every record of a query, and not a page of it. */
export const whole = { pageSize: -1, notPaged: true }

function listQueryOf({ path, listQuery, foundIds: ids }: ExportedList): ListQuery | null | undefined {
  const listed: ListQuery | null | undefined =
    listQuery === undefined ? entityService.getLastQueryForAddress(path) : listQuery
  if (!ids) return listed
  const entityQuery = listed?.entityQuery as EntityQuery | undefined
  return entityQuery ? { ...listed, entityQuery: { ...entityQuery, ids } } : { ...listed, ids }
}

/** A report query has it beside what it says of the companies. */
const entityQueryOf = (query: ListQuery = {}): EntityQuery => (query.entityQuery ?? query) as EntityQuery

/** What the server is asked to export. */
export function exportBody(list: ExportedList): ReportQuery {
  const listed = listQueryOf(list)
  const entityQuery = { ...entityQueryOf(listed ?? list.query), ...whole }
  // The address says the same: it has the query without the list's.
  return { ...listed, ...list.query, entityQuery, ...whole }
}

/** What the server is asked to measure, and to export in parts. */
export function checkBody(list: ExportedList): ReportQuery {
  const listed = listQueryOf(list)
  const { company } = pageContext
  // A list says itself whose records it has.
  const context = company ? { companyIds: [company._id!] } : {}
  const entityQuery = queryOf({ ...(listed ? entityQueryOf(listed) : context), ...list.query, ...whole })
  return { entityQuery, companyQuery: listed?.companyQuery as EntityQuery | undefined }
}
