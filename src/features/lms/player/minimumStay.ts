import { computed, onScopeDispose, reactive, ref, watch } from 'vue'
import { clock } from '@/ui/clock'
import { formatDurationHuman, playbackFrameExpectedSec } from '../playback/durations'
import type { LmsStepFrame } from '../playback/frames'
import { usePlayer, type StepGateState } from './playerApi'

/** Counts the seconds that a trainee has to stay on a page or a slide. It starts at once, and anew with its gate. */
export function useMinimumStay(frame: LmsStepFrame, gate: StepGateState) {
  const player = usePlayer()
  const requiredSec = Math.max(0, Math.floor(playbackFrameExpectedSec(frame, player.course)) || 0)
  const elapsedSec = ref(0)
  const remainingSec = computed(() => requiredSec - elapsedSec.value)
  const isOver = computed(() => !gate.applies || remainingSec.value <= 0)

  let stop = () => {}
  function restart(): void {
    stop()
    elapsedSec.value = 0
    if (isOver.value) return
    const start = clock.now()
    stop = clock.every(1000, () => {
      elapsedSec.value = Math.min(Math.max(0, Math.floor((clock.now() - start) / 1000)), requiredSec)
      if (isOver.value) stop()
    })
  }
  watch(() => gate.applies, restart, { immediate: true })
  onScopeDispose(() => stop())

  return reactive({
    requiredSec,
    elapsedSec,
    remainingSec,
    /** The rest as text, such as "0:45". */
    remaining: computed(() => formatDurationHuman(remainingSec.value)),
    isOver,
    restart,
  })
}

export type MinimumStay = ReturnType<typeof useMinimumStay>
