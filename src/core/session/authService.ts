import { shallowReactive } from 'vue'
import { clientConfig } from '@/core/config'
import { deviceDetectorService } from '@/core/deviceDetector'
import { isRecord } from '@/core/http/calls'
import { myrest, RestFailure } from '@/core/http/myrest'
import { analytics, offline, registerUser } from '@/core/http/hooks'
import { isUnreachable } from '@/core/http/repeatable'
import type { RestCall } from '@/core/http/types'
import { i18nService } from '@/core/i18n/i18nService'
import { knownUser, page } from '@/core/page'
import { clock } from '@/ui/clock'
import { getAppConfig } from './appConfig'
import { performLoginIfNeededAndApplicable } from './login/loginService'
import type { TenantRecord, TenantUser } from '../tenants/managingEntity'
import { pushTokens } from './pushTokens'
import { claimSession, isSignedIn } from './sessionOwner'
import { SessionUser, type PermissionsMap, type Preferences, type Profile } from './sessionUser'
import { storedSession } from './storedSession'
import { tenantWord, useTenantWords } from '../tenants/tenantWords'

/**
 * What the server answers; undefined when no answer came, which a device without connection may also
 * tell by an empty one, and a network by its sign-in page or a failing gateway. A refusal rejects.
 */
async function read<Body>(call: RestCall, isAnswer: (data: unknown) => boolean): Promise<Body | undefined> {
  const { ok, data, status } = await myrest<Body>(call)
  if (!ok && !isUnreachable({ status })) throw new RestFailure(data, status)
  return ok && isAnswer(data) ? data : undefined
}

const ownRecord = { root: 'tulan', segments: ['user', 'self'] }
const readSelf = (options?: Pick<RestCall, 'showError'>) =>
  read<Profile>({ method: 'GET', ...ownRecord, params: { noCacheKey: clock.now() }, ...options }, isRecord)

async function readProfile(): Promise<Profile> {
  const answer = await readSelf()
  if (answer) {
    storedSession.profile.save(answer)
    return answer
  }
  const copy = isSignedIn() ? storedSession.profile.load() : undefined
  if (!copy) throw new Error('No cached user profile available offline')
  offline.setOffline(true)
  return copy
}

/** The server can't tell now, and this device doesn't know either. */
class NotRead extends Error {}

async function readPermissions(): Promise<PermissionsMap> {
  const answer = await read<{ permissionsMap?: PermissionsMap }>(
    { method: 'POST', root: 'account', data: {} },
    isRecord,
  )
  if (answer) {
    const { permissionsMap = {} } = answer
    storedSession.permissionsMap.save(permissionsMap)
    return permissionsMap
  }
  const copy = storedSession.permissionsMap.load()
  if (!copy) throw new NotRead()
  offline.setOffline(true)
  return copy
}

async function readManagingEntities(user: SessionUser): Promise<void> {
  const call = (name: string): RestCall => ({
    method: 'GET',
    root: 'tulan',
    segments: ['managing-entity', name],
  })
  const tenants = await read<TenantRecord[]>(call('mine'), Array.isArray)
  const users = tenants && (await read<Record<string, TenantUser[]>>(call('users-mine'), isRecord))
  if (users) {
    storedSession.managingEntities.save(tenants)
    storedSession.users.save(users)
    return user.setManagingEntities(tenants, users)
  }
  const copies = [storedSession.managingEntities.load(), storedSession.users.load()] as const
  if (!copies[0] || !copies[1]) throw new NotRead()
  offline.setOffline(true)
  user.setManagingEntities(copies[0], copies[1])
}

async function build(): Promise<SessionUser> {
  registerUser(knownUser())
  // The tenants' country rules ask for the server's own country.
  getAppConfig().catch(() => {})
  await performLoginIfNeededAndApplicable()
  const user = shallowReactive(new SessionUser(await readProfile()))
  claimSession(user._id)
  const language = i18nService.setUserLang(user.languageId)
  // The request layer has told of it: the user goes on with what is known.
  const note = (failure: unknown) => {
    user.isIncomplete ||= failure instanceof NotRead || (failure as RestFailure).status >= 500
  }
  user.account.permissionsMap = await readPermissions().catch((failure) => (note(failure), {}))
  await readManagingEntities(user).catch(note)
  await language
  show(user)
  void updatePushToken(user)
  void identify(user)
  return user
}

function show(user: SessionUser): void {
  page.user = user
  if (user.preferences?.uiPreferences?.sidebarClosed) page.sidebarClosed = true
  useTenantWords(user)
  page.contractName = tenantWord('CONTRACT')
  page.companyName = tenantWord('COMPANY')
  page.companiesName = tenantWord('COMPANIES')
  page.justLoggedIn = true
  const name = user.getApplicationName()
  if (!name) return
  page.applicationName = name
  document.title = name
}

async function updatePushToken(user: SessionUser): Promise<void> {
  if (offline.isOffline()) return
  const isChanged = await pushTokens.setUserToken(user, deviceDetectorService.isPhoneApp).catch(() => false)
  if (!isChanged) return
  // Since the page was opened the user may have chosen another language, or been given another role.
  const newest = await readSelf({ showError: false }).catch(() => undefined)
  if (!newest || offline.isOffline()) return
  const { firebaseId, firebaseWebIds } = user.properties ?? {}
  await myrest({
    method: 'PUT',
    ...ownRecord,
    data: { ...newest, properties: { ...newest.properties, firebaseId, firebaseWebIds } },
    headers: { 'Skip-Success-Message': 'true' },
    showError: false,
  })
}

async function identify({ account, managingEntities, managingRoles = [] }: SessionUser): Promise<void> {
  const appInfo = await getAppConfig().catch(() => undefined)
  if (!clientConfig.analyticsEnabled || appInfo?.serverState !== 'prod') return
  analytics.identify(account._id, {
    email: account.email,
    name: account.name,
    mngEntityName: managingEntities[0]?.name,
    roles: managingRoles.join(','),
  })
}

let first: Promise<SessionUser | undefined> | undefined
let current: Promise<SessionUser> | undefined

async function getUser(): Promise<SessionUser | undefined> {
  if (page.allowsAnonymousSession) return undefined
  current ??= build().catch((failure: unknown) => {
    current = undefined
    throw failure
  })
  return current
}

function firstUser(): Promise<SessionUser | undefined> {
  const user = getUser()
  // Whoever waits for the user deals with a failure; the page may start the build without waiting.
  user.catch(() => {})
  return user
}

/**
 * The signed-in user; nobody on a page without sign-in.
 *
 * @example const user = await authService.user
 */
export const authService = {
  /** The page's first build, begun when it is first asked for. */
  get user(): Promise<SessionUser | undefined> {
    return (first ??= firstUser())
  },

  /** The user as built last; after `clear` or a failure a new build. */
  getUser,

  clear(): void {
    current = undefined
  },

  /** For the logout: this device keeps nothing of the user. */
  forget: storedSession.forget,

  /** Reads the tenants and their users again; those known stay when that fails. */
  async refreshManagingEntities(): Promise<SessionUser | undefined> {
    const user = await getUser()
    if (user) await readManagingEntities(user).catch(() => {})
    return user
  },

  /** As they are stored by now; nothing where the server can't tell. */
  async readPreferences(): Promise<Preferences | undefined> {
    const newest = await readSelf().catch(() => undefined)
    // Older records hold the text "null".
    return newest && (isRecord(newest.preferences) ? newest.preferences : {})
  },

  /**
   * Changes the preferences as they are stored by now: another tab or device may have saved others. True when the
   * server has them.
   */
  async updatePreferences(change = (newest: Preferences): Preferences => newest): Promise<boolean> {
    const { user } = page
    const newest = user && (await authService.readPreferences())
    if (!newest) return false
    const preferences = change(newest)
    const { ok } = await myrest({
      method: 'POST',
      root: 'tulan',
      segments: ['user', 'update-user-preferences'],
      data: preferences,
    })
    if (ok) user.preferences = preferences
    return ok
  },

  async updateFirebaseTokenAfterPermissionGrant(): Promise<void> {
    if (page.user) await updatePushToken(page.user)
  },
}
