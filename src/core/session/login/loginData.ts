export type OauthProvider = 'GOOGLE' | 'MICROSOFT' | 'LINKEDIN'

/** The record behind the login form, and what is known of a remembered login. */
export interface LoginData {
  accountName?: string
  /** As typed; held in memory only. */
  accountPassword?: string
  /** A credential already encrypted for the server, with the transport it was made for. */
  encryptedPassword?: string
  passwordTransport?: string
  /** Text read from the captcha image, and the check value that goes with the image. */
  captcha?: string
  checkCaptcha?: string
  otpSmsResult?: string
  /** Another account that the session acts as. */
  accountOverride?: string
  oauth?: OauthProvider
  /** End of the remembered login. */
  expireDate?: number
  remember?: boolean
}

export type LoginParams = Record<string, string>

/** The fields of the sign-in form, in the order in which they are sent. */
export const loginParams = (
  loginData: LoginData,
  password: string,
  passwordTransport?: string,
): LoginParams => ({
  AccountName: loginData.accountName ?? '',
  Password: password,
  ...(passwordTransport && { PasswordTransport: passwordTransport }),
  Captcha: loginData.captcha ?? '',
  CheckCaptcha: loginData.checkCaptcha ?? '',
  OTPSmsResult: loginData.otpSmsResult ?? '',
})
