import { type Component, shallowReactive } from 'vue'

/** What modules add to the page frame with their `frame` member. Each part is optional. */
export interface FrameParts {
  /** The menu at the foot of the self-service area. */
  selfServiceMenu?: Component
  /** Records screen and camera, for the user to download. */
  recorder?: {
    /** Whether this browser can record both. */
    isSupported(): boolean
    /** Also while it is paused. */
    isRecording(): boolean
    /** Brings it back where it was hidden while it records. */
    open(): Promise<void>
  }
}

export const frameParts = shallowReactive<FrameParts>({})
