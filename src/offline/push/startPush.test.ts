/*
 * Checks that `offerPushTokens` asks for the token again on `controllerchange` only if no worker
 * controlled the page when it was called.
 */
import { expect, it, vi } from 'vitest'
import { offerPushTokens } from './startPush'

const { askAgain } = vi.hoisted(() => ({ askAgain: vi.fn() }))
vi.mock('@/core/session/authService', () => ({
  authService: { updateFirebaseTokenAfterPermissionGrant: askAgain },
}))

it.each([
  ['the first worker', null, 1],
  ['a new release', {}, 0],
])('only a first visit asks for the token again: %s', (_name, controller, times) => {
  askAgain.mockClear()
  // A real `EventTarget` lets the listener be registered and fired as in a browser.
  const serviceWorker = Object.assign(new EventTarget(), { controller })
  vi.stubGlobal('navigator', { serviceWorker })
  offerPushTokens()
  serviceWorker.dispatchEvent(new Event('controllerchange'))
  vi.unstubAllGlobals()
  expect(askAgain).toHaveBeenCalledTimes(times)
})
