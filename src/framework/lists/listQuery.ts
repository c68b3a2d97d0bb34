import type { EntityQuery, ReportQuery } from '@/core/records/types'

/** A value that a list can be narrowed to. */
export interface FilterChoice {
  /** A key or a text. */
  name: string
  query: EntityQuery
}

/** Narrows a list; the user sees it as a chip. */
export interface ListFilter {
  /** What it is about, as a key or as text. */
  chart: string
  /** The chosen value, likewise. */
  name: string
  query: EntityQuery
  /** The values that it can be switched to, its own among them. */
  options?: readonly FilterChoice[]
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

export const hasFields = <Query extends object>(query: Query | undefined): query is Query =>
  Object.keys(query ?? {}).length > 0

/** Each filter that is shown counts: of two ranges, what both have in common. */
function withinRanges(query: Record<string, unknown>, filter: Record<string, unknown>): EntityQuery {
  const fields = Object.entries(filter).map(([field, value]) => {
    const known = query[field]
    const isEnd = /(From|To)$/.test(field) && typeof value === 'number' && typeof known === 'number'
    return [field, isEnd ? Math[field.endsWith('From') ? 'max' : 'min'](value, known) : value]
  })
  return Object.fromEntries(fields) as EntityQuery
}

/** Of several creators the last one counts; hierarchy groups come together. */
function narrow(query: EntityQuery, chosen: EntityQuery): EntityQuery {
  const filter = withinRanges({ ...query }, { ...chosen })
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
  // The server expects `zoneIds` in every list's query.
  const query = filters.map(({ query }) => query).reduce(narrow, { zoneIds: [], ...rootQuery })
  if (!hasFields(companyQuery)) return { ...query, companyIds: companyId ? [companyId] : chosen }
  return { companyQuery, entityQuery: chosen.length ? { ...query, companyIds: chosen } : query }
}

export const partsOf = ({ companyQuery, entityQuery, ...fields }: ReportQuery) => ({
  companyQuery: companyQuery as EntityQuery | undefined,
  fields: { ...(entityQuery as EntityQuery | undefined), ...fields } as EntityQuery,
})

/** Both ends of a range are about the same. */
const topicOf = (field: string) => field.replace(/(From|To)$/, '')
const topicsOf = (fields: object) => new Set(Object.keys(fields).map(topicOf))

/** Empty lists leave a word to the filters. */
const saidIn = (fields: object) =>
  Object.fromEntries(Object.entries(fields).filter(([, value]) => !Array.isArray(value) || value.length))

/** Whether a saved query, which goes before the filters, leaves nothing to this one. */
export function isOverruled({ query }: ListFilter, saved: ReportQuery): boolean {
  const said = topicsOf(saidIn(partsOf(saved).fields))
  return Object.keys(query).every((field) => said.has(topicOf(field)))
}

/**
 * The query of a list under one that was saved, which goes before it, but not before what the user has narrowed since.
 */
export function layUnder(
  query: EntityQuery | ReportQuery,
  saved: ReportQuery,
  narrowedSince: EntityQuery = {},
): EntityQuery | ReportQuery {
  const own = partsOf(query)
  const { companyQuery = own.companyQuery, fields } = partsOf(saved)
  const newer = topicsOf(narrowedSince)
  const said = Object.fromEntries(
    Object.entries(saidIn(fields)).filter(([field]) => !newer.has(topicOf(field))),
  )
  const isSaid = topicsOf(said)
  const left = Object.entries(own.fields).filter(([field]) => !isSaid.has(topicOf(field)))
  const entityQuery = { ...Object.fromEntries(left), ...said }
  return hasFields(companyQuery) ? { companyQuery, entityQuery } : entityQuery
}
