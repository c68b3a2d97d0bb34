import { shallowRef } from 'vue'
import type { SyncResult } from './device/messages'

/** Offline mode. Screens read it as `offline.isOffline()` and follow every switch. */
export const isOffline = shallowRef(false)

/** How many writes of the user the server has not taken yet. */
export const unsentCount = shallowRef(0)

declare module '@/ui/events' {
  interface AppEvents {
    /** Offline mode was switched on or off. */
    'tulan-network-status': { online: boolean }
    /** A run of sending queued writes has ended. */
    'tulan-sync-complete': SyncResult
    /** The user has discarded changes that pages may still show, and new records with these ids. */
    'queued-write-discarded': string[]
  }
}
