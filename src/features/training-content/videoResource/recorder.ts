import { contributionsTo } from '@/framework/sections/contributions'

export interface RecordedVideo {
  file: File
  durationSeconds: number
}

/** Records the camera or the screen in a dialog that hands the file over as soon as the recording stops. */
export interface VideoRecorder {
  /** Whether this browser can record. */
  isSupported(): boolean | Promise<boolean>
  /** With nothing when the user gave up. */
  record(options: {
    modes: readonly ('camera' | 'screen' | 'bubble')[]
    /** Key of the small heading. */
    kicker: string
  }): Promise<RecordedVideo | undefined>
}

declare module '@/framework/sections/contributions' {
  interface Contributions {
    videoRecorders: VideoRecorder
  }
}

/** Undefined where nothing can be recorded. */
export async function findRecorder(): Promise<VideoRecorder | undefined> {
  for (const recorder of contributionsTo('videoRecorders').values())
    if (await recorder.isSupported()) return recorder
  return undefined
}
