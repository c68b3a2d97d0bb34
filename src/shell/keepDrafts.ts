import { clock } from '@/ui/clock'
import { events } from '@/ui/events'

declare module '@/ui/events' {
  interface AppEvents {
    /** The page is about to be left: open forms keep their unsaved work on the device. */
    saveEntityToLocalStorageAfterLogout: undefined
  }
}

/** Forms seal what was typed before it is kept. */
const timeToSeal = 300

/** To be awaited before the page is left. */
export function keepDrafts(): Promise<void> {
  events.emit('saveEntityToLocalStorageAfterLogout')
  return clock.wait(timeToSeal)
}
