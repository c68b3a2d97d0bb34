import { onScopeDispose, reactive, ref, watch } from 'vue'
import { clock } from '@/ui/clock'
import {
  lmsItemClassOf,
  lmsItemIdOf,
  presentWithinSecOf,
  type LmsAttendanceCheckpointItem,
} from '../course/lmsItemModel'
import type { LmsStepFrame } from '../playback/frames'
import { usePlayer, type StepGateState } from './playerApi'

/** Moving the pointer alone proves nothing: it may have been pushed. */
const activities = ['pointerdown', 'touchstart', 'keydown', 'input']
const listening = { capture: true, passive: true }

/**
 * Fails a checkpoint whose trainee does nothing for its whole time: that is recorded, and playback goes back to
 * the part of the video before it. Whatever the trainee does starts the time again.
 *
 * @example const countdown = useInactivityCountdown(frame, gate, { isWaiting: () => !isAnswered.value })
 */
export function useInactivityCountdown(
  { item }: LmsStepFrame,
  gate: StepGateState,
  /** Until the checkpoint has been answered. */
  { isWaiting }: { isWaiting(): boolean },
) {
  const player = usePlayer()
  const checkpoint = item as LmsAttendanceCheckpointItem
  const limitSec = presentWithinSecOf(checkpoint)
  const secondsLeft = ref<number>()
  const hasTimedOut = ref(false)
  let lastActivity = clock.now()
  const elapsedSec = () => Math.max(0, Math.floor((clock.now() - lastActivity) / 1000))

  function timeOut(): void {
    hasTimedOut.value = true
    const failure = { actionType: 'CHECKPOINT_FAILED', outcome: 'FAILURE' } as const
    // The request layer tells when it can't be recorded; the trainee has to go back all the same.
    player
      .recordProgress({
        kind: 'itemAction',
        itemId: lmsItemIdOf(checkpoint),
        itemClass: lmsItemClassOf(checkpoint),
        ...failure,
      })
      .catch(() => {})
    void player.rollbackPlaybackToPreviousRangedVideoAfterGateTimeout(checkpoint)
  }

  function update(): void {
    secondsLeft.value = Math.max(0, limitSec - elapsedSec())
    if (!secondsLeft.value) timeOut()
  }

  const isRunning = () => gate.applies && isWaiting() && !hasTimedOut.value
  /** Too late when the time is over, even if no tick has noticed it yet. */
  function noteActivity(): void {
    if (isRunning()) update()
    if (!isRunning()) return
    lastActivity = clock.now()
    update()
  }

  let stop = () => {}
  watch(
    isRunning,
    (runs) => {
      stop()
      secondsLeft.value = undefined
      if (!runs) return
      lastActivity = clock.now()
      const stopTicking = clock.every(250, update)
      for (const name of activities) document.addEventListener(name, noteActivity, listening)
      stop = () => {
        stopTicking()
        for (const name of activities) document.removeEventListener(name, noteActivity, listening)
      }
      update()
    },
    { immediate: true },
  )
  onScopeDispose(() => stop())

  return reactive({
    /** Known while it runs. */
    secondsLeft,
    hasTimedOut,
    noteActivity,
    /** Since the trainee last did anything. */
    elapsedSec,
  })
}

export type InactivityCountdown = ReturnType<typeof useInactivityCountdown>
