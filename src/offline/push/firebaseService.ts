/*
 * Writes the push token of the current device into the user's `properties` and reports whether
 * that changed anything. A phone app takes its token from storage, while a browser fetches one
 * through `getWebToken` and remembers it per account, so that a later token can replace exactly
 * the one it follows. The user is changed in place; saving is left to the caller. In a browser any
 * failure ends as false.
 */
import type { SessionUser } from '@/core/session/sessionUser'
import { storedText } from '@/core/storage'
import { getWebToken } from './webToken'

type User = Pick<SessionUser, 'properties'> & { account: { email?: string } }

const tokensByAccount = storedText('firebaseWebIdPerUserMap')

/**
 * Copies the stored token, or its absence: with nothing stored, an existing `firebaseId` is set to
 * undefined.
 */
function setPhoneToken({ properties }: User): boolean {
  const token = storedText('firebaseId').load()
  // Null and undefined both mean no token here, so a null in the record is no change.
  if (!properties || token === (properties.firebaseId ?? undefined)) return false
  properties.firebaseId = token
  return true
}

/**
 * Example: with `old` remembered, `['old', 'other']` and the token `new`, the filter leaves
 * `['other']`, the push gives `['other', 'new']`, and the result is true.
 */
function setWebToken(user: User, token: string): boolean {
  // Parsed before the user is touched, so a broken map throws with the record unchanged.
  const known = JSON.parse(tokensByAccount.load() ?? '{}') as Record<string, string>
  const { email = '' } = user.account
  const previous = known[email]
  const properties = (user.properties ??= {})
  const before = (properties.firebaseWebIds ?? []) as string[]

  const isNew = previous !== token
  // `filter` makes a copy, which keeps `before` intact for the comparison at the end. Tokens of
  // other browsers stay in the list.
  const tokens = before.filter((one) => !isNew || one !== previous)
  if (!tokens.includes(token)) tokens.push(token)
  // A phone token gives way only when this browser's token is new for the account; later calls
  // with the same token leave it.
  const replacesPhoneToken = isNew && !!properties.firebaseId && properties.firebaseId !== token
  if (replacesPhoneToken) properties.firebaseId = token

  tokensByAccount.save(JSON.stringify({ ...known, [email]: token }))
  properties.firebaseWebIds = tokens
  return !before.includes(token) || (isNew && !!previous) || replacesPhoneToken
}

/** Keeps the push token of this device in the user's record. */
export const firebaseService = {
  /** True when the record has changed, which the caller then saves. */
  async setUserToken(user: User, inPhoneApp: boolean): Promise<boolean> {
    if (inPhoneApp) return setPhoneToken(user)
    if (window.Notification?.permission !== 'granted') return false
    try {
      // The token is awaited before `setWebToken` starts, so a rejection changes nothing.
      return setWebToken(user, await getWebToken())
    } catch {
      return false
    }
  },
}
