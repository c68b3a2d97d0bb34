import { offline } from '@/core/http/hooks'
import { keepWork } from '@/core/leaving'
import { drafts } from '@/offline/drafts'
import { leaveUnattended } from '@/shell/frame/logout'
import { askToStay, onIdle, timeLeft } from '@/shell/idle'
import { clock } from '@/ui/clock'

const timeToAnswer = 600_000
/** Also lets a phone that is back in reach send what waits. */
const timeBetweenChecks = 60_000

/** After 20 minutes without a sign of the user: asks once whether to stay signed in. */
export function watchIdle(): void {
  drafts.removeExpired()
  onIdle(async () => {
    void keepWork()
    let stopTimer = clock.after(timeToAnswer, function leave() {
      // Nobody could sign in again before the connection is back, so the question waits for it.
      const left = offline.isOffline() ? timeBetweenChecks : timeLeft()
      if (left > 0) stopTimer = clock.after(left, leave)
      else void leaveUnattended()
    })
    const stays = await askToStay()
    stopTimer()
    if (stays) await keepWork()
    else await leaveUnattended()
    // With unsaved work the page may stay.
    watchIdle()
    if (stays) location.reload()
  })
}
