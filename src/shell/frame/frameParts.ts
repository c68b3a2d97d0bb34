import { type Component, shallowReactive } from 'vue'

/** What other areas make for the page frame. The frame does without a part that is missing. */
export interface FrameParts {
  /** The menu at the foot of the self-service area. */
  selfServiceMenu?: Component
  /** Records screen and camera: shown while `open`, emits `recorded` with a file. */
  recorder?: { panel: Component; isRecording(): boolean }
}

export const frameParts = shallowReactive<FrameParts>({})
