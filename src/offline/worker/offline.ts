/*
 * Connects the service worker's events to the release's files, the request handlers and the queue
 * of writes. A page's message either stores a list ahead of its use or has the queue sent. If
 * writes are left after that, a background sync is registered, and its event sends the queue in
 * the same way.
 */
import { deviceAccount } from '../device/account'
import { keepAnswer, wholeList } from '../device/answers'
import { postCacheStore } from '../device/answerStores'
import { sendDirectly } from '../device/direct'
import { isQueueSync, type PageMessage, registerBackgroundSync } from '../device/messages'
import { awaitLeft, waitingWrites } from '../device/queue'
import { processQueue } from '../device/replay'
import { dropOldReleases, installRelease } from './files'
import { handlerOf } from './routes'
import { sendToClients, worker } from './scope'

/**
 * Held in memory only: a worker that the browser restarts has this default until the next
 * `TRIGGER_SYNC` brings an address.
 */
let baseUrl = `${worker.location.origin}/rest`

/** Also what the open pages may leave, should they be closed in the middle of a save. False when writes are left. */
async function sendQueue(): Promise<boolean> {
  // A failure is dropped here because the result is judged by the writes that are still waiting.
  const send = () => processQueue(sendToClients).catch(() => {})
  await send()
  if (await awaitLeft()) await send()
  return !(await waitingWrites(await deviceAccount())).length
}

async function fetchAndCacheList(address: string): Promise<void> {
  const account = await deviceAccount()
  const request = wholeList({ baseUrl, address })
  // Taken before sending, so that the answer is kept with the time of the question and not of its
  // arrival.
  const askedAt = Date.now()
  const { ok, data } = await sendDirectly(request)
  if (ok) await keepAnswer([postCacheStore], { request, data, askedAt }, account)
}

async function handleMessage(message: PageMessage | null): Promise<void> {
  if (message?.type === 'PRE_CACHE_ENTITY' && message.restPath) await fetchAndCacheList(message.restPath)
  if (message?.type !== 'TRIGGER_SYNC') return
  baseUrl = message.baseUrl || baseUrl
  if (!(await sendQueue())) await registerBackgroundSync(worker.registration)
}

/** The browser tries again later when this rejects. */
async function syncInBackground(): Promise<void> {
  if (!(await sendQueue())) throw new Error('Writes are still waiting')
}

/** Keeps the pages working without a connection. */
export function serveOffline(): void {
  worker.addEventListener('install', (event) => event.waitUntil(installRelease()))
  worker.addEventListener('activate', (event) => event.waitUntil(dropOldReleases()))
  worker.addEventListener('fetch', (event) => {
    const handler = handlerOf(event.request)
    // Without `respondWith` the browser carries out the request itself.
    if (handler) event.respondWith(handler(event))
  })
  worker.addEventListener('message', (event) =>
    event.waitUntil(handleMessage(event.data as PageMessage | null)),
  )
  worker.addEventListener('sync', (event) => isQueueSync(event.tag) && event.waitUntil(syncInBackground()))
}
