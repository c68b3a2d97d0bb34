import { onScopeDispose, reactive } from 'vue'
import { attempt } from '@/ui/attempt'
import { clock } from '@/ui/clock'
import { type VelSignClientState, velsignService } from './velsignService'

const pause = 4000
/** Whoever has the application has started it by then. */
const patience = 10_000

/** Serves all submissions of the page for a while. */
let known: VelSignClientState | undefined

/** Waits until the signing application is ready. */
export function useSigner() {
  const signer = reactive({
    isReady: false,
    /** It may not be installed. */
    isMissing: false,
    /** Nothing is known, and nobody is asking just now. */
    hasFailed: false,
    check,
    /** It has refused, whatever was known of it. */
    forget(): void {
      known = undefined
      void check()
    },
  })
  let stopWaiting = () => {}
  const stopPatience = clock.after(patience, () => (signer.isMissing = true))
  let isOver = false
  onScopeDispose(() => {
    isOver = true
    stopWaiting()
    stopPatience()
  })

  async function check(): Promise<void> {
    stopWaiting()
    signer.hasFailed = false
    let found: VelSignClientState | undefined
    await attempt(async () => (found = await velsignService.checkStateIfNeeded(known)))
    if (isOver) return
    known = found
    signer.isReady = !!found?.ready
    signer.hasFailed = !found
    if (found && !found.ready) stopWaiting = clock.after(pause, () => void check())
  }
  void check()
  return signer
}
