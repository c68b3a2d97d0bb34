import { clientConfig } from '@/core/config'
import { askToStay, onIdle } from '@/shell/idle'
import { clock } from '@/ui/clock'
import { events } from '@/ui/events'

const timeToAnswer = 600_000
/** Forms seal what was typed before it is kept. */
const timeToKeepDrafts = 300

async function leave(go: () => void): Promise<void> {
  events.emit('saveEntityToLocalStorageAfterLogout')
  await clock.wait(timeToKeepDrafts)
  go()
}

/** After 20 minutes without a sign of the user: asks once whether to stay signed in. */
export function watchIdle(): void {
  const openLogin = () => clientConfig.goToLogin()
  onIdle(async () => {
    const stopTimer = clock.after(timeToAnswer, () => void leave(openLogin))
    const stays = await askToStay()
    stopTimer()
    await leave(stays ? () => location.reload() : openLogin)
  })
}
