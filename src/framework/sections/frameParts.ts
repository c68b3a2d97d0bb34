import { type Component, shallowReactive } from 'vue'

/** What modules add to the page frame with their `frame` member. Each part is optional. */
export interface FrameParts {
  /** The menu at the foot of the self-service area. */
  selfServiceMenu?: Component
  /** Records screen and camera: shown while `open`, emits `recorded` with a file. */
  recorder?: { panel: Component; isRecording(): boolean }
}

export const frameParts = shallowReactive<FrameParts>({})
