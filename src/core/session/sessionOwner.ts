import { session } from '@/core/http/hooks'
import { leaveForLogin } from '@/core/leaving'
import { storedText } from '@/core/storage'
import { events } from '@/ui/events'

/** All tabs share one session cookie; this says whose it is. */
const owner = storedText('sessionOwner')

/** False after a sign-out; a session that the server has ended leaves the device usable. */
export const isSignedIn = (): boolean => !!owner.load()

/** Of this page. */
let user: string | undefined
/** Whose session it was when this page last looked. */
let seen: string | undefined
let end = new AbortController()

/** Filters and search texts of lists may hold names. */
function forgetLists(): void {
  try {
    for (const key of Object.keys(sessionStorage)) if (key.startsWith('qzt')) sessionStorage.removeItem(key)
  } catch {
    // Switched off: nothing is stored.
  }
}

/** Once it is another's or nobody's, what was asked about it is answered. */
function see(now?: string): void {
  seen = now
  if (now && now === user) {
    end = new AbortController()
    session.ended = end.signal
  } else {
    end.abort()
    forgetLists()
  }
}

/** Asked before each request too: a tab that was asleep may get its events late. */
function isCurrent(): boolean {
  const now = owner.load()
  if (now !== seen) {
    see(now)
    if (now === user) events.emit('session-returned')
    // What the next user finds unsaved isn't theirs, so the browser must not offer to stay with it.
    else leaveForLogin({ unasked: !!now })
  }
  return now === user
}

/**
 * Makes this tab leave for the login page when another one signs out, or signs in as somebody else. With unsaved work it
 * only leaves for somebody else.
 */
export function claimSession(userId: string): void {
  owner.save(userId)
  // Without storage the tabs can't tell each other anything.
  if (owner.load() !== userId) return
  user = userId
  see(userId)
  for (const name of ['storage', 'pageshow']) window.addEventListener(name, isCurrent)
  session.isCurrent = isCurrent
}

/** After the logout: tells the other tabs, and forgets how the lists of this one were left. */
export function releaseSession(): void {
  owner.purge()
  see()
}
