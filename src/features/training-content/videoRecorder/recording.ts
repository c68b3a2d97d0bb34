import { shallowRef } from 'vue'

/** What the first page has to know of the recorder, which loads when it is opened. */

/** Missing while nothing is recorded. */
export const recordingPhase = shallowRef<'recording' | 'paused'>()

export function isSupported(): boolean {
  const { mediaDevices } = navigator
  const captures = mediaDevices && 'getDisplayMedia' in mediaDevices && 'getUserMedia' in mediaDevices
  return !!captures && 'MediaRecorder' in window
}
