import { clientConfig } from '@/core/config'
import { clock } from '@/ui/clock'
import { sendDirectly } from './device/direct'
import { isOffline } from './mode'

const probeTime = 2000
/** While other requests fill the line. */
const longProbeTime = 5000
const pollingTime = 8000
const confirmationTime = 3500

/** True when the server itself answers. */
export async function probeConnectivity(limit = probeTime): Promise<boolean> {
  const url = `${clientConfig.restBaseUrl}/tulan-status/info?t=${clock.now()}`
  return (await sendDirectly({ method: 'GET', url }, limit)).ok
}

/** Switches offline mode on at the first sign, and off only when the server has answered twice in a row. */
export function createConnectivity(onSwitch: (online: boolean) => void, probe = probeConnectivity) {
  let stopPolling: (() => void) | undefined
  let cancelConfirmation = () => {}
  let checking: Promise<void> | undefined

  function startProbePolling(): void {
    stopPolling ??= clock.every(pollingTime, async () => (await probe()) && confirmBackOnline())
  }

  function confirmBackOnline(): void {
    cancelConfirmation()
    let isCancelled = false
    const stopTimer = clock.after(confirmationTime, async () => {
      const isThere = await probe()
      if (isCancelled) return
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

  function enterOfflineMode(): void {
    cancelConfirmation()
    if (isOffline.value) return
    isOffline.value = true
    onSwitch(false)
    startProbePolling()
  }

  async function check(): Promise<void> {
    if (!isOffline.value && !(await probe(longProbeTime))) enterOfflineMode()
  }

  async function onConnectivityEvent(): Promise<void> {
    if (await probe()) confirmBackOnline()
    else startProbePolling()
  }

  return {
    /** Asking for online only begins a confirmation. */
    setOffline(wanted: boolean): void {
      if (wanted && !isOffline.value) enterOfflineMode()
      if (!wanted && isOffline.value) confirmBackOnline()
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
