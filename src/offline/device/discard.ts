import { recordTypes } from '@/catalog/recordTypes'
import { isRecord } from '@/core/http/calls'
import type { OfflineRequestRecord as Queued } from './database'
import { sealedData } from './healthSeal'
import { changesOf } from './patching'
import {
  changeQueuedRequest,
  createdIds,
  inTurnWith,
  mayHaveArrived,
  mentionsAny,
  removeQueuedRequest,
  unsentWrites,
} from './queue'
import type { Fields } from './requests'

const isAny = (reference: unknown, ids: string[]) =>
  isRecord(reference) && ids.includes(String(reference._id))

/** Records that are nothing without another one: its files, its items and the entries of its history. */
const isPart = ({ entityPath }: Queued) =>
  entityPath === 'resource' ||
  entityPath === 'entity-history' ||
  recordTypes.some(({ path, itemOf }) => path === entityPath && itemOf)

const isAbout = (write: Queued, ids: string[]) => {
  const changes = changesOf(write)
  return changes.length > 0 && changes.every(({ id }) => ids.includes(id))
}

function hangsOn(write: Queued, ids: string[]): boolean {
  if (!mentionsAny(write, ids)) return false
  if (mentionsAny({ ...write, data: null }, ids) || isAbout(write, ids)) return true
  const { ownerEntityRefs: owners } = (isRecord(write.data) ? write.data : {}) as {
    ownerEntityRefs?: Fields[]
  }
  return isPart(write) && (!owners || owners.every((owner) => isAny(owner, ids)))
}

/** The later writes that make no sense once these are discarded. */
export function hangingOn(discarded: Queued[], writes: Queued[]): Queued[] {
  const gone = discarded.flatMap(createdIds)
  const ids = discarded.map(({ id }) => id)
  return writes.filter((one) => {
    const isGone = one.id > Math.min(...ids) && !ids.includes(one.id) && hangsOn(one, gone)
    if (isGone) gone.push(...createdIds(one))
    return isGone
  })
}

function withoutReferences(data: unknown, ids: string[]): unknown {
  if (Array.isArray(data))
    return data.filter((one) => !isAny(one, ids)).map((one) => withoutReferences(one, ids))
  if (!isRecord(data)) return data
  const fields = Object.entries(data).filter(([, value]) => !isAny(value, ids))
  return Object.fromEntries(fields.map(([name, value]) => [name, withoutReferences(value, ids)]))
}

/**
 * Takes a user's writes out of the queue with all that hangs on them. Other records lose their references to these.
 * Answers with those that the server has not taken meanwhile; with nothing, and does nothing, if it may have one that
 * it could not have when they were chosen.
 */
export const discardWrites = (chosen: Queued[]): Promise<Queued[] | undefined> =>
  inTurnWith(
    chosen.map(({ id }) => id),
    () => discardNow(chosen),
  )

async function discardNow(chosen: Queued[]): Promise<Queued[] | undefined> {
  const writes = await unsentWrites(chosen[0]?.account)
  const discarded = writes.filter((write) => chosen.some(({ id }) => id === write.id))
  if (discarded.some(mayHaveArrived) && !chosen.some(mayHaveArrived)) return undefined
  const going = [...discarded, ...hangingOn(discarded, writes)].toSorted((one, other) => one.id - other.id)
  const ids = going.flatMap(createdIds)
  for (const one of writes) {
    if (one.upload || !mentionsAny(one, ids) || going.some(({ id }) => id === one.id)) continue
    const data = withoutReferences(one.data, ids)
    await changeQueuedRequest(one.id, { data: await sealedData(one.url, data) })
  }
  // The record itself goes last: what is left when the page is closed meanwhile still waits for it.
  for (const { id } of going.toReversed()) await removeQueuedRequest(id)
  return discarded
}
