import type { EntityQuery, ReportQuery } from '@/core/records/types'

/** Narrows a list; the user sees it as a chip. */
export interface ListFilter {
  /** What it is about, as a key or as text. */
  chart: string
  /** The chosen value, likewise. */
  name: string
  query: EntityQuery
  /** Asked before the user takes the chip away; it stays unless the answer is true. */
  postCancelFunction?(): boolean
}

export interface QueryParts {
  rootQuery?: EntityQuery
  companyQuery?: EntityQuery
  filters: readonly ListFilter[]
  /** The company whose list it is. */
  companyId?: string
}

export const hasFields = (query: object | undefined): boolean => Object.keys(query ?? {}).length > 0

/** Of several creators the last one counts; hierarchy groups come together. */
function narrow(query: EntityQuery, filter: EntityQuery): EntityQuery {
  const { createdByActorIds, hierarchyGroupIds } = filter
  if (createdByActorIds && query.createdByActorIds?.length) return { ...query, createdByActorIds }
  const groups = query.hierarchyGroupIds
  if (!Array.isArray(hierarchyGroupIds) || !Array.isArray(groups)) return { ...query, ...filter }
  return { ...query, ...filter, hierarchyGroupIds: [...hierarchyGroupIds, ...groups] }
}

/** The query of a list; with a company query the two stand beside each other. */
export function buildListQuery({
  rootQuery,
  companyQuery,
  filters,
  companyId,
}: QueryParts): EntityQuery | ReportQuery {
  const chosen = filters.flatMap(({ query }) => query.companyIds ?? [])
  const query = filters.map(({ query }) => query).reduce(narrow, { zoneIds: [], ...rootQuery })
  if (!hasFields(companyQuery)) return { ...query, companyIds: companyId ? [companyId, ...chosen] : chosen }
  return { companyQuery, entityQuery: chosen.length ? { ...query, companyIds: chosen } : query }
}
