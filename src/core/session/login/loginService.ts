import { clientConfig } from '@/core/config'
import { isRecord } from '@/core/http/calls'
import { RestFailure } from '@/core/http/myrest'
import { send, type Sent } from '@/core/http/transport'
import type { HttpAnswer, RequestConfig, ServerFailure } from '@/core/http/types'
import { sessionLock, withLock } from '@/core/locks'
import type { AppInfo } from '@/core/page'
import { clock } from '@/ui/clock'
import { isNotBlank } from '@/ui/messages/messageContent'
import { getAppConfig } from '../appConfig'
import { leaveForProvider } from './leaveForProvider'
import { loginParams, type LoginData, type LoginParams, type OauthProvider } from './loginData'
import { buildEncryptedPasswordParams, shouldUseTransport } from './loginPasswordTransportService'
import { md5 } from '@/core/crypto/md5'
import { pendingLogout } from './pendingLogout'
import { rememberedLogin } from './rememberedLogin'
import { credentialRefusals } from './signInRequests'

export type { LoginData, OauthProvider }

const callbackDelay = 1000
/** By then a queued write that was being sent has left with the former session's cookie. */
const longestWaitForWrite = 25_000
let postLoginCallbacks: (() => void)[] = []

/** `action` runs once, after the next successful sign-in. */
export function addPostLoginCallback(action: () => void): void {
  postLoginCallbacks.push(action)
}

function runPostLoginCallbacks(): void {
  const actions = postLoginCallbacks
  postLoginCallbacks = []
  // Each on its own, so that one that throws does not keep the others from running.
  for (const action of actions) queueMicrotask(action)
}

/** The sign-in's own requests: their failures are shown by the caller, or not at all. */
const request = (config: Pick<RequestConfig, 'method' | 'url'> & Partial<RequestConfig>): Promise<Sent> =>
  send({ withCredentials: true, cache: false, showError: false, headers: {}, ...config })

/** Undefined when the server can't tell. */
async function hasSession(): Promise<boolean | undefined> {
  const url = `${clientConfig.restBaseUrl}/tulan-status/is-logged-in`
  const { ok, response } = await request({ method: 'GET', url })
  return ok ? (response.data as { value?: boolean } | null)?.value : undefined
}

/** Whether the session cookie is valid; no when the server can't tell. */
export const isLoggedIn = async (): Promise<boolean> => (await hasSession()) === true

/** The server says so: one that is down or starting has ended no session. */
export const isLoggedOut = async (): Promise<boolean> => (await hasSession()) === false

export interface LocalLoginOptions {
  loginData: LoginData
  /** In the form that the server wants to see; made from `accountPassword` unless given. */
  password?: string
  /** The server's own unless given. */
  authenticationType?: AppInfo['authenticationType']
  restBase?: string
}

/** Without the request, which holds the credential. */
export type LoginAnswer = Pick<HttpAnswer, 'status' | 'data' | 'headers'>

/** A refused sign-in; `data` is what the server says of it. */
export class RequestFailure extends RestFailure {
  declare readonly data: ServerFailure | undefined
}

/** Signs in with the login form. A refusal rejects with a `RequestFailure`. */
export async function localLogin(options: LocalLoginOptions): Promise<LoginAnswer> {
  const { loginData, restBase = clientConfig.restBaseUrl } = options
  const form = new URLSearchParams(await credentialParams(options))
  if (isNotBlank(loginData.accountOverride)) form.set('AccountOverride', loginData.accountOverride)
  await pendingLogout.send()
  const signIn = async () => {
    const headers = { 'Content-Type': 'application/x-www-form-urlencoded;charset=utf-8;' }
    const sent = await request({ method: 'POST', url: `${restBase}/login`, data: form, headers })
    if (sent.ok) pendingLogout.drop()
    return sent
  }
  const { ok, response } = await withLock(sessionLock, signIn, longestWaitForWrite)
  const { status, data, headers } = response
  if (!ok) throw new RequestFailure(isRecord(data) ? data : undefined, status)
  // Whoever signs in with the form is remembered with the form, also after trying a provider.
  loginData.oauth = undefined
  clock.after(callbackDelay, runPostLoginCallbacks)
  return { status, data, headers }
}

async function credentialParams({ loginData, ...options }: LocalLoginOptions): Promise<LoginParams> {
  const appInfo = await getAppConfig()
  const { accountPassword = '', encryptedPassword, passwordTransport } = loginData
  // A password just typed counts more than one that was encrypted earlier.
  if (!accountPassword && encryptedPassword && passwordTransport)
    return loginParams(loginData, encryptedPassword, passwordTransport)

  const { transport } = appInfo
  const authenticationType = options.authenticationType ?? appInfo.authenticationType
  const password =
    options.password ?? (authenticationType === 'LDAP' ? accountPassword : md5(accountPassword))
  return shouldUseTransport(transport)
    ? buildEncryptedPasswordParams({ loginData, password, authenticationType, transport })
    : loginParams(loginData, password)
}

export interface OauthLoginOptions {
  provider: OauthProvider
  loginData: LoginData
  /** Lets the user choose another account at the provider. */
  forcePrompt?: boolean
  redirectAfterLogin?: string
}

/** Leaves for the provider's sign-in page; false when the server did not name it and the page stays. */
export async function loginWithOauth(options: OauthLoginOptions): Promise<boolean> {
  const { provider, loginData, forcePrompt, redirectAfterLogin } = options
  const query = new URLSearchParams({
    ...(forcePrompt && { 'force-prompt': 'true' }),
    ...(redirectAfterLogin && { redirectAfterLogin }),
    oauthProvider: provider,
    email: loginData.accountName ?? '',
    ...(loginData.otpSmsResult && { OTPSmsResult: loginData.otpSmsResult }),
  })
  loginData.oauth = provider
  await pendingLogout.send()
  const url = `${clientConfig.restBaseUrl}/oauth-redirect?${query}`
  const { ok, response } = await request({ method: 'GET', url })
  return ok && leaveForProvider(response)
}

/**
 * Signs in with the remembered login unless there is a session; true when there is one at the end.
 * Stays pending while the browser leaves for a provider.
 */
export async function performLoginIfNeededAndApplicable(): Promise<boolean> {
  try {
    return (await isLoggedIn()) || (await loginAgain())
  } catch {
    return false
  }
}

async function loginAgain(): Promise<boolean> {
  const loginData = await rememberedLogin.open()
  if (!loginData || (await getAppConfig()).disableRememberMe) return false
  if (loginData.oauth) {
    const leaving = await loginWithOauth({ provider: loginData.oauth, loginData })
    return leaving ? new Promise(() => {}) : false
  }
  await localLogin({ loginData }).catch(forgetIfWrong)
  runPostLoginCallbacks()
  return true
}

/** A password that was changed since would be tried at every start until the account is blocked. */
function forgetIfWrong(failure: unknown): never {
  if (failure instanceof RequestFailure && credentialRefusals.includes(failure.data?.Def ?? '')) forgetUser()
  throw failure
}

/** Keeps the login on this device for 30 days; await it before leaving the page. */
export const rememberUser = (loginData: LoginData): Promise<void> => rememberedLogin.save(loginData)

/** What the login form shows of the remembered login; its credential stays sealed. */
export const rememberedUser = (): LoginData => rememberedLogin.load()

export const forgetUser = (): void => rememberedLogin.forget()
