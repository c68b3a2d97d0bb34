import { clientConfig } from '@/core/config'
import { clock } from '@/ui/clock'
import { sendDirectly } from './device/direct'
import { isOffline } from './mode'

/** The line may be slow, or full of other requests. */
const probeTime = 5000
/** A page that is at rest gives up in time. */
const tolerance = 100
const pollingTime = 8000
const confirmationTime = 3500

/** True when the server itself answers. */
export async function probeConnectivity(limit = probeTime, isRepeated = false): Promise<boolean> {
  const begun = clock.now()
  const url = `${clientConfig.restBaseUrl}/tulan-status/info?t=${begun}`
  const { ok } = await sendDirectly({ method: 'GET', url }, limit)
  // A page that was busy or asleep until then has given up an answer without hearing it.
  const isLate = clock.now() - begun > limit + tolerance
  return ok || (isLate && !isRepeated && probeConnectivity(limit, true))
}

/** Switches offline mode on at the first sign, and off only when the server has answered twice in a row. */
export function createConnectivity(onSwitch: (online: boolean) => void, probe = probeConnectivity) {
  let stopPolling: (() => void) | undefined
  let cancelConfirmation: (() => void) | undefined
  let checking: Promise<void> | undefined
  let answers = 0

  function startProbePolling(): void {
    stopPolling ??= clock.every(pollingTime, async () => (await probe()) && noteAnswer())
  }

  function confirmBackOnline(): void {
    cancelConfirmation?.()
    let isCancelled = false
    const stopTimer = clock.after(confirmationTime, async () => {
      const isThere = await probe()
      if (isCancelled) return
      cancelConfirmation = undefined
      if (!isThere) return startProbePolling()
      stopPolling?.()
      stopPolling = undefined
      if (!isOffline.value) return
      isOffline.value = false
      onSwitch(true)
    })
    cancelConfirmation = () => {
      isCancelled = true
      stopTimer()
    }
  }

  /** On a slow line the next one comes before the return is confirmed, and must not put that off. */
  function noteAnswer(): void {
    if (!cancelConfirmation) confirmBackOnline()
  }

  function enterOfflineMode(): void {
    cancelConfirmation?.()
    cancelConfirmation = undefined
    if (isOffline.value) return
    isOffline.value = true
    onSwitch(false)
    startProbePolling()
  }

  async function check(): Promise<void> {
    const before = answers
    // Where the server is slow, what was asked earlier may be answered while the probe waits.
    if (!isOffline.value && !(await probe()) && answers === before) enterOfflineMode()
  }

  async function onConnectivityEvent(): Promise<void> {
    if (await probe()) confirmBackOnline()
    else startProbePolling()
  }

  return {
    /** Asking for online only begins a confirmation. */
    setOffline(wanted: boolean): void {
      if (!wanted) answers++
      if (wanted && !isOffline.value) enterOfflineMode()
      if (!wanted && isOffline.value) noteAnswer()
    },
    checkLine: (): Promise<void> => (checking ??= check().finally(() => (checking = undefined))),
    /** The phone's shell raises the events on the document. */
    listen(): void {
      for (const target of [window, document]) {
        target.addEventListener('offline', enterOfflineMode)
        target.addEventListener('online', () => void onConnectivityEvent())
      }
    },
  }
}
