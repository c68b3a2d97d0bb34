import { numberFormat } from '@/core/i18n/numberFormat'
import { clock } from '@/ui/clock'
import type { VideoResource } from '../onlineTraining'

/** Lengths of videos and sizes of their files, read and told. */

export const hasPersistedDuration = ({ durationInMilliseconds: duration }: VideoResource): boolean =>
  Number.isFinite(duration) && duration! > 0

/** As "4:05"; empty without a length. */
export function formatDurationFromMillis(duration: number | null | undefined): string {
  if (typeof duration !== 'number' || !(duration > 0)) return ''
  const seconds = Math.round(duration / 1000)
  return `${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, '0')}`
}

const oneDecimal = numberFormat({ minimumFractionDigits: 1, maximumFractionDigits: 1 })
const units = ['B', 'KB', 'MB', 'GB', 'TB']

export function formatBytes(bytes: number | null | undefined): string {
  if (typeof bytes !== 'number' || !(bytes > 0)) return ''
  let [count, unit] = [bytes, 0]
  while (count >= 1024 && unit < units.length - 1) {
    count /= 1024
    unit++
  }
  return `${unit && count < 10 ? oneDecimal(count) : Math.round(count)} ${units[unit]}`
}

/** A damaged file may never answer. */
const longestProbe = 20_000

/** Reads how long a video file plays; rejects where the browser can't tell. */
export async function probeFileDurationSeconds(file: Blob | undefined): Promise<number> {
  if (!file) throw new Error('no-file')
  const address = URL.createObjectURL(file)
  const video = document.createElement('video')
  const listening = new AbortController()
  let stopWaiting = () => {}
  try {
    return await new Promise<number>((resolve, reject) => {
      const on = (name: string, act: () => void) =>
        video.addEventListener(name, act, { signal: listening.signal })
      const isKnown = () => Number.isFinite(video.duration) && video.duration > 0
      const end = () => (isKnown() ? resolve(video.duration) : reject(new Error('duration-unreadable')))
      on('error', () => reject(new Error('metadata-error')))
      on('loadedmetadata', () => {
        if (isKnown()) return end()
        // A recording doesn't say its length: the browser finds it on the way to the end, at times after it has
        // told of the first step.
        for (const step of ['durationchange', 'timeupdate']) on(step, () => isKnown() && end())
        on('seeked', end)
        video.currentTime = Number.MAX_SAFE_INTEGER
      })
      stopWaiting = clock.after(longestProbe, end)
      video.preload = 'metadata'
      video.src = address
    })
  } finally {
    stopWaiting()
    listening.abort()
    URL.revokeObjectURL(address)
    video.removeAttribute('src')
    video.load()
  }
}
