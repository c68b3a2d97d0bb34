import { clientConfig } from '@/core/config'
import { myrest } from '@/core/http/myrest'
import type { RestResult } from '@/core/http/types'

/** The requests around signing in, all in one place: addresses, parameters and answers. */

export interface CaptchaAnswer {
  captcha?: string
  checkCaptcha?: string
}

export interface NewAccount {
  accountName: string
  givenName: string
  surname: string
  managingEntityName: string
}

/** The image that belongs to a captcha check value; every value has its own. */
export const captchaImage = (checkCaptcha: string): string =>
  `${clientConfig.restBaseUrl}/captcha/${encodeURIComponent(checkCaptcha)}`

export const checkEmail = (email: string): Promise<RestResult<{ valid: boolean; present: boolean }>> =>
  myrest({
    method: 'GET',
    root: 'new-account',
    segments: ['check-email'],
    params: { email },
    cacheable: false,
  })

export const createAccount = (account: NewAccount): Promise<RestResult<{ accountName: string }>> =>
  myrest({ method: 'POST', root: 'new-account', data: account })

/** Finishes a registration that began at an OAuth provider. */
export const createAccountFromOauth = (registration: {
  serviceId?: string
  oauthProvider?: string
  userInfo: unknown
  managingEntityName: string
}): Promise<RestResult<{ accountName: string }>> =>
  myrest({ method: 'POST', root: 'new-account', segments: ['oauth'], data: registration })

/** The provider's address at which a new account is registered. */
export const oauthRegisterAddress = (oauthProvider: string): Promise<RestResult<string>> =>
  myrest({
    method: 'GET',
    root: 'oauth-redirect',
    params: { oauthProvider, register: true },
    cacheable: false,
  })

/** Sends a new password to the phone of the account. */
export const sendPasswordBySms = (
  request: { accountName: string; cellPhone: string } & CaptchaAnswer,
): Promise<RestResult<unknown>> =>
  myrest({ method: 'GET', root: 'reset-password', segments: ['sms'], params: request, cacheable: false })

/** Mails a link with which a new password can be set. */
export const sendPasswordLink = (
  request: { email: string; emailRepeat: string } & CaptchaAnswer,
): Promise<RestResult<unknown>> =>
  myrest({ method: 'GET', root: 'password-reminder', params: request, cacheable: false })

/** Parameter of the login page under which the mailed link carries its token. */
export const passwordLinkParameter = 'passwordToken'

export const checkPasswordLink = (token: string): Promise<RestResult<{ valid: boolean }>> =>
  myrest({ method: 'GET', root: 'new-password', segments: [token], cacheable: false })

/** `password` in the form in which it is also sent to sign in. */
export const setPasswordFromLink = (token: string, password: string): Promise<RestResult<unknown>> =>
  myrest({ method: 'POST', root: 'new-password', segments: [token], data: { password } })

export const logout = (): Promise<RestResult<{ value: boolean }>> =>
  myrest({ method: 'GET', root: 'logout', cacheable: false, showError: false })
