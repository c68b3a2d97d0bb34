import { computed, onMounted, onScopeDispose, shallowReactive, watch } from 'vue'
import { clock } from '@/ui/clock'
import type { VideoResource } from '../onlineTraining'
import { inferVideoProviderFromUrl } from './videoHost'
import { hasPersistedDuration } from './videoResourceDurationService'

const shortestAddress = 5
const longestWait = 45_000

/** Finds out how long the video at a typed address is, by playing it in a preview. */
export function useDurationDetection(video: VideoResource) {
  const state = shallowReactive({
    isPending: false,
    hasFailed: false,
    /** What the preview plays. */
    previewed: undefined as string | undefined,
  })
  let probed: string | undefined
  let stopWaiting = () => {}

  function settle(hasFailed = false): void {
    stopWaiting()
    Object.assign(state, { isPending: false, hasFailed })
  }

  /** The user has typed an address, or the form shows a stored one. */
  function detect(): void {
    const address = video.url?.trim() ?? ''
    if (address.length < shortestAddress) {
      state.previewed = undefined
      return settle()
    }
    const isProbed = address === probed
    if (isProbed && state.previewed) return
    // The length was that of another video.
    if (probed !== undefined && !isProbed) video.durationInMilliseconds = undefined
    probed = address
    video.videoProvider = inferVideoProviderFromUrl(address)
    settle()
    // The host's player says nothing here.
    state.previewed = video.videoProvider === 'BUNNY' ? undefined : address
    const isTypedIn = ['BUNNY', 'YOUTUBE'].includes(video.videoProvider)
    if (isTypedIn || hasPersistedDuration(video)) return
    state.isPending = true
    stopWaiting = clock.after(longestWait, () => settle(true))
  }

  watch(
    () => hasPersistedDuration(video),
    (isKnown) => isKnown && settle(),
  )
  onMounted(detect)
  onScopeDispose(() => stopWaiting())

  return {
    state,
    detect,
    provider: computed(() => inferVideoProviderFromUrl(video.url)),
    onDurationKnown(seconds: number): void {
      if (seconds > 0) video.durationInMilliseconds = seconds * 1000
    },
  }
}
