/*
 * Decides whether to point a user to the phone app, and where its store pages are. Both answers
 * depend on the edition's name, compared in lower case; the links come from the build's
 * environment.
 */
import type { SessionUser } from '@/core/session/sessionUser'

export type Platform = 'Android' | 'Apple / IOS'

/** Whether the app is of use to this user, who doesn't have it yet. */
export const wouldUseApp = (user: SessionUser, applicationName: string): boolean =>
  !user.properties?.firebaseId &&
  !(user.isSubcontractorUser() || user.isLimitedUser() || user.isEmployeeUser() || user.isSecurityUser()) &&
  !/dravenor|brisko/.test(applicationName.toLowerCase())

export function storeAddresses(applicationName: string): Record<Platform, string> {
  const settings = import.meta.env
  return applicationName.toLowerCase().includes('morvanel')
    ? { Android: settings.VITE_MORVANEL_ANDROID_APP, 'Apple / IOS': settings.VITE_MORVANEL_IOS_APP }
    : { Android: settings.VITE_TASMOLINDE_ANDROID_APP, 'Apple / IOS': settings.VITE_TASMOLINDE_IOS_APP }
}
