import { isQueueable, isRecord, isRecordWrite } from '@/core/http/calls'
import { isRepeatable } from '@/core/http/repeatable'
import type { Method } from '@/core/http/types'
import { newRecordId } from '@/core/recordId'
import { type OfflineRequestRecord, type Problem, type Upload, withDatabase } from './database'
import { openedData, sealedData } from './healthSeal'
import { safeClone } from './keys'
import { changesOf, queuedRecord } from './patching'
import { type DeviceRequest, type Fields, headerOf, targetOf } from './requests'

/** The name of the queue's lock, its background sync, and the channel that tells every tab of a change. */
export const queueName = 'tulan-write-queue'

const retention = 1440 * 60_000

export interface Write extends DeviceRequest {
  headers: Record<string, string>
  upload?: Upload
}

function announce(): void {
  const channel = new BroadcastChannel(queueName)
  // eslint-disable-next-line unicorn/require-post-message-target-origin
  channel.postMessage(null)
  channel.close()
}

/** One that the device can no longer read stays where it is. */
const opened = async (write: OfflineRequestRecord): Promise<OfflineRequestRecord[]> => {
  try {
    return [{ ...write, data: await openedData(write.data) }]
  } catch {
    return []
  }
}

/** The writes of all accounts, oldest first; none when the device has no store. */
export async function getQueuedRequests(): Promise<OfflineRequestRecord[]> {
  const writes = await withDatabase((database) => database.getAll('requests')).catch(() => [])
  return (await Promise.all(writes.map(opened))).flat()
}

export const unsentWrites = async (account?: string): Promise<OfflineRequestRecord[]> =>
  account ? (await getQueuedRequests()).filter((write) => write.account === account) : []

/** Those that will be sent without the user's help. */
export const waitingWrites = async (account?: string): Promise<OfflineRequestRecord[]> =>
  (await unsentWrites(account)).filter(({ problem }) => !problem)

export async function removeQueuedRequest(id: number): Promise<void> {
  await withDatabase((database) => database.delete('requests', id))
  announce()
}

/** False when the write is gone. */
export async function changeQueuedRequest(
  id: number,
  fields: Partial<OfflineRequestRecord>,
): Promise<boolean> {
  const isThere = await withDatabase(async (database) => {
    const { store, done } = database.transaction('requests', 'readwrite')
    const write = await store.get(id)
    await Promise.all([write && store.put({ ...write, ...fields }), done])
    return !!write
  })
  if ('problem' in fields || fields.isOvertaken) announce()
  return isThere
}

export const sendAgain = (id: number): Promise<boolean> =>
  changeQueuedRequest(id, { problem: undefined, resentAt: Date.now() })

/** Keeps a write back until the user sends it again or discards it. */
export const setAside = (write: OfflineRequestRecord, problem: Problem): Promise<boolean> =>
  changeQueuedRequest(write.id, {
    problem,
    setAsideAt: write.setAsideAt ?? Date.now(),
    // The user is about to decide on just that.
    ...(problem.reason !== 'expired' && !isRepeatable(write) && { mayBeStored: false }),
  })

const mayQueue = ({ method, url, data }: Write) => isQueueable(method as Method, url, data)

/** The write asked to be queued when there is no connection. */
export function isOfflineEnabled(write: Write): boolean {
  if (!mayQueue(write)) return false
  const [first] = [write.data].flat()
  return (
    headerOf(write.headers, 'X-Offline-Enabled') === 'true' ||
    (isRecord(first) && first._offlineEnabled === true)
  )
}

/** The records that a write is about; that of a list has many. */
function idsOf(write: OfflineRequestRecord): string[] {
  const ownId = isRecord(write.data) && write.data._id
  return [write.entityId, ...(ownId ? [String(ownId)] : []), ...changesOf(write).map(({ id }) => id)]
}

function refersToAny({ url, data }: DeviceRequest, writes: OfflineRequestRecord[]): boolean {
  const text = url + JSON.stringify(data)
  return writes.flatMap(idsOf).some((id) => text.includes(id))
}

/** Sent now, the write would overtake queued ones: an older state would be stored over it, or its record be missing. */
export async function mustWait(write: Write, account?: string): Promise<boolean> {
  const isMarked = isOfflineEnabled(write)
  if (!isMarked && !(changesOf(write).length && mayQueue(write))) return false
  const waiting = await waitingWrites(account)
  return isMarked ? waiting.length > 0 : refersToAny(write, waiting)
}

/** True for a command, such as completing or revising, on a record of which a write still waits. */
export async function actsOnWaiting(call: Write, account?: string): Promise<boolean> {
  const isCommand = isRecordWrite(call.method as Method, call.url) || /\/complete[\w-]*$/.test(call.url)
  return isCommand && refersToAny(call, await waitingWrites(account))
}

/**
 * For a write that the server has taken. An older state of its record that is set aside goes if this one was
 * made on top of it; any other is the only copy of its changes, and stays with a warning.
 */
export async function settleOlderStates(
  stored: DeviceRequest & Partial<Pick<OfflineRequestRecord, 'id' | 'timestamp'>>,
  account: string,
): Promise<void> {
  const { id = Infinity, timestamp = Infinity } = stored
  const ids = new Set(changesOf(stored).map((change) => change.id))
  if (!ids.size) return
  for (const older of await unsentWrites(account)) {
    const changes = older.problem && older.id < id ? changesOf(older) : []
    if (!changes.some((change) => ids.has(change.id))) continue
    const isContained = older.url === stored.url && changes.every((change) => ids.has(change.id))
    if (isContained && timestamp <= older.setAsideAt!) await removeQueuedRequest(older.id)
    else await changeQueuedRequest(older.id, { isOvertaken: true })
  }
}

const contentOf = ({ method, url, data, upload }: Write) =>
  JSON.stringify([method, url, data, upload?.fileName, upload?.file.size])

async function recordOf(write: Write, account: string): Promise<Omit<OfflineRequestRecord, 'id'>> {
  const { method, url, headers, upload } = write
  const data = safeClone(write.data ?? {})
  if (data === null) throw new TypeError('The write has no JSON form')
  const ownId = isRecord(data) ? data._id : undefined
  return {
    method,
    url,
    headers: { ...headers },
    data,
    entityId: String(headerOf(headers, 'X-Entity-Id') ?? ownId ?? changesOf(write)[0]?.id ?? newRecordId()),
    entityPath: targetOf(url)?.entityPath ?? null,
    timestamp: Date.now(),
    account,
    ...(upload && {
      upload: {
        ...upload,
        fields: safeClone(upload.fields) ?? {},
        // A chosen file only points to one on the disk, which the camera may remove.
        file: new Blob([await upload.file.arrayBuffer()], { type: upload.file.type }),
      },
    }),
  }
}

/** Keeps a write for later and answers in the server's place. Rejects unless the device has stored it. */
export async function enqueueOfflineRequest(
  write: Write,
  account: string,
  { mayBeStored }: { mayBeStored: boolean },
): Promise<Fields> {
  const record = { ...(await recordOf(write, account)), mayBeStored } as OfflineRequestRecord
  const kept = { ...record, data: await sealedData(record.url, record.data) }
  // A transaction doesn't wait until they are opened.
  const readable = new Map((await getQueuedRequests()).map((one) => [one.id, one]))
  await withDatabase(async (database) => {
    const { store, done } = database.transaction('requests', 'readwrite', { durability: 'strict' })
    const ids = new Set(idsOf(record))
    const writes = (await store.getAll()).map((one) => readable.get(one.id) ?? one)
    const last = writes.findLast((one) => one.account === account && idsOf(one).some((id) => ids.has(id)))
    // A worker that is stopped before it answers leaves the page to queue the same write.
    const isKnown = last && !last.problem && contentOf(last) === contentOf(record)
    await Promise.all([isKnown || store.add(kept), done])
  })
  announce()
  return { ...queuedRecord(record), ...(write.method === 'DELETE' && { removed: true }) }
}

/** After a day somebody else may have changed the record: the user decides, also on what builds on the write. */
export async function setAsideExpired(account: string): Promise<void> {
  const expired: OfflineRequestRecord[] = []
  for (const write of await unsentWrites(account)) {
    const isOld = Date.now() - (write.resentAt ?? write.timestamp) > retention
    if (write.problem?.reason === 'expired') expired.push(write)
    else if (!write.problem && (isOld || (!write.resentAt && refersToAny(write, expired)))) {
      await setAside(write, { reason: 'expired' })
      expired.push(write)
    }
  }
}
