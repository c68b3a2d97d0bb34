import { isRecord, sendsPassword } from '@/core/http/calls'
import { newRecordId } from '@/core/recordId'
import { type OfflineRequestRecord, type Upload, withDatabase } from './database'
import { safeClone } from './keys'
import { changesOf, queuedRecord } from './patching'
import { type DeviceRequest, type Fields, headerOf, readKind, targetOf } from './requests'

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

/** The writes of all accounts, oldest first; none when the device has no store. */
export const getQueuedRequests = (): Promise<OfflineRequestRecord[]> =>
  withDatabase((database) => database.getAll('requests')).catch(() => [])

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
  if ('problem' in fields) announce()
  return isThere
}

export const sendAgain = (id: number): Promise<boolean> =>
  changeQueuedRequest(id, { problem: undefined, resentAt: Date.now() })

/** The write asked to be queued when there is no connection. */
export function isOfflineEnabled(write: Write): boolean {
  if (write.method === 'GET' || readKind(write) || sendsPassword(write.url, write.data)) return false
  const [first] = [write.data].flat()
  return (
    headerOf(write.headers, 'X-Offline-Enabled') === 'true' ||
    (isRecord(first) && first._offlineEnabled === true)
  )
}

function refersToAny({ url, data }: DeviceRequest, writes: OfflineRequestRecord[]): boolean {
  const text = url + JSON.stringify(data)
  return writes.some(({ entityId }) => text.includes(entityId))
}

/** Sent now, the write would overtake queued ones: an older state would be stored over it, or its record be missing. */
export async function mustWait(write: Write, account?: string): Promise<boolean> {
  const isMarked = isOfflineEnabled(write)
  if (!isMarked && (!changesOf(write).length || sendsPassword(write.url, write.data))) return false
  const waiting = await waitingWrites(account)
  return isMarked ? waiting.length > 0 : refersToAny(write, waiting)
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
  await withDatabase(async (database) => {
    const { store, done } = database.transaction('requests', 'readwrite', { durability: 'strict' })
    const last = (await store.getAll()).findLast(
      (one) => one.account === account && one.entityId === record.entityId,
    )
    // A worker that is stopped before it answers leaves the page to queue the same write.
    const isKnown = last && !last.problem && contentOf(last) === contentOf(record)
    await Promise.all([isKnown || store.add(record), done])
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
      await changeQueuedRequest(write.id, { problem: { reason: 'expired' } })
      expired.push(write)
    }
  }
}
