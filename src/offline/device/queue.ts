import { isQueueable, isRecord, isRecordWrite } from '@/core/http/calls'
import { withoutNulls } from '@/core/http/json'
import { isRepeatable } from '@/core/http/repeatable'
import type { Method } from '@/core/http/types'
import { withLock } from '@/core/locks'
import { type OfflineRequestRecord, type Problem, type Upload, withDatabase } from './database'
import { openedWrite, sealedData } from './healthSeal'
import { changesOf } from './patching'
import { type DeviceRequest, headerOf } from './requests'

/** The name of the queue's lock, its background sync, and the channel that tells every tab of a change. */
export const queueName = 'tulan-write-queue'

const retention = 1440 * 60_000

export interface Write extends DeviceRequest {
  headers: Record<string, string>
  upload?: Upload
  /** Unless the device has to find out. */
  before?: OfflineRequestRecord['before']
}

export function announce(): void {
  const channel = new BroadcastChannel(queueName)
  // eslint-disable-next-line unicorn/require-post-message-target-origin
  channel.postMessage(null)
  channel.close()
}

/** One that the device can no longer read stays where it is. */
const opened = async (write: OfflineRequestRecord): Promise<OfflineRequestRecord[]> => {
  try {
    return [{ ...(await openedWrite(write)), problem: withoutNulls(write.problem) }]
  } catch {
    return []
  }
}

/** What pages are sending or about to send, or were until they were closed. */
export async function heldWrites(): Promise<OfflineRequestRecord[]> {
  const writes = await withDatabase((database) => database.getAll('requests')).catch(() => [])
  return writes.filter(({ heldBy }) => heldBy)
}

/** The locks of these pages. */
const holders = async () => new Set((await heldWrites()).map(({ heldBy }) => heldBy!))

/** Queues what a page has left; false if there is nothing, or the lock isn't to be had. */
const takeOver = (heldBy: string, ifAvailable: boolean): Promise<boolean> =>
  navigator.locks.request(heldBy, { ifAvailable }, async (lock) => {
    if (!lock) return false
    const isLeft = await withDatabase(async (database) => {
      const { store, done } = database.transaction('requests', 'readwrite')
      const left = (await store.getAll()).filter((one) => one.heldBy === heldBy)
      // The server may still be at work on them.
      const queued = left.map(({ heldBy: _page, ...write }) => ({ ...write, triedAt: Date.now() }))
      await Promise.all([...queued.map((write) => store.put(write)), done])
      return left.length > 0
    })
    if (isLeft) announce()
    return isLeft
  })

/** Queues what closed pages have left, and is true if they have. */
export async function takeOverLeft(): Promise<boolean> {
  const results = await Promise.all([...(await holders())].map((name) => takeOver(name, true)))
  return results.includes(true)
}

/** Each lock is asked for once, however often somebody waits for it. */
const awaited = new Map<string, Promise<boolean>>()

/** The same, once the pages that are still sending have done so or are closed. */
export async function awaitLeft(): Promise<boolean> {
  const results = [...(await holders())].map((name) => {
    const result = awaited.get(name) ?? takeOver(name, false).finally(() => awaited.delete(name))
    awaited.set(name, result)
    return result
  })
  return (await Promise.all(results)).includes(true)
}

let lastRead: OfflineRequestRecord[] = []

/**
 * The writes of all accounts, oldest first; none when the device has no store. While it can't be read they are as they
 * were: taken for empty, the queue would be overtaken.
 */
export async function getQueuedRequests(): Promise<OfflineRequestRecord[]> {
  lastRead = await withDatabase((database) => database.getAll('requests')).catch(() => lastRead)
  return (await Promise.all(lastRead.filter(({ heldBy }) => !heldBy).map(opened))).flat()
}

export const unsentWrites = async (account?: string): Promise<OfflineRequestRecord[]> =>
  account ? (await getQueuedRequests()).filter((write) => write.account === account) : []

const postedIds = (write: OfflineRequestRecord) =>
  changesOf(write).flatMap(({ id, kind }) => (kind === 'create' ? id : []))

/** The records that exist only once the write is stored. */
export const createdIds = (write: OfflineRequestRecord): string[] =>
  postedIds(write).filter((id) => !write.before?.[id])

export function mentionsAny({ url, data }: DeviceRequest, ids: readonly string[]): boolean {
  const text = ids.length ? url + JSON.stringify(data) : ''
  return ids.some((id) => text.includes(id))
}

/** Those that will be sent without the user's help. What is about a new record waits while that is set aside. */
export function sendable(writes: OfflineRequestRecord[]): OfflineRequestRecord[] {
  let missing: string[] = []
  return writes.filter((write) => {
    // A new record that was saved again has a second creation, with all that the first one had.
    const posted = postedIds(write)
    const others = missing.filter((id) => !posted.includes(id))
    const isStopped = !!write.problem || mentionsAny(write, others)
    missing = isStopped ? [...missing, ...createdIds(write)] : others
    return !isStopped
  })
}

export const waitingWrites = async (account?: string): Promise<OfflineRequestRecord[]> =>
  sendable(await unsentWrites(account))

/** Does something with queued writes while none of them is being sent; others may be. */
export const inTurnWith = <Result>(ids: readonly number[], work: () => Promise<Result>): Promise<Result> =>
  ids
    .toSorted((one, other) => one - other)
    .reduceRight((inner, id) => () => withLock(`${queueName} ${id}`, inner), work)()

/** The server may have it, though it has not said so. Of a command that is sent again nobody knows about the first time. */
export const mayHaveArrived = (write: OfflineRequestRecord): boolean =>
  !!write.mayBeStored || write.problem?.reason === 'unanswered' || (!!write.resentAt && !isRepeatable(write))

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

/** Later states of its records were made on top of the write: they have its changes too now. */
async function passChangesOn(write: OfflineRequestRecord): Promise<void> {
  const created = createdIds(write)
  const ids = changesOf(write).flatMap(({ id }) => (created.includes(id) ? [] : id))
  for (const later of await unsentWrites(write.account)) {
    const shared = later.id > write.id && later.before ? ids.filter((id) => later.before![id]) : []
    if (!shared.length) continue
    const states = shared.map((id) => [id, write.before?.[id]])
    const before = { ...later.before, ...Object.fromEntries(states) }
    await changeQueuedRequest(later.id, {
      before: (await sealedData(later.url, before)) as typeof before,
    })
  }
}

/** Keeps a write back until the user sends it again or discards it. */
export async function setAside(write: OfflineRequestRecord, problem: Problem): Promise<void> {
  if (!write.setAsideAt) await passChangesOn(write)
  await changeQueuedRequest(write.id, {
    problem,
    setAsideAt: write.setAsideAt ?? Date.now(),
    // The user is about to decide on just that.
    ...(problem.reason === 'conflict' && { mayReplace: true }),
    ...(problem.reason !== 'expired' && !isRepeatable(write) && { mayBeStored: false }),
  })
}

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
export function idsOf(write: OfflineRequestRecord): string[] {
  const ownId = isRecord(write.data) && write.data._id
  return [write.entityId, ...(ownId ? [String(ownId)] : []), ...changesOf(write).map(({ id }) => id)]
}

export const refersToAny = (write: DeviceRequest, others: OfflineRequestRecord[]): boolean =>
  mentionsAny(write, others.flatMap(idsOf))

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
