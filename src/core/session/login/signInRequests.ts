import { clientConfig } from '@/core/config'
import { myrest } from '@/core/http/myrest'
import type { RestResult } from '@/core/http/types'
import { newRecordId } from '@/core/recordId'
import { leaveForProvider } from './leaveForProvider'
import type { OauthProvider } from './loginData'

/** The requests around signing in, all in one place: addresses, parameters and answers. */

/**
 * Refusals of a sign-in that ask for more: the text of a captcha image, or the one-time password that
 * went out by SMS. The second names in `DefParams` the masked phone number and the seconds left.
 */
export const captchaWanted = 'INSUFFICIENT_CAPTCHA_TOKEN'
export const oneTimePasswordWanted = 'INSUFFICIENT_OTP_RESULT'
/** Refusals that say that the account or its password is wrong. */
export const credentialRefusals = ['WRONG_USERNAME_OR_PASSWORD', 'WRONG_PASSWORD', 'NO_SUCH_ACCOUNT']

export interface CaptchaAnswer {
  captcha?: string
  checkCaptcha?: string
}

/** A check value of our own choice; the server draws its image when it is first asked for it. */
export const newCaptcha = (): string => newRecordId()

/** The image that belongs to a captcha check value. Each is good for one try. */
export const captchaImage = (checkCaptcha: string): string =>
  `${clientConfig.restBaseUrl}/captcha/${encodeURIComponent(checkCaptcha)}`

export const checkEmail = (email: string): Promise<RestResult<{ valid: boolean; present: boolean }>> =>
  myrest({
    method: 'GET',
    root: 'new-account',
    segments: ['check-email'],
    params: { email },
    cacheable: false,
    showError: false,
  })

export interface NewAccount {
  accountName: string
  givenName: string
  surname: string
  managingEntityName: string
}

/** Creates a tenant and its first account; how to get a password is told by e-mail. */
export const createAccount = (account: NewAccount): Promise<RestResult<{ accountName: string }>> =>
  myrest({ method: 'POST', root: 'new-account', data: account })

export interface OauthRegistration {
  serviceId?: string
  oauthProvider?: string
  /** The provider's own record of the user, as it came with the page address. */
  userInfo: unknown
}

/** Finishes a registration that began at an OAuth provider. */
export const createAccountFromOauth = (
  registration: OauthRegistration & { managingEntityName: string },
): Promise<RestResult<{ accountName: string }>> =>
  myrest({ method: 'POST', root: 'new-account', segments: ['oauth'], data: registration })

/** Leaves for the provider's registration page; false when the server did not name it and the page stays. */
export async function registerWithOauth(oauthProvider: OauthProvider): Promise<boolean> {
  const answer = await myrest<string>({
    method: 'GET',
    root: 'oauth-redirect',
    params: { oauthProvider, register: true },
    cacheable: false,
  })
  return answer.response !== undefined && leaveForProvider(answer.response)
}

/** `Def` says what was done: "PASSWORD_SENT_BY_SMS", "PASSWORD_SENT_BY_EMAIL" or "EMAIL_SEND_SUCCESS". */
export interface PasswordHelpAnswer {
  Def?: string
}

/** Sends a new password to the phone of the account. Always wants a captcha. */
export const sendPasswordBySms = (
  request: { accountName: string; cellPhone: string } & CaptchaAnswer,
): Promise<RestResult<PasswordHelpAnswer | null>> =>
  myrest({
    method: 'GET',
    root: 'reset-password',
    segments: ['sms'],
    params: { ...request },
    cacheable: false,
  })

/** Mails a link with which a new password can be set. Always wants a captcha. */
export const sendPasswordLink = (
  request: { email: string; emailRepeat: string } & CaptchaAnswer,
): Promise<RestResult<PasswordHelpAnswer | null>> =>
  myrest({ method: 'GET', root: 'password-reminder', params: { ...request }, cacheable: false })

/** Parameter of the login page under which the mailed link carries its token. */
export const passwordLinkParameter = 'passwordToken'

export const checkPasswordLink = (token: string): Promise<RestResult<{ valid: boolean }>> =>
  myrest({
    method: 'GET',
    root: 'new-password',
    segments: [token],
    cacheable: false,
    showError: false,
  })

/** As when a signed-in user changes the password: the rules it breaks come as codes. */
export interface PasswordChangeAnswer {
  successful: boolean
  faultCodes?: string[]
}

/** `password` as typed: the server has to check it against the tenant's password rules. */
export const setPasswordFromLink = (
  token: string,
  password: string,
): Promise<RestResult<PasswordChangeAnswer>> =>
  myrest({ method: 'POST', root: 'new-password', segments: [token], data: { password } })

export const logout = (): Promise<RestResult<{ value: boolean }>> =>
  myrest({ method: 'GET', root: 'logout', cacheable: false, showError: false })
