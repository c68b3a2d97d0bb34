import { shallowReactive, watch } from 'vue'
import type { ModuleCondition } from '@/catalog'
import type { SessionUser } from './session/sessionUser'

export interface AppInfo {
  applicationName?: string
  serverState?: 'dev' | 'test' | 'demo' | 'prod'
  releaseVersion?: string
  buildNumber?: string
  authenticationType?: 'DB' | 'LDAP' | 'OAUTH'
  passwordReminderMethod?: 'EmailAndSMS' | 'EmailAndURL'
  supportPhone?: string
  supportEmail?: string
  transport?: { enabled?: boolean; publicKeyPem?: string }
  defaultCountryId?: string
  serverUrl?: string
  /** OAuth providers that the server offers; "GOOGLE", "MICROSOFT", "LINKEDIN". */
  oauthProviders?: string[]
  allowManagingEntityGeneration?: boolean
  disableRememberMe?: boolean
}

/** What the core reads of the signed-in user. */
export interface SessionUserLike {
  _id: string
  languageId?: string
  account?: { roleRefs?: { _id: string }[] }
  isModuleEnabled(condition: ModuleCondition): boolean
  /** A reference to the user, as records keep it of who made them. */
  createRef(): { _id: string; name?: string; type: string }
}

/** Values that every view and service of the page shares, for the page's lifetime. */
export interface PageState {
  appInfo?: AppInfo
  applicationName?: string
  releaseVersion?: string
  authenticationType?: AppInfo['authenticationType']
  currentLanguage?: string
  currentLocale?: string
  /** A navigation between states is running. */
  stateBeingChanged: boolean
  /** Missing until the session is read, and on a page without sign-in. */
  get user(): SessionUser | undefined
  /** Whoever stands in for a user gives what the core reads. */
  set user(user: SessionUserLike | undefined)
  /** The tenant's words for a contract, a company and companies. */
  contractName?: string
  companyName?: string
  companiesName?: string
  /** The user holds no roles but those of the site's security staff. */
  onlySecurity?: boolean
  sidebarClosed?: boolean
  /** True from the start until the first dashboard has greeted the user. */
  justLoggedIn?: boolean
  /** A tour leads through the page: what would cover it waits for its end. */
  isOnTour?: boolean
  /** The page works without a signed-in user. */
  allowsAnonymousSession: boolean
  /** The page shows content opened with a one-time token. */
  readonly isTokenedContentApp: boolean
  suppressTopMenu: boolean
}

declare global {
  interface Window {
    allowsAnonymousSession?: boolean
  }
}

export const page = shallowReactive<PageState>({
  stateBeingChanged: false,
  user: undefined,
  allowsAnonymousSession: window.allowsAnonymousSession === true,
  get isTokenedContentApp() {
    return this.allowsAnonymousSession
  },
  suppressTopMenu: false,
})

/** The signed-in user, as soon as the page has one. */
export function knownUser(): Promise<SessionUser> {
  return new Promise((resolve) => {
    if (page.user) resolve(page.user)
    else
      watch(
        () => page.user,
        (user) => user && resolve(user),
        { once: true, flush: 'sync' },
      )
  })
}
