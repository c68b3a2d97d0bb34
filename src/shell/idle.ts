import { clock } from '@/ui/clock'
import { confirm } from '@/ui/dialogs/dialogs'
import { events } from '@/ui/events'
import { t } from '@/ui/translate'

const idleTime = 1_201_000
const signsOfLife = ['pointerdown', 'pointermove', 'keydown', 'wheel', 'touchstart', 'scroll']

/** Runs `action` once, after 20 minutes without a sign of the user. */
export function onIdle(action: () => void): void {
  const watching = new AbortController()
  let stopTimer = () => {}

  function restart(): void {
    stopTimer()
    stopTimer = clock.after(idleTime, () => {
      watching.abort()
      for (const stop of stopListening) stop()
      action()
    })
  }

  const stopListening = [events.on('activity', restart), events.on('state-change-success', restart)]
  for (const name of signsOfLife)
    window.addEventListener(name, restart, { passive: true, capture: true, signal: watching.signal })
  restart()
}

export const askToStay = (): Promise<boolean> =>
  confirm({
    message: t('LOGIN.LOGIN_TIMEOUT'),
    confirmLabel: t('ACTIONS.GENERAL.YES'),
    cancelLabel: t('ACTIONS.GENERAL.NO'),
    confirmStyle: 'success',
    cancelStyle: 'danger',
  })
