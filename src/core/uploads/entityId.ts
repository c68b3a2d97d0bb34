/*
 * Finds the id under which an upload is filed, taking the first non-empty one that the described
 * objects yield in the given order.
 */
import { isRecord } from '@/core/http/calls'

type Fields = Record<string, unknown>

const idOf = (reference: unknown): unknown => (isRecord(reference) ? reference._id : undefined)

function ownId(record: Fields): unknown {
  const owners = Array.isArray(record.ownerEntityRefs) ? record.ownerEntityRefs : []
  const related = idOf(owners[0]) || idOf(record.ownerEntityRef) || idOf(record.parentRef)
  const isFile = String(record._class ?? '').includes('BinaryResource')
  // `{ _id: 'own', parentRef: { _id: 'parent' } }` gives `parent`, while a file with both `_id`
  // and `ownerId` gives its `_id`.
  return isFile ? record._id || record.ownerId || related : related || record.ownerId || record._id
}

/** The record that an upload belongs to, as the offline device files it. */
export function entityIdOf(...described: readonly unknown[]): string | undefined {
  const id = described.filter(isRecord).map(ownId).find(Boolean)
  return id ? String(id) : undefined
}
