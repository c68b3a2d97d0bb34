/*
 * Checks the token against Node's own HMAC, independent of the Web Crypto calls that made it.
 */
import { createHmac } from 'node:crypto'
import { expect, it } from 'vitest'
import { getBearer } from './jwtBearerTokenService'

it('signs a bearer token that the key verifies', async () => {
  const token = await getBearer('gizli anahtar')
  expect(token).toMatch(/^[\w-]+\.[\w-]+\.[\w-]+$/)
  const [header = '', claims = '', signature = ''] = token.split('.')
  expect(signature).toBe(
    createHmac('sha256', 'gizli anahtar').update(`${header}.${claims}`).digest('base64url'),
  )
  // `atob` accepts missing padding but not "-" or "_"; this JSON has no characters that encode to
  // them.
  expect(JSON.parse(atob(header))).toEqual({ alg: 'HS256', typ: 'JWT' })
  const { iat, exp } = JSON.parse(atob(claims)) as { iat: number; exp: number }
  expect(exp - iat).toBe(6000)
  expect(Math.abs(iat - Date.now() / 1000)).toBeLessThan(5)
})
