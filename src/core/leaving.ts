import { clock } from '@/ui/clock'
import { ask } from '@/ui/dialogs/dialogs'
import { events } from '@/ui/events'
import { t } from '@/ui/translate'
import { clientConfig } from './config'
import { page } from './page'
import { goToLiteratureLogin, isLiterature } from './session/login/literature'

declare module '@/ui/events' {
  interface AppEvents {
    /**
     * The page is about to be left: open forms keep what was typed on the device. Each adds a promise, which
     * resolves with true once that is done.
     */
    saveEntityToLocalStorageAfterLogout: Promise<boolean>[]
  }
}

const longestWait = 3000

/** Has open forms keep what was typed; true when one of them did. */
export async function keepWork(): Promise<boolean> {
  const running: Promise<boolean>[] = []
  events.emit('saveEntityToLocalStorageAfterLogout', running)
  const results = await Promise.race([Promise.all(running), clock.wait(longestWait)])
  return !!results?.includes(true)
}

/** Forms and uploads that would lose something object to the event. */
export const losesNothing = (): boolean =>
  window.dispatchEvent(new Event('beforeunload', { cancelable: true }))

let mayBrowserAsk = true
window.addEventListener('beforeunload', (event) => mayBrowserAsk || event.stopImmediatePropagation(), {
  capture: true,
})

export interface Leaving {
  /** The login page says so; true by default. */
  sessionEnded?: boolean
  /** Nobody is there to answer a question, or the user has been asked already. */
  unasked?: boolean
}

let question: Promise<boolean> | undefined

/** What there is of a save whose session has ended: its record may be stored, and the files wait on the device. */
export type Saved = 'NOTHING' | 'ALL_BUT_FILES' | 'FILES_WAIT'

async function askToSignIn(saved: Saved): Promise<boolean> {
  const text = (name: string) => t(`SERVICE_MESSAGES.NOT_SIGNED_IN.${name}`)
  const signIn = await ask({
    title: text(saved === 'NOTHING' ? 'HEADER' : 'SIGN_IN'),
    titleStyle: 'warning',
    message: text(saved === 'NOTHING' ? 'CONTENT' : saved),
    buttons: [
      { label: text('STAY'), value: false },
      { label: text('SIGN_IN'), value: true, style: 'primary' },
    ],
  })
  return signIn === true
}

/** Whoever stays can copy what no form keeps. */
export const offerToSignIn = (saved: Saved = 'NOTHING'): Promise<boolean> =>
  (question ??= askToSignIn(saved).finally(() => (question = undefined)))

const wantedKey = 'addressAfterLogin'

/** A link that was opened without a session is followed after the sign-in. To be called before the first request. */
export function followWantedAddress(): void {
  const address = sessionStorage.getItem(wantedKey)
  sessionStorage.removeItem(wantedKey)
  if (address && !location.hash) history.replaceState(null, '', address)
}

async function leave({ sessionEnded = true, unasked }: Leaving): Promise<void> {
  // The answer decides.
  if (question && !unasked) return
  if (unasked) mayBrowserAsk = false
  const isLost = !(await keepWork()) && !losesNothing()
  if (isLost && !(await offerToSignIn())) return
  mayBrowserAsk = false
  if (!page.user && location.hash) sessionStorage.setItem(wantedKey, location.hash)
  if (sessionEnded && isLiterature()) goToLiteratureLogin(true)
  else clientConfig.goToLogin(sessionEnded)
}

/** The one way from a signed-in page to the login: what was typed is kept first. */
export const leaveForLogin = (leaving: Leaving = {}): void => void leave(leaving)
