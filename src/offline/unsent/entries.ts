import { recordTypes } from '@/catalog/recordTypes'
import { fullClassName } from '@/catalog/recordTypes/recordType'
import { isRecord } from '@/core/http/calls'
import type { EntityReference } from '@/core/records/types'
import type { OfflineRequestRecord as Queued } from '../device/database'
import { changesOf, queuedRecord } from '../device/patching'
import { createdIds } from '../device/queue'
import { isRecordId, targetOf } from '../device/requests'

/** What the user has entered in one record: its own writes and those of its items, files and notes. */
export interface Entry {
  /** Of the record. */
  id: string
  writes: Queued[]
  /** The first write of the record itself. */
  own?: Queued
  /** How its parts refer to it. */
  owner?: EntityReference
}

/** The record that an item, a file or a note belongs to. */
function ownerOf(write: Queued): EntityReference | undefined {
  const record = queuedRecord(write)
  if (write.entityPath === 'resource') return (record.ownerEntityRefs as EntityReference[] | undefined)?.[0]
  if (write.entityPath === 'entity-history') return record.entityRef as EntityReference | undefined
  const itemOf = recordTypes.find(({ path }) => path === write.entityPath)?.itemOf
  return Object.values(record)
    .flat()
    .find(
      (value): value is EntityReference =>
        !!itemOf && isRecord(value) && value.type === fullClassName(itemOf),
    )
}

const recordIdOf = (write: Queued): string =>
  changesOf(write)[0]?.id ?? targetOf(write.url)?.rest.find(isRecordId) ?? write.entityId

/** A state of the record that was set aside stands alone: the user may want it without a newer one, or only that. */
function joins(write: Queued, { id, own }: Entry): boolean {
  return !own || createdIds(own).includes(id) || !(own.problem || write.problem)
}

/** Queued writes as the entries that the user knows, oldest first. */
export function entriesOf(writes: readonly Queued[]): Entry[] {
  const ownersOfItems = new Map<string, EntityReference>()
  for (const write of writes) {
    const owner = write.entityPath === 'resource' ? undefined : ownerOf(write)
    if (owner) for (const { id } of changesOf(write)) ownersOfItems.set(id, owner)
  }

  const entries: Entry[] = []
  for (const write of writes) {
    const direct = ownerOf(write)
    // A photo of an answer belongs to the inspection.
    const owner = direct && (ownersOfItems.get(direct._id) ?? direct)
    const id = owner?._id ?? recordIdOf(write)
    let entry = entries.findLast((one) => one.id === id && (owner || joins(write, one)))
    if (!entry) entries.push((entry = { id, writes: [] }))
    entry.writes.push(write)
    if (owner) entry.owner ??= owner
    else entry.own ??= write
  }
  return entries
}
