import { isRecord } from '@/core/http/calls'
import { isRepeatable, isUnanswered, isUnreachable } from '@/core/http/repeatable'
import { sessionLock, withLock } from '@/core/locks'
import { clock } from '@/ui/clock'
import { deviceAccount } from './account'
import { noteStoredWrite, replaceLists, wholeList } from './answers'
import { databaseStore } from './answerStores'
import type { OfflineRequestRecord as Queued } from './database'
import { type Answer, checkTime, sendDirectly } from './direct'
import { leftToSend } from './leftToSend'
import type { SyncMessage } from './messages'
import { changesOf } from './patching'
import {
  changeQueuedRequest,
  inTurnWith,
  queueName,
  refersToAny,
  removeQueuedRequest,
  setAside,
  setAsideExpired,
  settleOlderStates,
  takeOverLeft,
  waitingWrites,
} from './queue'
import { type Fields, type Target, targetOf } from './requests'

type Tell = (message: SyncMessage) => unknown
type Session = 'own' | 'ended' | 'unknown'

const baseOf = ({ url }: Queued) => url.slice(0, url.indexOf('/rest/') + '/rest'.length)
const ask = (write: Queued, path: string) =>
  sendDirectly({ method: 'GET', url: `${baseOf(write)}/${path}` }, checkTime)

async function hasSessionEnded(write: Queued): Promise<boolean | undefined> {
  const answer = await ask(write, 'tulan-status/is-logged-in')
  return isUnreachable(answer) ? undefined : (answer.data as Fields | null)?.value !== true
}

/** All tabs share one cookie, so only the server knows in whose name the write would be stored. */
async function sessionFor(write: Queued): Promise<Session | Answer> {
  const answer = await ask(write, 'tulan/user/self')
  const { ok, status, data } = answer
  if (isUnreachable(answer)) return answer
  if (status === 401) return 'ended'
  return ok && isRecord(data) && data._id === write.account ? 'own' : 'unknown'
}

async function send(write: Queued): Promise<Answer> {
  const answer = await sendDirectly({
    ...write,
    headers: { ...write.headers, 'X-Offline-Sync-Replay': 'true' },
  })
  if (write.method !== 'DELETE') return answer
  if (write.mayBeStored && answer.status === 404) return { ...answer, ok: true }
  return isRecord(answer.data) && answer.data.removed === false ? { ...answer, ok: false } : answer
}

const settlingTime = 2000

/**
 * When the page or the connection goes, the server may still be at work on the write. Sent again at once it would be
 * stored twice, the second time perhaps over a newer state.
 */
async function letSettle({ mayBeStored, triedAt, timestamp }: Queued): Promise<void> {
  const passed = Date.now() - (triedAt ?? timestamp)
  if (mayBeStored && passed >= 0 && passed < settlingTime) await clock.wait(settlingTime - passed)
}

/** "unclear": the server has not been able to say for a while whether it has the record. */
type Outcome =
  | 'stored'
  | 'refused'
  | 'discarded'
  | 'unclear'
  | 'failed'
  | 'unauthorized'
  | Exclude<Session, 'own'>
/** A shorter failure changes no order. */
const patience = 60_000
const passedOver = new Set<Outcome>(['stored', 'refused', 'discarded', 'unclear'])

/** These say for sure that the server has not done it. Of an earlier try it was asked just before. */
const isRefusal = (answer: Answer, isSent: boolean) =>
  isUnreachable(answer) ? isSent && !isUnanswered(answer) : answer.status < 500

async function replayOne(write: Queued, tell: Tell): Promise<Outcome> {
  const { id, url, entityId, account } = write
  // It may have been discarded before its turn came.
  if (!(await changeQueuedRequest(id, {}))) return 'discarded'
  if (write.mayBeStored && !isRepeatable(write)) {
    await setAside(write, { reason: 'unanswered' })
    return 'refused'
  }
  await letSettle(write)
  let [isSent, isUnclear] = [false, false]
  // Nobody signs in between the question and the write.
  const answer = await withLock(sessionLock, async () => {
    const session = await sessionFor(write)
    if (session !== 'own') return session
    const left = await leftToSend(write)
    if (typeof left === 'string') return left
    if ('answer' in left) {
      isUnclear = isUnreachable(left.answer)
      return left.answer
    }
    write.data = left.data
    isSent = await changeQueuedRequest(id, { mayBeStored: true, triedAt: Date.now() })
    return isSent ? send(write) : 'discarded'
  })
  if (answer === 'conflict') {
    await setAside(write, { reason: 'conflict' })
    return 'refused'
  }
  if (answer === 'discarded') await removeQueuedRequest(id)
  if (typeof answer === 'string') return answer

  const { ok, status, data } = answer
  if (ok) {
    await noteStoredWrite(write, data, account, [databaseStore])
    await removeQueuedRequest(id)
    await settleOlderStates(write, account)
    await tell({ type: 'TULAN_SYNC_SUCCESS', entityId, url })
    return 'stored'
  }
  if (isRefusal(answer, isSent)) await changeQueuedRequest(id, { mayBeStored: false })
  await tell({ type: 'TULAN_SYNC_ITEM_FAILED', url, status, error: data })
  const hasEnded = status === 401 || (status === 403 && (await hasSessionEnded(write)))
  if (hasEnded) return 'unauthorized'
  if (isUnclear) {
    const { unclearSince = Date.now() } = write
    await changeQueuedRequest(id, { unclearSince })
    return Date.now() - unclearSince < patience ? 'failed' : 'unclear'
  }
  if (isUnreachable(answer) || hasEnded === undefined) return 'failed'
  await setAside(write, { reason: 'refused', status, error: data })
  return 'refused'
}

async function refreshLists(targets: Iterable<Target>, account: string): Promise<void> {
  for (const target of targets) {
    const [request, askedAt] = [wholeList(target), Date.now()]
    const { ok, data } = await sendDirectly(request, checkTime)
    if (ok) await replaceLists(target, { request, data, askedAt }, account, [databaseStore])
  }
}

const nothingSent = { successCount: 0, failCount: 0, totalCount: 0 }

async function run(tell: Tell): Promise<void> {
  await takeOverLeft()
  const account = await deviceAccount()
  if (!account) return
  const [oldest] = await waitingWrites(account)
  if (!oldest) return
  const hasEnded = await hasSessionEnded(oldest)
  if (hasEnded) await tell({ type: 'TULAN_SESSION_EXPIRED_SYNC_PAUSED' })
  if (hasEnded !== false || (await sessionFor(oldest)) !== 'own') return

  // Not sooner: without a connection the user goes on working with these entries, however old.
  await setAsideExpired(account)
  const waiting = await waitingWrites(account)
  let write = waiting[0]
  if (!write) return void (await tell({ type: 'TULAN_SYNC_COMPLETE', ...nothingSent }))
  await tell({ type: 'TULAN_SYNC_START', count: waiting.length })
  const result = { ...nothingSent, totalCount: waiting.length }
  const changedTypes = new Map<string, Target>()
  const unclear: Queued[] = []
  const isPossible = (one: Queued) => !unclear.some(({ id }) => id === one.id) && !refersToAny(one, unclear)
  // The queue is read anew for each write: others are added and discarded meanwhile.
  for (; write; write = (await waitingWrites(account)).find(isPossible)) {
    const next = write
    const outcome = await inTurnWith([next.id], () => replayOne(next, tell))
    if (outcome === 'stored') result.successCount++
    else if (outcome !== 'discarded') result.failCount++
    if (outcome === 'ended' || outcome === 'unauthorized')
      await tell({ type: 'TULAN_SESSION_EXPIRED_SYNC_PAUSED' })
    if (outcome === 'unclear') unclear.push(next)
    if (!passedOver.has(outcome)) break
    const target = targetOf(write.url)
    // The list of all documents would be too long to keep.
    if (outcome === 'stored' && target && target.entityPath !== 'resource' && changesOf(write).length)
      changedTypes.set(target.address, target)
  }
  if (!write) await refreshLists(changedTypes.values(), account)
  await tell({ type: 'TULAN_SYNC_COMPLETE', ...result })
}

/**
 * Sends the queued writes of the device's user, one at a time and in their order. Pages and the worker take
 * turns, and a write leaves the queue only after its answer, so either may be stopped at any moment.
 */
export const processQueue = (tell: Tell): Promise<void> => withLock(queueName, () => run(tell))
