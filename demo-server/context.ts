/*
 * Types that the server's parts share, with no code that runs. `Services` is what a running server
 * hands to its routes and areas, while `Env` types what a single request carries, which handlers
 * read as `c.var`.
 */
import type { HttpBindings } from '@hono/node-server'
import type { Captchas } from './session/captcha.ts'
import type { Control } from './testing/control.ts'
import type { Outbox } from './messages/outbox.ts'
import type { Passwords } from './session/passwords.ts'
import type { Push } from './messages/push.ts'
import type { Records } from './records/records.ts'
import type { Store, StoredRecord } from './records/store.ts'

/** What `tulan-status/info` tells of the server. */
export interface ServerInfo {
  applicationName: string
  serverState: 'dev' | 'test' | 'demo' | 'prod'
  releaseVersion: string
  buildNumber: string
  authenticationType: 'DB' | 'LDAP' | 'OAUTH'
  passwordReminderMethod: 'EmailAndSMS' | 'EmailAndURL'
  supportPhone: string
  supportEmail: string
  transport: { enabled: boolean; publicKeyPem: string }
  defaultCountryId: string
  oauthProviders: string[]
  allowManagingEntityGeneration: boolean
}

/**
 * Only `_id` is certain to be there, so code that compares references has to go by it and allow
 * for a missing `type`.
 */
export interface Reference {
  _id: string
  name?: string
  type?: string
  uniqueName?: string
}

export interface User extends StoredRecord {
  _class: string
  name: string
  ownerIds: string[]
  managingRoles: string[]
  languageId: string
  archived: boolean
  account: {
    _id: string
    name: string
    email: string
    phone?: string
    active: boolean
    roleRefs: Reference[]
    passwordExpirationDate?: number
    /**
     * Other account fields are allowed but come as `unknown`, so they must be narrowed before use.
     */
    [field: string]: unknown
  }
}

export interface Session extends StoredRecord {
  userId: string
  /** Account name that the session acts as, when it is not the user's own. */
  accountOverride?: string
  expires: number
}

/** What the routes and areas of a running server work with. */
export interface Services {
  info: ServerInfo
  store: Store
  passwords: Passwords
  captchas: Captchas
  outbox: Outbox
  push: Push
  control?: Control
}

export interface Env {
  Bindings: HttpBindings
  /**
   * Hono's types take these as set in every handler, so one that reads them has to run behind the
   * middleware that sets them.
   */
  Variables: { session: Session; user: User; records: Records }
}
