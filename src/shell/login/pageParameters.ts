import { fromBase64 } from '@/core/crypto/base64'
import { passwordLinkParameter, type OauthRegistration } from '@/core/session/login/signInRequests'

/** What a link or the server, after a visit to an OAuth provider, tells the page in its address. */
export interface PageParameters {
  newAccount?: true
  /** The provider whose sign-in was refused. */
  oauthLoginUnsuccessful?: string
  oauthRegisterUnsuccessful?: string
  oauthRegisterUnsuccessfulReason?: string
  /** A registration at a provider that still needs its organisation. */
  createManagingEntity?: OauthRegistration
  sessionEnded?: true
  passwordToken?: string
}

/** Values come as they were encoded: a "+" of Base64 text is a plus sign, not a blank. */
function decoded(text: string): string {
  try {
    return decodeURIComponent(text)
  } catch {
    return text
  }
}

/** The parameters of the query and of the hash route together. */
function readPairs(address: string): Map<string, string> {
  const pairs = address
    .replace(/#[^?]*/, '')
    .split('?')
    .slice(1)
    .join('&')
    .split('&')
  return new Map(
    pairs.filter(Boolean).map((pair) => {
      const [name = '', ...value] = pair.split('=')
      return [decoded(name), decoded(value.join('='))]
    }),
  )
}

/** The record that a provider gave of its user; undefined when the text is not Base64 of UTF-8 JSON. */
function readUserInfo(text = ''): unknown {
  try {
    const bytes = fromBase64(text.replaceAll(' ', '+').replaceAll('-', '+').replaceAll('_', '/'))
    const info: unknown = JSON.parse(new TextDecoder('utf-8', { fatal: true }).decode(bytes))
    return info !== null && typeof info === 'object' ? info : undefined
  } catch {
    return undefined
  }
}

export function readPageParameters(address: string): PageParameters {
  const pairs = readPairs(address)
  const parameters: PageParameters = {}
  if (pairs.has('newAccount')) parameters.newAccount = true
  if (pairs.has('sessionEnded')) parameters.sessionEnded = true
  if (pairs.has(passwordLinkParameter)) parameters.passwordToken = pairs.get(passwordLinkParameter)
  if (pairs.has('oauthLoginUnsuccessful'))
    parameters.oauthLoginUnsuccessful = pairs.get('oauthLoginUnsuccessful')
  if (pairs.has('oauthRegisterUnsuccessful')) {
    parameters.oauthRegisterUnsuccessful = pairs.get('oauthRegisterUnsuccessful')
    parameters.oauthRegisterUnsuccessfulReason = pairs.get('reason')
  }
  if (pairs.has('createManagingEntity'))
    parameters.createManagingEntity = {
      serviceId: pairs.get('serviceId'),
      oauthProvider: pairs.get('oauthProvider'),
      userInfo: readUserInfo(pairs.get('userInfo')),
    }
  return parameters
}

/** The hash route that stands for one the page does not know; undefined when it may stay. */
export function fallbackRoute(address: string): string | undefined {
  const route = address.split('#')[1]
  if (route === undefined || /^\/?(\?|$)/.test(route)) return undefined
  return address.includes('newAccount') ? '#/?newAccount=true' : '#/'
}
