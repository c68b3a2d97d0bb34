/*
 * Runs `setUserToken` for browsers and phones against faked Firebase modules, with `localStorage`
 * as the only storage. Each case seeds the storage, imports a fresh copy of the service, calls it
 * with a small user and then checks three things: the returned flag, the changed `properties` and,
 * for browsers, what was stored. The import has to come after the stubs and the seeding, so it
 * happens inside the tests and not at the top.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'

/**
 * `vi.mock` factories are lifted above the other statements, so the mock they refer to has to be
 * created by `vi.hoisted`, or it would not exist yet.
 */
const { getToken } = vi.hoisted(() => ({ getToken: vi.fn() }))
vi.mock('firebase/app', () => ({ getApps: () => [], initializeApp: () => ({}) }))
vi.mock('firebase/messaging', () => ({ getMessaging: () => ({}), getToken }))

const registration = { active: { postMessage: vi.fn() } }
const userWith = (properties?: Record<string, unknown>) => ({ account: { email: 'a@x' }, properties })
/**
 * Imported anew per call: after `vi.resetModules()` the module state is fresh, so a token fetched
 * in one test is not reused in the next.
 */
const service = async () => (await import('./firebaseService')).firebaseService

beforeEach(() => {
  vi.resetModules()
  localStorage.clear()
  getToken.mockReset().mockResolvedValue('new')
  vi.stubEnv('VITE_FIREBASE_PROJECT_ID', 'project')
  vi.stubGlobal('Notification', { permission: 'granted' })
  vi.stubGlobal('navigator', { serviceWorker: { ready: Promise.resolve(registration) } })
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
  vi.unstubAllEnvs()
})

// Columns: the token this browser stored for the account, the properties before and after, and
// whether the caller has to save. In the third row the token is known already, so the phone's
// `firebaseId` stays `p`; in the second it is new and takes the phone's place.
it.each([
  [undefined, undefined, { firebaseWebIds: ['new'] }, true],
  [undefined, { firebaseId: 'phone' }, { firebaseId: 'new', firebaseWebIds: ['new'] }, true],
  ['new', { firebaseId: 'p', firebaseWebIds: ['new'] }, { firebaseId: 'p', firebaseWebIds: ['new'] }, false],
  ['old', { firebaseWebIds: ['old', 'other'] }, { firebaseWebIds: ['other', 'new'] }, true],
  ['gone', { firebaseWebIds: ['other'] }, { firebaseWebIds: ['other', 'new'] }, true],
])('a browser whose token was %s turns %j into %j', async (previous, before, after, isChanged) => {
  // `JSON.stringify` drops a key whose value is undefined, so the first two rows start with no
  // entry for `a@x`. The entry of `b@x` must survive.
  localStorage.setItem('firebaseWebIdPerUserMap', JSON.stringify({ 'a@x': previous, 'b@x': 'other' }))
  const user = userWith(before)
  expect(await (await service()).setUserToken(user, false)).toBe(isChanged)
  expect(user.properties).toEqual(after)
  expect(JSON.parse(localStorage.getItem('firebaseWebIdPerUserMap')!)).toEqual({
    'a@x': 'new',
    'b@x': 'other',
  })
  expect(localStorage.getItem('firebaseWebId')).toBe('new')
  expect(getToken.mock.lastCall![1].serviceWorkerRegistration).toBe(registration)
  expect(registration.active.postMessage).toHaveBeenCalledWith({ type: 'SET_FIREBASE_CONFIG' })
})

// Each row breaks one precondition. The broken map fails only after the token has come, when
// `JSON.parse` throws before the user is touched.
it.each([
  ['without permission', () => vi.stubGlobal('Notification', { permission: 'default' })],
  ['without a project', () => vi.stubEnv('VITE_FIREBASE_PROJECT_ID', '')],
  ['with an empty token', () => getToken.mockResolvedValue('')],
  ['with a broken map', () => localStorage.setItem('firebaseWebIdPerUserMap', '{')],
])('nothing changes %s', async (_name, prepare) => {
  prepare()
  const user = userWith({})
  expect(await (await service()).setUserToken(user, false)).toBe(false)
  expect(user.properties).toEqual({})
})

// The first `getToken` never settles, so both waiting callers get false when the limit of 8000 ms
// passes. The next call asks again and succeeds, and the one after it reuses that token: four
// calls to the service, two to `getToken`. Both late calls return true because each brings a new
// user without tokens.
it('shares one attempt, gives it up after eight seconds, and keeps a token that came', async () => {
  const { setUserToken } = await service()
  const ask = () => setUserToken(userWith({}), false)
  vi.useFakeTimers()
  getToken.mockReturnValueOnce(new Promise(() => {}))
  const both = Promise.all([ask(), ask()])
  // The Firebase imports must have finished before the clock moves, or the timer of 8000 ms would
  // not have been started yet.
  await vi.dynamicImportSettled()
  await vi.advanceTimersByTimeAsync(8000)
  expect(await both).toEqual([false, false])
  expect([await ask(), await ask()]).toEqual([true, true])
  expect(getToken).toHaveBeenCalledTimes(2)
})

// The phone's token is read from `firebaseId` in the storage. A stored null counts as no token,
// and a user without `properties` is left alone.
it.each([
  ['token', {}, { firebaseId: 'token' }, true],
  ['token', { firebaseId: 'token' }, { firebaseId: 'token' }, false],
  [undefined, { firebaseId: 'token' }, {}, true],
  [undefined, { firebaseId: null }, { firebaseId: null }, false],
  ['token', undefined, undefined, false],
])('a phone with %s turns %j into %j', async (token, before, after, isChanged) => {
  if (token) localStorage.setItem('firebaseId', token)
  const user = userWith(before)
  expect(await (await service()).setUserToken(user, true)).toBe(isChanged)
  // `toEqual` ignores keys that are undefined, so a cleared `firebaseId` equals `{}`.
  expect(user.properties).toEqual(after)
})
