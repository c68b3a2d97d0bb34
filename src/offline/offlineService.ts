import { clientConfig } from '@/core/config'
import { registerOffline } from '@/core/http/hooks'
import { clearCache } from '@/core/http/myrest'
import { knownUser, page } from '@/core/page'
import { pendingLogout } from '@/core/session/login/pendingLogout'
import { events } from '@/ui/events'
import { createConnectivity, probeConnectivity } from './connectivity'
import { claimDevice, forgetAnswers } from './device/account'
import { getQueuedRequests, heldWrites, queueName, takeOverLeft } from './device/queue'
import { createFallbacks } from './fallbacks'
import { isOffline } from './mode'
import { preCacheList, registerPreCacheTask, runPreCacheTasks } from './preCache'
import { refreshUnsent, replayOfflineQueue, sendLeft, triggerSync, unsent } from './sync'
import { handleWorkerMessage, toast } from './syncMessages'

/** The start of a page waits for two of these where no connection is. */
const startProbeTime = 2000

const connectivity = createConnectivity((online) => {
  toast(online ? 'OFFLINE.BACK_ONLINE' : 'OFFLINE.NOW_OFFLINE')
  clearCache()
  events.emit('tulan-network-status', { online })
  if (online) void catchUp({ inBackground: true })
})

/** Stays pending on a page without a user. */
const account = knownUser().then(async ({ _id }) => {
  await claimDevice(_id)
  await takeOverLeft().catch(() => {})
  void refreshUnsent()
  return _id
})

async function catchUp(options?: { inBackground: boolean }): Promise<void> {
  await (clientConfig.isLoginPage() ? pendingLogout.send() : account)
  void triggerSync(options).catch(() => {})
  void replayOfflineQueue()
  void runPreCacheTasks()
}

async function startOnPhone(): Promise<void> {
  let hasAnswered = false
  const { setOffline, checkLine } = connectivity
  function onAnswer(): void {
    hasAnswered = true
    setOffline(false)
  }
  registerOffline({
    setOffline,
    checkLine,
    ...createFallbacks({ setOffline, account, onAnswer }),
  })
  navigator.serviceWorker?.addEventListener('message', ({ data }) => handleWorkerMessage(data))
  connectivity.listen()
  // On a slow line a probe gives up while the page is still loading, though its requests get through.
  const isReached = async () => (await probeConnectivity(startProbeTime)) || hasAnswered
  if ((await isReached()) || (await isReached())) await catchUp()
  else setOffline(true)
}

/** Offline mode, the answers in the server's place, and the sending of what was queued. */
export const offlineService = {
  /** A window that has grown too wide for offline work only sends what it queued while it was narrow. */
  init({ isSupported }: { isSupported: boolean }): void {
    new BroadcastChannel(queueName).addEventListener('message', () => {
      void refreshUnsent()
      void sendLeft()
    })
    if (isSupported) void startOnPhone()
    else void account.then(replayOfflineQueue)
  },
  isOnline: (): boolean => !isOffline.value,
  isOffline: (): boolean => isOffline.value,
  registerPreCacheTask,
  preCacheList,
  replayOfflineQueue,

  /** Also what is on its way: without its session the server refuses it. */
  async countUnsent(): Promise<number> {
    await refreshUnsent()
    const held = await heldWrites()
    return unsent.value.length + held.filter((write) => write.account === page.user?._id).length
  },

  /** For the logout; true when no write of any account is left on the device. */
  async forget(): Promise<boolean> {
    await forgetAnswers()
    return !(await getQueuedRequests()).length && !(await heldWrites()).length
  },
}
