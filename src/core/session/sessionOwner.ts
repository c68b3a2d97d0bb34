import { clientConfig } from '@/core/config'
import { session } from '@/core/http/hooks'
import { storedText } from '@/core/storage'

/** All tabs share one session cookie; this says whose it is. */
const owner = storedText('sessionOwner')

let stopWatching = () => {}

/** Filters and search texts of lists may hold names, and so does a form that was left half filled. */
function forgetOpenWork(): void {
  try {
    for (const key of Object.keys(sessionStorage))
      if (/^(qzt|drillFormData$)/.test(key)) sessionStorage.removeItem(key)
  } catch {
    // Switched off: nothing is stored.
  }
}

function leave(): void {
  stopWatching()
  session.isCurrent = () => false
  forgetOpenWork()
  // Unsaved work can't be saved any more, so the browser must not offer to stay with it.
  window.addEventListener('beforeunload', (event) => event.stopImmediatePropagation(), { capture: true })
  clientConfig.goToLogin(true)
}

/** Makes this tab leave for the login page when another one signs out, or signs in as somebody else. */
export function claimSession(userId: string): void {
  stopWatching()
  owner.save(userId)
  // Without storage the tabs can't tell each other anything.
  if (owner.load() !== userId) return

  // Asked before each request too: a tab that was asleep may get its events late.
  function check(): boolean {
    const isOwn = owner.load() === userId
    if (!isOwn) leave()
    return isOwn
  }
  const events = ['storage', 'pageshow']
  for (const name of events) window.addEventListener(name, check)
  session.isCurrent = check
  stopWatching = () => {
    for (const name of events) window.removeEventListener(name, check)
    session.isCurrent = () => true
  }
}

/** After the logout: the other tabs leave, and this one forgets how its lists were left. */
export function releaseSession(): void {
  stopWatching()
  owner.purge()
  forgetOpenWork()
}
