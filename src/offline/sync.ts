import { shallowRef } from 'vue'
import { clientConfig } from '@/core/config'
import { offline } from '@/core/http/hooks'
import { page } from '@/core/page'
import { clock } from '@/ui/clock'
import type { OfflineRequestRecord } from './device/database'
import { type PageMessage, registerBackgroundSync } from './device/messages'
import { awaitLeft, sendable, unsentWrites } from './device/queue'
import { processQueue } from './device/replay'
import { isOffline, unsentCount } from './mode'
import { handleWorkerMessage } from './syncMessages'

const firstRetry = 8000
const longestRetry = 300_000

/** The user's writes that the server has not taken yet, oldest first. */
export const unsent = shallowRef<OfflineRequestRecord[]>([])

/** Runs `work` now, or once more after the run that is under way. */
function coalesced(work: () => Promise<void>): () => Promise<void> {
  let running = Promise.resolve()
  let next: Promise<void> | undefined
  return () =>
    (next ??= running.then(() => {
      next = undefined
      return (running = work().catch(() => {}))
    }))
}

let retryTime = firstRetry
let stopRetry: (() => void) | undefined

/** A server that was busy brings no change of the connection that would start the next run. */
function planRetry(isNeeded: boolean): void {
  if (!isNeeded) {
    stopRetry?.()
    stopRetry = undefined
    retryTime = firstRetry
    return
  }
  stopRetry ??= clock.after(retryTime, () => {
    stopRetry = undefined
    retryTime = Math.min(retryTime * 2, longestRetry)
    void replayOfflineQueue()
  })
}

export const refreshUnsent = coalesced(async () => {
  const writes = await unsentWrites(page.user?._id)
  if (writes.length < unsent.value.length) retryTime = firstRetry
  unsent.value = writes
  unsentCount.value = writes.length
  planRetry(!isOffline.value && sendable(writes).length > 0)
})

/** Sends what waits, from this page. Settles when the run has ended. */
export const replayOfflineQueue = coalesced(async () => {
  await processQueue(handleWorkerMessage).finally(refreshUnsent)
  // Offline mode looks out for the connection, where repeated tries would come ever later.
  if (stopRetry) await offline.checkLine()
})

/** Sends what other pages leave that are closed in the middle of a save. */
export async function sendLeft(): Promise<void> {
  if (await awaitLeft().catch(() => false)) await replayOfflineQueue()
}

/** The worker that answers this page's requests while there is no connection. */
export function offlineWorker(): ServiceWorker | undefined {
  const controller = navigator.serviceWorker?.controller
  return controller?.scriptURL.includes('device=mobile') ? controller : undefined
}

/** The worker goes on when the page is closed. */
export async function triggerSync({ inBackground = false } = {}): Promise<void> {
  const message: PageMessage = { type: 'TRIGGER_SYNC', baseUrl: clientConfig.restBaseUrl }
  const controller = offlineWorker()
  controller?.postMessage(message, [])
  if (controller && !inBackground) return
  const registration = await Promise.race([navigator.serviceWorker?.ready, clock.wait(1000)])
  if (!registration) return
  if (!controller) registration.active?.postMessage(message, [])
  if (inBackground) await registerBackgroundSync(registration)
}
