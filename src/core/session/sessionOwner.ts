import { session } from '@/core/http/hooks'
import { leaveForLogin } from '@/core/leaving'
import { storedText } from '@/core/storage'

/** All tabs share one session cookie; this says whose it is. */
const owner = storedText('sessionOwner')

/** False after a sign-out; a session that the server has ended leaves the device usable. */
export const isSignedIn = (): boolean => !!owner.load()

let stopWatching = () => {}

/** Filters and search texts of lists may hold names. */
function forgetLists(): void {
  try {
    for (const key of Object.keys(sessionStorage)) if (key.startsWith('qzt')) sessionStorage.removeItem(key)
  } catch {
    // Switched off: nothing is stored.
  }
}

function leave(): void {
  stopWatching()
  session.isCurrent = () => false
  forgetLists()
  // Unsaved work can't be saved any more, so the browser must not offer to stay with it.
  leaveForLogin({ unasked: true })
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
  forgetLists()
}
