import { isRecord } from '@/core/http/calls'
import { withoutNulls } from '@/core/http/json'
import { changeAnswers } from './account'
import { allStores, type AnswerStore, inEach } from './answerStores'
import type { OfflineQueryCacheRecord, OfflineRequestRecord } from './database'
import { openedFile } from './healthSeal'
import { answerKey, openBounds } from './keys'
import {
  type Change,
  changesOf,
  listFilter,
  patchList,
  queuedChanges,
  queuedRecord,
  rowsOf,
  withRows,
} from './patching'
import { waitingWrites } from './queue'
import { type DeviceRequest, type Fields, readKind, recordRead, type Target, targetOf } from './requests'
import { changesSince, noteTaken, type Taken, takenLately } from './taken'

// The stores hold only what the server said. Queued writes are laid over an answer when it is handed out,
// so a write that is refused or discarded leaves no trace.

export const wholeList = ({ baseUrl, address }: Pick<Target, 'baseUrl' | 'address'>): DeviceRequest => ({
  method: 'POST',
  url: `${baseUrl}/tulan/${address}/query`,
  data: {},
})

async function put(stores: AnswerStore[], request: DeviceRequest, data: unknown): Promise<void> {
  const { url, method, data: query } = request
  const cacheKey = await answerKey(request)
  const answer = { cacheKey, url, cleanUrl: url.split('?')[0]!, method, query, data, timestamp: Date.now() }
  await inEach(stores, (store) => store.put(answer))
}

interface Asked {
  request: DeviceRequest
  data: unknown
  /** Before it was sent. */
  askedAt: number
}

/** An answer as it would be now; undefined for a record that was deleted meanwhile. */
const upToDate = ({ request, data, askedAt }: Asked, taken: Taken[]): unknown =>
  withChanges(request, data, (entityPath) => changesSince(askedAt, taken, entityPath))

interface Arrival extends Asked {
  stores: AnswerStore[]
  account?: string
}

/** Answers on their way into the stores: while much is read ahead, a slow phone is many seconds behind. */
const arrivals = new Set<Arrival>()

const arrivedFor = (account: string) => [...arrivals].filter((one) => one.account === account).toReversed()
/** The stores give copies too. */
const copyOf = (data: unknown) => withoutNulls(structuredClone(data))

interface Turn {
  account?: string
  arrived: Arrival[]
  isOver?: Promise<void>
}
/** What arrives before this turn begins is stored in it too: whoever saves waits for all that was read before. */
let nextTurn: Turn | undefined

/** What arrives from now on is stored later. */
function changeStores(account: string | undefined, change: () => Promise<unknown>): Promise<void> {
  nextTurn = undefined
  return changeAnswers(account, change)
}

async function storeAll(arrived: Arrival[]): Promise<void> {
  const keys = await Promise.all(arrived.map(({ request }) => answerKey(request)))
  const newest = new Map(arrived.map((one, index) => [keys[index], one]))
  const taken = await takenLately()
  await Promise.all(
    [...newest.values()].map(async (one) => {
      const data = upToDate(one, taken)
      if (data !== undefined) await put(one.stores, one.request, data)
    }),
  )
}

function turnOf(account?: string): Turn {
  if (nextTurn && nextTurn.account === account) return nextTurn
  const turn: Turn = { account, arrived: [] }
  const close = () => void (nextTurn === turn && (nextTurn = undefined))
  turn.isOver = changeStores(account, () => (close(), storeAll(turn.arrived))).then(close)
  return (nextTurn = turn)
}

/** Keeps the server's answer to a read, with what was stored while that was on its way. */
export async function keepAnswer(stores: AnswerStore[], asked: Asked, account?: string): Promise<void> {
  if (asked.data == null || !readKind(asked.request)) return
  const arrival = { ...asked, stores, account }
  arrivals.add(arrival)
  const turn = turnOf(account)
  turn.arrived.push(arrival)
  await turn.isOver
  arrivals.delete(arrival)
}

async function newest(
  request: DeviceRequest,
  account: string,
): Promise<Pick<OfflineQueryCacheRecord, 'query' | 'data'> | undefined> {
  const key = await answerKey(request)
  for (const one of arrivedFor(account))
    if (one.request.url === request.url && (await answerKey(one.request)) === key)
      return { query: one.request.data, data: copyOf(upToDate(one, await takenLately())) }
  const found = (await inEach(allStores, (store) => store.get(key))).flatMap((answer) => answer ?? [])
  return found.toSorted((a, b) => b.timestamp - a.timestamp)[0]
}

async function ownAnswer(request: DeviceRequest, account: string): Promise<unknown> {
  const stored = await newest(request, account)
  const bounds = openBounds(request.data)
  if (!stored || !bounds.length) return stored?.data
  // A list that began earlier holds this one; one that began later doesn't.
  if (bounds.some(([name, since]) => Number((stored.query as Fields)[name]) > since)) return undefined
  const isTooOld = (row: Fields) => bounds.some(([name, since]) => Number(row[name.slice(0, -4)]) < since)
  return withRows(stored.data, (rows) => rows.filter((row) => !isTooOld(row)))
}

/** What parameters and "relevant" choose, the device can't tell. */
const isClear = ({ url }: DeviceRequest, { rest }: Target) => !url.includes('?') && !rest.includes('relevant')

async function partOfWholeList(request: DeviceRequest, target: Target, account: string): Promise<unknown> {
  if (!isClear(request, target)) return undefined
  const all = await newest(wholeList(target), account)
  return all && withRows(all.data, (rows) => rows.filter(listFilter(request.data)))
}

/** The records of a type that were opened or saved one by one. */
async function singleRecords({ baseUrl, address }: Target): Promise<Fields[]> {
  const found = await inEach(allStores, async (store) => {
    const keys = await store.keys(`${baseUrl}/tulan/${address}/`)
    const isOfRecord = (key: string) =>
      readKind({ method: 'GET', url: key.split('__GET__')[0]! }) === 'record'
    return Promise.all(keys.filter(isOfRecord).map(store.get))
  })
  const answers = found.flat().flatMap((answer) => (isRecord(answer?.data) ? answer : []))
  const oldestFirst = answers.toSorted((a, b) => a.timestamp - b.timestamp)
  return [...new Map(oldestFirst.map(({ data }) => [(data as Fields)._id, data as Fields])).values()]
}

/**
 * An answer after the changes of its record type; undefined for a record that isn't there. A list that the device
 * doesn't have is made of these changes and of the single records that it knows.
 */
function withChanges(
  request: DeviceRequest,
  answer: unknown,
  changesOfType: (entityPath: string) => Change[],
  known: Fields[] = [],
): unknown {
  const kind = readKind(request)
  if (kind !== 'record' && kind !== 'records') return answer
  const { entityPath, rest } = targetOf(request.url)!
  const changes = changesOfType(entityPath)
  if (kind === 'record') {
    const change = changes.find(({ id }) => id === rest[0])
    return change ? (change.kind === 'delete' ? undefined : change.record) : answer
  }
  if (answer !== undefined) return patchList(answer, request.data, changes)
  const belongs = listFilter(request.data)
  const list = changes.filter((one) => one.kind !== 'delete' && belongs({ ...one.implied, ...one.record }))
  const changed = new Set<unknown>(changes.map(({ id }) => id))
  const others = known.filter((record) => !changed.has(record._id) && belongs(record))
  return { list: [...list.map(({ record }) => record), ...others] }
}

/** An answer with the writes that wait for the server. */
export const withQueuedWrites = (
  request: DeviceRequest,
  answer: unknown,
  writes: OfflineRequestRecord[],
  known?: Fields[],
): unknown => withChanges(request, answer, (entityPath) => queuedChanges(writes, entityPath), known)

/** What the device can say to a read; undefined when it has nothing. */
export async function getCachedQueryResponse(request: DeviceRequest, account?: string): Promise<unknown> {
  if (!account) return undefined
  // First: a write that is sent meanwhile is in the stored answers before it leaves the queue.
  const writes = await waitingWrites(account)
  let answer = await ownAnswer(request, account)
  if (readKind(request) !== 'records') return withQueuedWrites(request, answer, writes)
  const target = targetOf(request.url)!
  answer ??= await partOfWholeList(request, target, account)
  const needsSingles = answer === undefined && isClear(request, target)
  return withQueuedWrites(request, answer, writes, needsSingles ? await singleRecords(target) : [])
}

async function fileOf({ upload, data }: OfflineRequestRecord): Promise<Blob | undefined> {
  if (upload) return openedFile(upload)
  const { base64EncodedString: text, binaryData } = data as {
    base64EncodedString?: string
    binaryData?: Fields
  }
  if (!text) return undefined
  const bytes = Uint8Array.from(atob(text), (letter) => letter.charCodeAt(0))
  return new Blob([bytes], { type: String(binaryData?.mimeType ?? 'image/jpeg') })
}

/** A file that waits in the queue, by the id at the end of its address: its own, or its record's. */
export async function queuedFile(url: string, account?: string): Promise<Blob | undefined> {
  const { rest } = targetOf(url)!
  const isWanted = ({ _id, ownerEntityRefs = [], image }: Fields) =>
    rest[0] === 'query-by-owner-entity'
      ? image && (ownerEntityRefs as Fields[]).some((owner) => owner._id === rest.at(-1))
      : _id === rest.at(-1)
  const write = (await waitingWrites(account)).find(
    (one) => one.entityPath === 'resource' && one.method === 'POST' && isWanted(queuedRecord(one)),
  )
  return write && fileOf(write)
}

const isListOf = ({ entityPath }: Target, request: DeviceRequest) =>
  readKind(request) === 'records' && targetOf(request.url)?.entityPath === entityPath

/** The stored lists of a record type, in one store. */
async function listsIn(store: AnswerStore, target: Target): Promise<string[]> {
  return (await store.keys(`${target.baseUrl}/tulan/${target.entityPath}/`)).filter((key) => {
    const [url = '', method = ''] = key.split(/__(POST)__/)
    return isListOf(target, { method, url })
  })
}

/** A record that no page has opened, as the newest list with it has it. */
export async function listedRecord(target: Target, id: string, account: string): Promise<unknown> {
  const lists = arrivedFor(account).filter(({ request }) => isListOf(target, request))
  const taken = lists.length ? await takenLately() : []
  const arrived = lists.flatMap((one) => rowsOf(upToDate(one, taken))).find(({ _id }) => _id === id)
  if (arrived) return copyOf(arrived)
  const found = await inEach(allStores, async (store) => {
    const lists = await Promise.all((await listsIn(store, target)).map(store.get))
    return lists.flatMap((list) => {
      const { data, timestamp = 0 } = list ?? {}
      const row = rowsOf(data).find(({ _id }) => _id === id)
      return row ? [{ row, timestamp }] : []
    })
  })
  return found.flat().toSorted((a, b) => b.timestamp - a.timestamp)[0]?.row
}

async function patchCachedLists(store: AnswerStore, target: Target, changes: Change[]): Promise<void> {
  for (const key of await listsIn(store, target)) {
    const stored = await store.get(key)
    if (stored) await store.put({ ...stored, data: patchList(stored.data, stored.query, changes) })
  }
}

/**
 * Brings the stored answers up to a write that the server has taken. Without this the device would hand out
 * the record's old text, and the next save would store it.
 */
export async function noteStoredWrite(
  write: DeviceRequest & Pick<Partial<OfflineRequestRecord>, 'before'>,
  answer: unknown,
  account: string | undefined,
  recordStores: AnswerStore[],
): Promise<void> {
  if (isRecord(answer) && answer.removed === false) return
  const told = changesOf({ ...write, data: (isRecord(answer) && answer.entity) || answer })
  const changes = told.length ? told : changesOf(write)
  if (!changes.length) return
  const target = targetOf(write.url)!
  const taken = { entityPath: target.entityPath, at: Date.now(), changes }
  await changeStores(account, async () => {
    await noteTaken(write.url, taken)
    await inEach(allStores, (store) => patchCachedLists(store, target, changes))
    if (target.entityPath === 'resource') return
    for (const { id, kind, record } of changes) {
      const read = recordRead(target, id)
      const key = await answerKey(read)
      await inEach(allStores, (store) => store.delete(key))
      if (kind !== 'delete') await put(recordStores, read, record)
    }
  })
}

/** Puts a fresh list of all records of a type in the place of its stored lists, which it answers from now on. */
export const replaceLists = (target: Target, all: Asked, account: string, stores: AnswerStore[]) =>
  changeStores(account, async () => {
    await inEach(allStores, async (store) => {
      for (const key of await listsIn(store, target)) await store.delete(key)
    })
    await put(stores, all.request, upToDate(all, await takenLately()))
  })
