import { clientConfig } from '@/core/config'
import { drafts } from '@/offline/drafts'
import { askToStay, onIdle } from '@/shell/idle'
import { keepDrafts } from '@/shell/keepDrafts'
import { clock } from '@/ui/clock'
import { events } from '@/ui/events'

const timeToAnswer = 600_000

async function leave(go: () => void): Promise<void> {
  await keepDrafts()
  go()
}

/** After 20 minutes without a sign of the user: asks once whether to stay signed in. */
export function watchIdle(): void {
  const openLogin = () => clientConfig.goToLogin()
  drafts.removeExpired()
  onIdle(async () => {
    events.emit('IdleTimeout')
    const stopTimer = clock.after(timeToAnswer, () => void leave(openLogin))
    const stays = await askToStay()
    stopTimer()
    await leave(stays ? () => location.reload() : openLogin)
  })
}
