/*
 * Reduces records to the references that other records store, and turns lists of records into
 * arrays or maps of ids. The list functions treat a missing list as an empty one.
 */
import type { EntityReference, TulanRecord } from './types'

/** A record, or another reference. */
type Referred = Partial<EntityReference> & { _class?: string }
type Identified = Pick<TulanRecord, '_id'>

/**
 * Copied only when filled, so an empty text leaves no field. A parent id is not among them: it
 * comes from the argument alone.
 */
const copied = ['aliasName', 'chooseWithListDescription', 'uniqueName', 'internalUniqueName'] as const

/**
 * A record that is surely there gives a reference that is never null, which spares callers a
 * check.
 */
interface CreateReference {
  (record: Referred, type?: string, parentId?: string): EntityReference
  (record: Referred | null | undefined, type?: string, parentId?: string): EntityReference | null
}

/**
 * What another record keeps of this one. Its type is the given one, else the record's own.
 *
 * @example incident.companyRef = createReference(company, 'COMPANY')
 */
export const createReference = ((record, type, parentId) => {
  if (!record) return null
  const { _id, name } = record
  const reference: EntityReference = { type: type || record._class || record.type, _id: _id!, name }
  for (const field of copied) if (record[field]) reference[field] = record[field]
  if (parentId) reference.parentId = parentId
  return reference
}) as CreateReference

/**
 * The arrow matters: passed bare, `createReference` would get the index as its type.
 */
export const createReferencesFromArray = (
  records: readonly Referred[] | undefined,
  type?: string,
): EntityReference[] => (records ?? []).map((record) => createReference(record, type))

export const createIdArrayFromEntityArray = (records?: readonly Identified[]): string[] =>
  (records ?? []).map(({ _id }) => _id!)

/**
 * Of two records with one id, the later stays.
 */
export const createIdMapFromEntityArray = <Kind extends Identified>(
  records?: readonly Kind[],
): Record<string, Kind> => Object.fromEntries((records ?? []).map((record) => [record._id, record]))
