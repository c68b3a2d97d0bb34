import { createReference } from '@/core/records/references'
import type { EntityReference, TulanRecord } from '@/core/records/types'

/** Those that are referred to, in their own order. */
export function referredTo<Kind extends TulanRecord>(
  records: readonly Kind[],
  references: readonly EntityReference[] = [],
): Kind[] {
  const ids = new Set(references.map(({ _id }) => _id))
  return records.filter(({ _id }) => ids.has(_id!))
}

/** The references after the user has chosen among the records; one to a record that is gone stays. */
export function referencesTo(
  chosen: readonly TulanRecord[],
  records: readonly TulanRecord[],
  before: readonly EntityReference[] = [],
): EntityReference[] {
  const offered = new Set(records.map(({ _id }) => _id))
  const wanted = new Set(chosen.map(({ _id }) => _id))
  const known = new Set(before.map(({ _id }) => _id))
  return [
    ...before.filter(({ _id }) => wanted.has(_id) || !offered.has(_id)),
    ...chosen.filter(({ _id }) => !known.has(_id!)).map((record) => createReference(record)),
  ]
}
