import { isRecord } from '@/core/http/calls'
import { newRecordId } from '@/core/recordId'
import { stateBefore } from '@/core/records/changedFrom'
import { getCachedQueryResponse, listedRecord } from './answers'
import { type OfflineRequestRecord, withDatabase } from './database'
import { sealedWrite } from './healthSeal'
import { safeClone } from './keys'
import { changesOf, queuedRecord } from './patching'
import { announce, getQueuedRequests, idsOf, runningSaves, type Write } from './queue'
import { type Fields, headerOf, recordRead, targetOf } from './requests'

const contentOf = ({ method, url, data, upload }: Write) =>
  JSON.stringify([method, url, data, upload?.fileName, upload?.size ?? upload?.file.size])

/** The records as they were when the user changed them: on the open page, or else as the device has shown them. */
async function statesBefore(write: Write, account: string): Promise<Record<string, Fields>> {
  const target = targetOf(write.url)
  if (!target || target.entityPath === 'resource' || write.method === 'DELETE') return {}
  const states = changesOf(write).map(async ({ id }) => {
    const known =
      safeClone(stateBefore(id)) ??
      (await getCachedQueryResponse(recordRead(target, id), account)) ??
      (await listedRecord(target, id, account))
    if (!isRecord(known)) return []
    const { _queued, _queuedAt, ...state } = known
    return [[id, state]]
  })
  return Object.fromEntries((await Promise.all(states)).flat())
}

async function recordOf(write: Write, account: string): Promise<Omit<OfflineRequestRecord, 'id'>> {
  const { method, url, headers, upload } = write
  const data = safeClone(write.data ?? {})
  if (data === null) throw new TypeError('The write has no JSON form')
  const ownId = isRecord(data) ? data._id : undefined
  const before = safeClone(write.before) ?? (await statesBefore({ ...write, data }, account))
  return {
    method,
    url,
    headers: { ...headers },
    data,
    entityId: String(headerOf(headers, 'X-Entity-Id') ?? ownId ?? changesOf(write)[0]?.id ?? newRecordId()),
    entityPath: targetOf(url)?.entityPath ?? null,
    timestamp: Date.now(),
    account,
    ...(Object.keys(before).length && { before }),
    ...(upload && { upload: { ...upload, fields: safeClone(upload.fields) ?? {} } }),
  }
}

/** Keeps a write for later and answers in the server's place. Rejects unless the device has stored it. */
export async function enqueueOfflineRequest(
  write: Write,
  account: string,
  { mayBeStored }: { mayBeStored: boolean },
): Promise<Fields> {
  const record = { ...(await recordOf(write, account)), mayBeStored } as OfflineRequestRecord
  // Sealing copies a chosen file, which only points to one on the disk that the camera may remove.
  const kept = await sealedWrite(record)
  // A transaction doesn't wait until they are opened.
  const readable = new Map((await getQueuedRequests()).map((one) => [one.id, one]))
  const saves = await runningSaves()
  await withDatabase(async (database) => {
    const { store, done } = database.transaction('requests', 'readwrite', { durability: 'strict' })
    const ids = new Set(idsOf(record))
    const writes = (await store.getAll()).map((one) => readable.get(one.id) ?? one)
    const held = writes.find((one) => saves.has(one.heldBy) && isSameWrite(one, record))
    const queued = writes.filter((one) => !saves.has(one.heldBy) && one.account === account)
    const last = queued.findLast((one) => idsOf(one).some((id) => ids.has(id)))
    // A worker that is stopped before it answers leaves the page to queue the same write.
    const isKnown = last && !last.problem && contentOf(last) === contentOf(record)
    await Promise.all([held ? store.put({ ...kept, id: held.id }) : isKnown || store.add(kept), done])
  })
  announce()
  return { ...queuedRecord(record), ...(write.method === 'DELETE' && { removed: true }) }
}

const isSameWrite = (one: OfflineRequestRecord, { method, url, entityId, account }: OfflineRequestRecord) =>
  one.method === method && one.url === url && one.entityId === entityId && one.account === account

async function dropHeld(heldBy: string): Promise<void> {
  await withDatabase(async (database) => {
    const { store, done } = database.transaction('requests', 'readwrite')
    const held = (await store.getAll()).filter((one) => one.heldBy === heldBy)
    await Promise.all([...held.map(({ id }) => store.delete(id)), done])
  })
}

/**
 * Keeps what a running save is going to send, in this order. If the page is closed before the save has `ended`, all of
 * it is queued; otherwise the save has sent or queued it itself.
 */
export async function holdForSave(writes: Write[], account: string, ended: Promise<unknown>): Promise<void> {
  const { locks } = navigator
  // Nothing else tells whether a page is still open.
  if (!locks) return
  const heldBy = `tulan-save ${newRecordId()}`
  const sealed = writes.map(async (write) =>
    sealedWrite({ ...(await recordOf(write, account)), mayBeStored: true, heldBy } as OfflineRequestRecord),
  )
  const all = await Promise.all(sealed)
  await new Promise<void>((resolve, reject) => {
    async function hold(): Promise<void> {
      await withDatabase(async (database) => {
        const { store, done } = database.transaction('requests', 'readwrite', { durability: 'strict' })
        await Promise.all([...all.map((one) => store.add(one)), done])
      })
      resolve()
      await ended
      await dropHeld(heldBy)
    }
    locks.request(heldBy, hold).catch(reject)
  })
}
