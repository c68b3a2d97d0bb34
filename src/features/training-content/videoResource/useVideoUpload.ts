import { onScopeDispose, shallowReactive } from 'vue'
import { attempt } from '@/ui/attempt'
import { events } from '@/ui/events'
import { startUpload, type UploadedVideo, type UploadProgress } from './bunnyVideoUploadService'
import { probeFileDurationSeconds } from './videoResourceDurationService'

/** Longer videos are neither uploaded nor recorded. */
export const mostMinutes = 60

export interface VideoUpload {
  readonly stage: 'idle' | 'probing' | 'tooLong' | 'uploading' | 'failed' | 'done'
  readonly fileSize?: number
  readonly progress?: UploadProgress
  /** What the upload has made. */
  readonly video?: UploadedVideo
  /** A file is on its way, or there. */
  readonly isTaken: boolean
  /** Checks and uploads a file; does nothing while `isTaken`. The length is for a file that doesn't say its own. */
  send(file: File, durationSeconds?: number): Promise<void>
}

interface Options {
  /** What the record says of the video by now. */
  describe(): { title?: string; ownerId?: string }
  onDone(): unknown
}

/** The upload of one form. It ends with the form. */
export function useVideoUpload({ describe, onDone }: Options): VideoUpload {
  type State = { -readonly [Name in keyof VideoUpload]: VideoUpload[Name] }
  const leaving = new AbortController()
  onScopeDispose(() => leaving.abort())

  async function upload(file: File, durationSeconds?: number): Promise<void> {
    const length = await probeFileDurationSeconds(file).catch(() => durationSeconds)
    if (leaving.signal.aborted) return
    if (length !== undefined && length > mostMinutes * 60) {
      state.stage = 'tooLong'
      return
    }
    state.stage = 'uploading'
    try {
      state.video = await startUpload(file, {
        ...describe(),
        // No seconds would say that the length is unknown.
        durationSeconds: length === undefined ? undefined : Math.max(1, Math.round(length)),
        signal: leaving.signal,
        onProgress(progress) {
          state.progress = progress
          // Its author may be away: signed out, they would lose the video.
          events.emit('activity')
        },
      })
    } catch {
      state.stage = 'failed'
      return
    }
    state.stage = 'done'
    await attempt(onDone)
  }

  const state: State = shallowReactive({
    stage: 'idle',
    get isTaken() {
      return ['probing', 'uploading', 'done'].includes(state.stage)
    },
    async send(file, durationSeconds) {
      if (state.isTaken) return
      Object.assign(state, { stage: 'probing', fileSize: file.size, progress: undefined })
      await upload(file, durationSeconds)
    },
  })
  return state
}
