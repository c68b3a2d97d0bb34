/*
 * Keeps one timer running that each sign of the user sets back to the start. When it runs out, the
 * listeners go first and then the question appears; the answer either reloads the page or leads to
 * the login address.
 */
import { clock } from '@/ui/clock'
import { confirm } from '@/ui/dialogs'
import { events } from '@/ui/events'
import { t } from '@/ui/translate'

const idleTime = 1000
const timeoutAfterIdle = 1_200_000
const signsOfLife = ['pointerdown', 'pointermove', 'keydown', 'wheel', 'touchstart', 'scroll']

/** After 20 minutes without a sign of the user: asks once whether to stay on this page. */
export function watchIdle(): void {
  let stopTimer = () => {}
  const watching = new AbortController()

  function restart(): void {
    stopTimer()
    stopTimer = clock.after(idleTime + timeoutAfterIdle, askToStay)
  }
  async function askToStay(): Promise<void> {
    // Listening ends before the dialog opens, else moving the pointer to its buttons would start
    // the timer again and bring up a second question.
    watching.abort()
    stopListening()
    const stay = await confirm({
      message: t('LOGIN.LOGIN_TIMEOUT'),
      confirmLabel: t('ACTIONS.GENERAL.YES'),
      cancelLabel: t('ACTIONS.GENERAL.NO'),
      confirmStyle: 'success',
      cancelStyle: 'danger',
    })
    if (stay) location.reload()
    else location.assign('/login')
  }

  for (const name of signsOfLife)
    window.addEventListener(name, restart, { passive: true, capture: true, signal: watching.signal })
  const stopListening = events.on('activity', restart)
  restart()
}
