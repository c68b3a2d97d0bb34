import { clock } from '@/ui/clock'
import { ask } from '@/ui/dialogs/dialogs'
import { events } from '@/ui/events'
import { t } from '@/ui/translate'
import { clientConfig } from './config'
import { session } from './http/hooks'
import { page } from './page'
import { goToLiteratureLogin, isLiterature } from './session/login/literature'

declare module '@/ui/events' {
  interface AppEvents {
    /**
     * The page is about to be left: open forms keep what was typed on the device. Each adds a promise, which
     * resolves with true once that is done.
     */
    saveEntityToLocalStorageAfterLogout: Promise<boolean>[]
    /** The page's user has signed in again, in another tab. */
    'session-returned': undefined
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
  /** The user has been asked already, or is another one now. */
  unasked?: boolean
}

let question: Promise<boolean> | undefined
let absence: Promise<boolean> | undefined

const text = (name: string) => t(`SERVICE_MESSAGES.NOT_SIGNED_IN.${name}`)

/** What there is of a save whose session has ended: its record may be stored, and the files wait on the device. */
export type Saved = 'NOTHING' | 'ALL_BUT_FILES' | 'FILES_WAIT'

async function askToSignIn(saved: Saved): Promise<boolean> {
  const signIn = await ask({
    title: text(saved === 'NOTHING' ? 'HEADER' : 'SIGN_IN'),
    titleStyle: 'warning',
    message: text(saved === 'NOTHING' ? 'CONTENT' : saved),
    buttons: [
      { label: text('STAY'), value: false },
      { label: text('SIGN_IN'), value: true, style: 'primary' },
    ],
    signal: session.ended,
  })
  return signIn === true
}

/** Covers the page until its user has signed in again, in another tab. The phone app has no other. */
async function waitForUser(): Promise<boolean> {
  if ('deviceBridge' in window) return true
  const { title } = document
  const { classList } = document.documentElement
  document.title = text('SIGNED_OUT')
  classList.add('is-covered')
  while (!session.isCurrent()) {
    const back = new AbortController()
    const stopListening = events.on('session-returned', () => back.abort())
    const signIn = await ask({
      id: 'signed-out',
      title: text('SIGNED_OUT'),
      message: text('UNSAVED_WAITS'),
      buttons: [{ label: text('SIGN_IN'), value: true, style: 'primary' }],
      dismissible: false,
      signal: back.signal,
      // Without a connection the dialog may not load.
    }).catch(() => clock.wait(longestWait))
    stopListening()
    // Where no tab can be opened, the browser asks whether to leave.
    if (signIn && !session.isCurrent() && !window.open(clientConfig.loginPagePath)) clientConfig.goToLogin()
  }
  classList.remove('is-covered')
  document.title = title
  return false
}

/** Whoever stays can copy what no form keeps. Once the session is over for all tabs, the page waits for its user. */
export const offerToSignIn = (saved: Saved = 'NOTHING'): Promise<boolean> =>
  session.isCurrent()
    ? (question ??= askToSignIn(saved).finally(() => (question = undefined)))
    : (absence ??= waitForUser().finally(() => (absence = undefined)))

const wantedKey = 'addressAfterLogin'

/** A link that was opened without a session is followed after the sign-in. To be called before the first request. */
export function followWantedAddress(): void {
  const address = sessionStorage.getItem(wantedKey)
  sessionStorage.removeItem(wantedKey)
  if (address && !location.hash) history.replaceState(null, '', address)
}

async function leave({ sessionEnded = true, unasked }: Leaving): Promise<void> {
  // The answer decides.
  if (question && !unasked && session.isCurrent()) return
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
