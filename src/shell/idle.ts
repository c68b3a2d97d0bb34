import { session } from '@/core/http/hooks'
import { stored } from '@/core/storage'
import { clock } from '@/ui/clock'
import { confirm } from '@/ui/dialogs/dialogs'
import { events } from '@/ui/events'
import { t } from '@/ui/translate'

const idleTime = 1_201_000
const signsOfLife = ['pointerdown', 'pointermove', 'keydown', 'wheel', 'touchstart', 'scroll']

/** Who works in one tab is not away from the others. */
const lastSign = stored<number>('lastSignOfLife')
const timeBetweenNotes = 5000

/** Until the user counts as away, as far as the tabs have noted it. */
export function timeLeft(): number {
  const last = lastSign.load() ?? 0
  // A clock that was put back would keep an empty desk signed in.
  return last > clock.now() ? 0 : last + idleTime - clock.now()
}

/** Runs `action` once, after 20 minutes without a sign of the user in any tab. */
export function onIdle(action: () => void): void {
  const watching = new AbortController()
  let last = 0
  let noted = -Infinity

  function note(): void {
    last = clock.now()
    if (last - noted < timeBetweenNotes) return
    noted = last
    lastSign.save(last)
  }

  function check(): void {
    const left = Math.max(last + idleTime - clock.now(), timeLeft())
    if (left > 0) return void clock.after(left, check)
    watching.abort()
    for (const stop of stopListening) stop()
    action()
  }

  const stopListening = [events.on('activity', note), events.on('state-change-success', note)]
  for (const name of signsOfLife)
    window.addEventListener(name, note, { passive: true, capture: true, signal: watching.signal })
  note()
  check()
}

export const askToStay = (): Promise<boolean> =>
  confirm({
    signal: session.ended,
    message: t('LOGIN.LOGIN_TIMEOUT'),
    confirmLabel: t('ACTIONS.GENERAL.YES'),
    cancelLabel: t('ACTIONS.GENERAL.NO'),
    confirmStyle: 'success',
    cancelStyle: 'danger',
  })
