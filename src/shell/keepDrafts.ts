import { drafts } from '@/offline/drafts'
import { clock } from '@/ui/clock'
import { events } from '@/ui/events'

/** Forms seal what was typed before it is kept. */
const timeToSeal = 300

/** To be awaited before the page is left. */
export async function keepDrafts(): Promise<void> {
  events.emit('saveEntityToLocalStorageAfterLogout')
  await Promise.all([clock.wait(timeToSeal), drafts.written()])
}
