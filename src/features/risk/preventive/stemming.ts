import type { EntityReference, TulanRecord } from '@/core/records/types'

type Stemming = Pick<TulanRecord, 'stemmingEntityRefs'>
type Given = Partial<EntityReference> | null | undefined

/**
 * Joins references in their order, each once; one to a record that has no id yet is left out.
 *
 * @example const owners = uniqueRefs(ncr.stemmingEntityRefs, createReference(ncr, 'NCR'))
 */
export function uniqueRefs(...given: (Given | readonly Given[])[]): EntityReference[] {
  const byId = new Map<string, EntityReference>()
  for (const reference of given.flat())
    if (reference?._id && !byId.has(reference._id)) byId.set(reference._id, reference as EntityReference)
  return [...byId.values()]
}

/**
 * Appends to a record's `stemmingEntityRefs` what is not among them yet. Nothing is saved.
 *
 * @example addStemming(incident, preventiveRef(action))
 */
export function addStemming(record: Stemming, ...references: Given[]): void {
  record.stemmingEntityRefs = uniqueRefs(record.stemmingEntityRefs, references)
}

/** Takes the references with these ids out of a record's `stemmingEntityRefs`. Nothing is saved. */
export function removeStemming(record: Stemming, ...ids: (string | undefined)[]): void {
  record.stemmingEntityRefs = (record.stemmingEntityRefs ?? []).filter(({ _id }) => !ids.includes(_id))
}

/**
 * The stemming references of one kind of record, which may be written as a code, an alias or a class.
 *
 * @example stemmingOfType(ncr, preventiveTypes)
 */
export const stemmingOfType = (record: Stemming, types: readonly string[]): EntityReference[] =>
  (record.stemmingEntityRefs ?? []).filter(({ type }) => !!type && types.includes(type))
