import { clientConfig } from '@/core/config'
import { clock } from '@/ui/clock'
import { confirm } from '@/ui/dialogs'
import { events } from '@/ui/events'
import { t } from '@/ui/translate'

const idleTime = 1_200_000
const timeout = 1000
const timeToAnswer = 600_000
/** Forms seal what was typed before it is kept. */
const timeToKeepDrafts = 300

const signsOfLife = ['pointerdown', 'pointermove', 'keydown', 'wheel', 'touchstart', 'scroll']

async function leave(go: () => void): Promise<void> {
  events.emit('saveEntityToLocalStorageAfterLogout')
  await clock.wait(timeToKeepDrafts)
  go()
}

async function askToStay(): Promise<void> {
  const openLogin = () => clientConfig.goToLogin()
  const stopTimer = clock.after(timeToAnswer, () => void leave(openLogin))
  const stays = await confirm({
    message: t('LOGIN.LOGIN_TIMEOUT'),
    confirmLabel: t('ACTIONS.GENERAL.YES'),
    cancelLabel: t('ACTIONS.GENERAL.NO'),
    confirmStyle: 'success',
    cancelStyle: 'danger',
  })
  stopTimer()
  await leave(stays ? () => location.reload() : openLogin)
}

/** After 20 minutes without a sign of the user: asks once whether to stay signed in. */
export function watchIdle(): void {
  const watching = new AbortController()
  let stopTimer = () => {}

  function restart(): void {
    stopTimer()
    stopTimer = clock.after(idleTime + timeout, () => {
      watching.abort()
      for (const stop of stopListening) stop()
      void askToStay()
    })
  }

  const stopListening = [events.on('activity', restart), events.on('state-change-success', restart)]
  for (const name of signsOfLife)
    window.addEventListener(name, restart, { passive: true, capture: true, signal: watching.signal })
  restart()
}
