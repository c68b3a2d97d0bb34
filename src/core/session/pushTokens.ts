import type { SessionUser } from './sessionUser'

/** Push messaging, which registers itself when it is there. */
export const pushTokens = {
  /** Writes this device's push token into the user's `properties`; true when that changed them. */
  setUserToken: async (_user: SessionUser, _isPhoneApp: boolean): Promise<boolean> => false,
}

export function registerPushTokens(setUserToken: typeof pushTokens.setUserToken): void {
  pushTokens.setUserToken = setUserToken
}
