import { newRecordId } from '@/core/recordId'
import { clock } from '@/ui/clock'
import { type OfflineRequestRecord, withDatabase } from './database'
import { sealedWrite } from './healthSeal'
import { type NewRecord, withStatesBefore } from './newRecord'
import { announce, mentionsAny } from './queue'

/** A request that this page sends or is about to send. The device keeps it until it has ended. */
export interface Hold {
  record: NewRecord
  /** Once the device has it. */
  id?: number
  isSent?: boolean
  /** Those that are going to send it. */
  saves: Set<unknown>
}

/** Tells it from all others. */
type Request = Pick<NewRecord, 'method' | 'url'> & { entityId?: string }

/** In the order in which they are to be sent. */
const holds = new Set<Hold>()
let lock: { name: string; release(): void } | undefined
let turn: Promise<unknown> = Promise.resolve()
let steps = 0
/** Requests that have ended, by the ids under which the device has them. */
const ended = new Set<number>()
const retryTime = 1000

/**
 * Changes the store one step after the other: a request may have ended before it is kept. The lock goes once the device
 * has nothing left of what has ended, or others would send that.
 */
function inTurn<Result>(work: () => Promise<Result>): Promise<Result> {
  steps++
  const result = turn.then(work)
  turn = result
    .catch(() => {})
    .finally(() => {
      if (--steps) return
      if (ended.size) return void clock.after(retryTime, forgetEnded)
      if (holds.size) return
      lock?.release()
      lock = undefined
    })
  return result
}

/** Held while there are holds. Whoever gets it later knows that the page is gone, and sends what it has left. */
const takeLock = (): Promise<NonNullable<typeof lock>> =>
  new Promise((resolve, reject) => {
    const name = `tulan-save ${newRecordId()}`
    const keep = () => new Promise<void>((release) => resolve({ name, release }))
    navigator.locks.request(name, keep).catch(reject)
  })

const holdsOf = ({ method, url, entityId }: Request): Hold[] =>
  [...holds].filter(
    ({ record }) => record.method === method && record.url === url && record.entityId === entityId,
  )

/** The one that is being sent, or else the newest: a later save may be about to send the same again. */
export function holdOf(request: Request): Hold | undefined {
  const same = holdsOf(request)
  return same.find(({ isSent }) => isSent) ?? same.at(-1)
}

async function store(some: Hold[], onLocked: () => void): Promise<void> {
  const left = some.filter((one) => holds.has(one))
  if (!left.length) return
  const kept = left.map(async ({ record }) => {
    // A new record has no earlier state.
    const known = record.method === 'PUT' ? await withStatesBefore(record) : record
    return sealedWrite({ ...known, mayBeStored: true } as OfflineRequestRecord)
  })
  const records = await Promise.all(kept)
  const isFirst = !lock
  const { name: heldBy } = (lock ??= await takeLock())
  const ids = await withDatabase(async (database) => {
    const { store, done } = database.transaction('requests', 'readwrite')
    const adding = records.map((record) => store.add({ ...record, heldBy }))
    const [added] = await Promise.all([Promise.all(adding), done])
    return added
  })
  // Not sooner: the ids of what was not kept go to other writes.
  for (const [index, id] of ids.entries()) left[index]!.id = id
  if (!isFirst) return
  announce()
  onLocked()
}

/**
 * Keeps what is going to be sent, in this order, without keeping anybody waiting. `onLocked` is called when others have
 * something to wait for.
 */
export function hold(records: NewRecord[], saves: readonly unknown[], onLocked: () => void): Hold[] {
  // Nothing else tells whether a page is still open.
  if (!navigator.locks) return []
  const former = records.flatMap(holdsOf).filter(({ isSent }) => !isSent)
  const added = records.map((record): Hold => ({
    record,
    saves: new Set([...saves, ...former.flatMap((one) => [...one.saves])]),
  }))
  for (const one of added) holds.add(one)
  // A photo takes longer, and its record is worth more.
  for (const isFile of [false, true]) {
    const some = added.filter(({ record }) => !!record.upload === isFile)
    if (some.length) void inTurn(() => store(some, onLocked)).catch(() => {})
  }
  letGo(former)
  return added
}

function forgetEnded(gone: readonly Hold[] = []): void {
  const forget = async () => {
    for (const { id } of gone) if (id !== undefined) ended.add(id)
    const ids = [...ended]
    if (!ids.length) return
    await withDatabase(async (database) => {
      const { store, done } = database.transaction('requests', 'readwrite')
      await Promise.all([...ids.map((id) => store.delete(id)), done])
    })
    ended.clear()
  }
  void inTurn(forget).catch(() => {})
}

export function letGo(gone: readonly Hold[]): void {
  for (const one of gone) holds.delete(one)
  forgetEnded(gone)
}

/** The request has ended. Where it failed, what names its record is not going to be sent either. */
export function endRequest(sent: Hold, isDone: boolean): void {
  if (!holds.has(sent)) return
  const { entityId } = sent.record
  const others = [...holds].filter((one) => !one.isSent && mentionsAny(one.record, [entityId]))
  letGo([sent, ...(isDone ? [] : others)])
}

/** What the save has not come to is not going to be sent. */
export function endSave(save: unknown): void {
  for (const { saves } of holds) saves.delete(save)
  letGo([...holds].filter(({ isSent, saves }) => !isSent && !saves.size))
}

/** Has the queue take the request over, in the place that the hold has given it. */
export const replaceHold = (record: NewRecord, put: (id?: number) => Promise<void>): Promise<void> =>
  inTurn(async () => {
    const held = holdOf(record)
    await put(held?.id)
    if (held) holds.delete(held)
  })
