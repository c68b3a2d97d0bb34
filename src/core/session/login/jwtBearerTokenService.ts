/*
 * Builds an HS256 JSON Web Token: header and claims become Base64url text, and their HMAC-SHA-256
 * is the third part.
 */
import { clock } from '@/ui/clock'

const lifetime = 6000

const base64Url = (bytes: Uint8Array): string =>
  btoa(String.fromCharCode(...bytes))
    .replaceAll('+', '-')
    .replaceAll('/', '_')
    .replaceAll('=', '')

/** A bearer token signed with the caller's key, valid for 100 minutes. */
export async function getBearer(key: string): Promise<string> {
  const encoder = new TextEncoder()
  const part = (content: object) => base64Url(encoder.encode(JSON.stringify(content)))
  // JWT times count seconds, the clock milliseconds.
  const iat = Math.round(clock.now() / 1000)
  const content = `${part({ alg: 'HS256', typ: 'JWT' })}.${part({ iat, exp: iat + lifetime })}`

  const algorithm = { name: 'HMAC', hash: 'SHA-256' }
  const signingKey = await crypto.subtle.importKey('raw', encoder.encode(key), algorithm, false, ['sign'])
  // The signature covers the encoded text with its dot, so `content` must be returned exactly as
  // signed.
  const signature = await crypto.subtle.sign('HMAC', signingKey, encoder.encode(content))
  return `${content}.${base64Url(new Uint8Array(signature))}`
}
