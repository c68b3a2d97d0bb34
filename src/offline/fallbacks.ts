import { isRecord, isRecordWrite } from '@/core/http/calls'
import type { OfflineHooks } from '@/core/http/hooks'
import { isRepeatable, isUnanswered, isUnreachable } from '@/core/http/repeatable'
import { fullAddress } from '@/core/http/transport'
import type { HttpAnswer, RequestConfig } from '@/core/http/types'
import { page } from '@/core/page'
import { stateBefore } from '@/core/records/changedFrom'
import { myalert } from '@/ui/messages/myalert'
import { t } from '@/ui/translate'
import { deviceAccount } from './device/account'
import {
  getCachedQueryResponse,
  keepAnswer,
  noteStoredWrite,
  queuedFile,
  withQueuedWrites,
} from './device/answers'
import { databaseStore, postCacheStore } from './device/answerStores'
import type { OfflineRequestRecord } from './device/database'
import { enqueueOfflineRequest } from './device/enqueue'
import { sealedFile } from './device/healthSeal'
import { safeClone } from './device/keys'
import { registerBackgroundSync } from './device/messages'
import { statesOnPage } from './device/newRecord'
import { changesOf } from './device/patching'
import {
  actsOnWaiting,
  isOfflineEnabled,
  mustWait,
  settleOlderStates,
  waitingWrites,
  type Write,
} from './device/queue'
import { emptyAnswer, fallbackHeader, type Fields, parsed, readKind } from './device/requests'
import { holdRequest, uploadOf } from './heldSaves'
import { isOffline } from './mode'
import { offlineWorker, replayOfflineQueue } from './sync'

interface Device {
  setOffline(offline: boolean): void
  /** Settles with the page's user once the device's answers are that user's. */
  account: Promise<string>
  /** The server itself has answered. */
  onAnswer(): void
}

const misses = ['OFFLINE_NOT_CACHED', 'POST_CACHE_MISS', 'OFFLINE_STATUS_MISS']
const isAway = (failure: { status: number; data: unknown }) =>
  isUnreachable(failure) ||
  (failure.status === 404 && isRecord(failure.data) && misses.includes(String(failure.data.error)))

const requestOf = (config: RequestConfig): Write => ({
  method: config.method,
  url: fullAddress(config),
  headers: config.headers,
  data: parsed(config.data),
})

const answerOf = (config: RequestConfig, data: unknown, status: number, isFallback = false): HttpAnswer => ({
  data,
  status,
  config,
  headers: (name) => (isFallback && name === fallbackHeader ? 'true' : null),
})

/** How the device answers in the server's place: the page's part of what the worker does. */
export function createFallbacks(
  device: Device,
): Omit<OfflineHooks, 'isOffline' | 'setOffline' | 'checkLine'> {
  const currentAccount = async () => (page.user ? device.account : deviceAccount())

  const askedAt = new WeakMap<RequestConfig, number>()
  /** What waited when a read left: the answer may lack a write that is sent while the read is under way. */
  const waitingAtStart = new WeakMap<RequestConfig, Promise<OfflineRequestRecord[]>>()

  async function completed(config: RequestConfig, answer: unknown): Promise<unknown> {
    const writes = await waitingAtStart.get(config)
    return writes?.length ? withQueuedWrites(requestOf(config), answer, writes) : answer
  }

  function hold(write: Write): (isDone: boolean) => void {
    try {
      if (page.user) return holdRequest(write, page.user._id)
    } catch {
      // What has no JSON form is sent all the same.
    }
    return () => {}
  }

  /** Null, after a message, when the device can't keep the write. */
  async function queue(write: Write, mayBeStored: boolean): Promise<Fields | null> {
    if (!page.user) return null
    try {
      const queued = await enqueueOfflineRequest(write, await device.account, { mayBeStored })
      // Without this a browser that runs out of space may throw the queue away.
      void navigator.storage?.persist?.().catch(() => {})
      void navigator.serviceWorker?.getRegistration().then(registerBackgroundSync, () => {})
      if (!isOffline.value) void replayOfflineQueue()
      return queued
    } catch {
      myalert('pop-error', t('OFFLINE.NOT_KEPT'))
      return null
    }
  }

  /** Rejects when the write has to wait and can't: it must not be sent ahead of the others. */
  async function queueBehind(write: Write): Promise<Fields | null> {
    if (write.method === 'GET' || !page.user) return null
    // After a try without an answer nobody could tell whether the command was carried out. And where the line
    // is back already, a change would replace what others have saved: only the queue lays it over that.
    const isChange = changesOf(write).some(({ id, kind }) => kind === 'update' || stateBefore(id))
    const isUnsafe = !isRepeatable(write) || isChange
    const skipsTry = isOffline.value && isOfflineEnabled(write) && isUnsafe
    if (!skipsTry && !(await mustWait(write, await device.account))) return null
    // The rest of its save comes behind it. A file is held already.
    const letGo = write.upload ? () => {} : hold(write)
    const queued = await queue(write, false)
    letGo(!!queued)
    if (!queued) throw new Error('The device did not take the write')
    return queued
  }

  /** Rejects when the record's queued writes can't be sent first: they would undo the command. */
  async function letQueuePass(command: Write, account: string): Promise<void> {
    if (!(await actsOnWaiting(command, account))) return
    if (!isOffline.value) await replayOfflineQueue()
    if (!(await actsOnWaiting(command, account))) return
    myalert('pop-error', t(isOffline.value ? 'OFFLINE.NEEDS_CONNECTION' : 'OFFLINE.SEND_FIRST'))
    throw new Error('The record has writes that are not sent yet')
  }

  async function read(config: RequestConfig, request: Write): Promise<HttpAnswer> {
    const account = await currentAccount()
    if (!config.responseType) {
      const known = (await getCachedQueryResponse(request, account)) ?? emptyAnswer(request)
      return answerOf(config, known ?? null, 200, true)
    }
    const file = await queuedFile(request.url, account)
    const content = config.responseType === 'blob' ? file : await file?.arrayBuffer()
    return answerOf(config, content ?? null, 200, true)
  }

  return {
    keepsFiles: () => !!page.user && !!navigator.locks,
    sealAhead: (file) => void sealedFile(file).catch(() => {}),

    hold: (request) => hold('file' in request ? uploadOf(request) : requestOf(request)),

    async holdBack(config) {
      // Until then the worker would answer from what the former user left.
      const account = page.user && (await device.account)
      const request = requestOf(config)
      askedAt.set(config, Date.now())
      if (readKind(request)?.startsWith('record')) waitingAtStart.set(config, waitingWrites(account))
      const queued = !(config.data instanceof FormData) && (await queueBehind(request))
      if (queued) return answerOf(config, queued, 202)
      if (account) await letQueuePass(request, account)
      return null
    },

    async holdBackUpload(request) {
      const queued = await queueBehind(uploadOf(request))
      return queued && { data: queued, status: 202 }
    },

    async cacheQueryResponse({ config, data: answer }) {
      device.onAnswer()
      const { method } = config
      const { url, data: sent } = requestOf(config)
      const isRead = readKind({ method, url })
      if (answer instanceof Blob || answer instanceof ArrayBuffer || !(isRead || isRecordWrite(method, url)))
        return
      // Screens go on changing both.
      const request = {
        method,
        url,
        data: safeClone(sent),
        before: statesOnPage({ method, url, data: sent }),
      }
      const data = safeClone(answer)
      const stores = offlineWorker() ? [databaseStore] : [databaseStore, postCacheStore]
      const asked = { request, data, askedAt: askedAt.get(config) ?? 0 }
      if (isRead) void device.account.then((account) => keepAnswer(stores, asked, account))
      // "Saved" is said only once the device has stopped handing out the old text.
      else if (page.user) {
        const account = await device.account
        await noteStoredWrite(request, data, account, stores)
        await settleOlderStates(request, account).catch(() => {})
      }
    },

    async withQueuedWrites(response) {
      const data = await completed(response.config, response.data)
      return { ...response, data: data ?? response.data }
    },

    async handleOfflineFallback(config, _row, failure) {
      const request = requestOf(config)
      const kind = readKind(request)
      if (!isAway(failure)) {
        // The server doesn't know a record whose creation still waits.
        const isMissing = failure.status === 404 && kind === 'record'
        const queued = isMissing && (await completed(config, undefined))
        return queued ? answerOf(config, queued, 200) : null
      }
      device.setOffline(true)
      if (kind && !!config.responseType === (kind === 'file')) return read(config, request)
      const isWanted = isOfflineEnabled(request) && !(config.data instanceof FormData)
      const mayBeStored = isUnanswered(failure) && !config.sentOffline
      const queued = isWanted && (await queue(request, mayBeStored))
      return queued ? answerOf(config, queued, 202) : null
    },

    async handleOfflineUploadFallback(request, _row, failure) {
      // Its record is stored: the file waits for the next session.
      const hasSessionEnded = failure.status === 401
      if (!isAway(failure) && !hasSessionEnded) return null
      if (!hasSessionEnded) device.setOffline(true)
      const queued = await queue(uploadOf(request), isUnanswered(failure))
      return queued && { data: queued, status: 202 }
    },
  }
}
