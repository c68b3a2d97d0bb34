/*
 * Keeps one position per key, stamped with the time of saving, and gives it back only while it is
 * fresh and within the range.
 */
import { stored } from '@/core/storage'
import { clock } from '@/ui/clock'
import type { Playback } from './playback'

interface StoredVideoPosition {
  /** In seconds. */
  position: number
  timestamp: number
}

const keptFor = 72 * 60 * 60 * 1000

/** Where the trainee left the video, kept on the device for three days. */
export function storedPosition({ positionKey, isRanged, start, end = Infinity }: Playback) {
  const entry = stored<StoredVideoPosition | null>(positionKey)
  return {
    load(): number | undefined {
      const { position, timestamp } = entry.load() ?? {}
      if (typeof position !== 'number' || typeof timestamp !== 'number') return undefined
      // Exactly 72 hours still counts as fresh.
      if (clock.now() - timestamp > keptFor) {
        entry.purge()
        return undefined
      }
      // For a range from 10 to 40, a stored 50 is ignored but not purged; 10 and 40 themselves are
      // accepted.
      return isRanged && (position < start || position > end) ? undefined : position
    },
    save: (position: number) => entry.save({ position, timestamp: clock.now() }),
    purge: () => entry.purge(),
  }
}
