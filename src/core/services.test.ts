/*
 * Checks several core services with the request layer replaced by mocks, so that a call can be
 * inspected or given an answer. The services that depend on the signed-in user find it in the
 * shared `page`, which starts each test without one; a test sets `page.user` itself at the moment
 * that matters. Number parsing, token signing and the module rules need no user.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { myrest, rest } from '@/core/http/myrest'
import { page } from '@/core/page'
import { drugs } from './drugs/drugService'
import { logViewEvent } from './http/eventLoggerService'
import { getBearer } from './session/login/jwtBearerTokenService'
import { isApplicable } from './session/access/moduleApplicabilityCartridge'
import { parseNumber } from './i18n/numberParser'
import { isEmployeeUser, isUserEmployeeUser } from './session/access/userNcrRoleControl'

vi.mock('@/core/http/myrest')

beforeEach(() => {
  page.user = undefined
})
const user = (...roles: string[]) => ({
  _id: 'u1',
  account: { roleRefs: roles.map((_id) => ({ _id })) },
  isModuleEnabled: () => true,
  createRef: () => ({ _id: 'u1', name: 'Ayşe Demir', type: 'MANAGING_USER' }),
})

// A lone separator before exactly three digits counts as grouping, so `1.250` gives 1250, unless a
// single zero stands before it: `0,125` gives 0.125. Where both separators occur the last one is
// the decimal point, so `1.234,56` gives 1234.56. The result stays text, which is why `12.50`
// keeps its zero and `,5,` comes back as typed.
it.each([
  [undefined, ''],
  ['', ''],
  ['42', '42'],
  ['123', '123'],
  ['1.250', '1250'],
  ['1,250', '1250'],
  ['0.125', '0.125'],
  ['0,125', '0.125'],
  ['-0.125', '-0.125'],
  ['.125', '.125'],
  ['12,5', '12.5'],
  ['12.50', '12.50'],
  ['1.234,56', '1234.56'],
  ['1,234.56', '1234.56'],
  ['1.234.567,8', '1234567.8'],
  ['1.234.567', '1234567'],
  [',5,', ',5,'],
])('reads the number %j as %s', (typed, number) => {
  expect(parseNumber(typed)).toBe(number)
})

it('signs a bearer token that the key verifies', async () => {
  const token = await getBearer('gizli anahtar')
  expect(token).toMatch(/^[\w-]+\.[\w-]+\.[\w-]+$/)
  const [header = '', claims = '', signature = ''] = token.split('.')
  const { createHmac } = await import('node:crypto')
  // Node's own HMAC over the first two parts serves as an independent check of the signature.
  expect(signature).toBe(
    createHmac('sha256', 'gizli anahtar').update(`${header}.${claims}`).digest('base64url'),
  )
  expect(JSON.parse(atob(header))).toEqual({ alg: 'HS256', typ: 'JWT' })
  const { iat, exp } = JSON.parse(atob(claims)) as { iat: number; exp: number }
  // Both times count seconds, so a token lasts 6000 seconds, or 100 minutes.
  expect(exp - iat).toBe(6000)
  expect(Math.abs(iat - Date.now() / 1000)).toBeLessThan(5)
})

it.each([
  ['STUDENT', 'vaccination', false],
  ['STUDENT', 'TRAINING', false],
  ['INTERN', 'VACCINATION', false],
  ['INTERN', 'TRAINING', true],
  ['STUDENT', 'EXAMINATION', true],
  ['STAFF', 'VACCINATION', true],
  [undefined, 'VACCINATION', true],
])('a %s and the module %s: %s', (registrationType, module, applicable) => {
  expect(isApplicable({ type: 'EMPLOYEE', registrationType }, module)).toBe(applicable)
})

it('logs a view once the user is known', async () => {
  const logged = logViewEvent({ _id: 'e1', name: 'Ali Kaya', ownerId: 'm1' }, 'EMPLOYEE')
  // One turn of the microtask queue gives a request sent too early the chance to show up.
  await Promise.resolve()
  expect(myrest).not.toHaveBeenCalled()
  page.user = user()
  await logged
  expect(myrest).toHaveBeenCalledWith({
    method: 'POST',
    root: 'tulan',
    segments: ['event-log'],
    data: {
      _class: 'com.halvestor.tulan.log.ViewLog',
      createdByRef: { _id: 'u1', name: 'Ayşe Demir', type: 'MANAGING_USER' },
      logOwnerRefs: [{ _id: 'e1', name: 'Ali Kaya', type: 'EMPLOYEE' }],
      ownerId: 'm1',
    },
  })
})

it('knows a self-service user by the roles of the account', async () => {
  expect(isUserEmployeeUser()).toBe(false)
  page.user = user('MANAGER', 'VELSHARE_USER')
  expect(isUserEmployeeUser()).toBe(true)
  page.user = user('MANAGER')
  expect(await isEmployeeUser()).toBe(false)
})

it('reads the drugs once, and again only after a failure', async () => {
  // A failure yields an empty list but isn't kept, so the second call asks again; the third is
  // served from what was read. Hence two requests for three calls.
  vi.mocked(rest).mockRejectedValueOnce(new Error('500'))
  expect(await drugs()).toEqual([])
  vi.mocked(rest).mockResolvedValueOnce([{ _id: 'd1', name: 'Parol' }])
  expect(await drugs()).toEqual([{ _id: 'd1', name: 'Parol', id: 'd1', text: 'Parol' }])
  await drugs()
  expect(rest).toHaveBeenCalledTimes(2)
})
