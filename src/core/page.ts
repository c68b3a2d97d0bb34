import { shallowReactive } from 'vue'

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
}

export const page = shallowReactive<PageState>({ stateBeingChanged: false })
