/*
 * Checks that a known state spares a new request only if it was ready and is less than three
 * minutes old; exactly three minutes is too old.
 */
import { expect, test } from 'vitest'
import { clock } from '@/ui/clock'
import { velsignService } from './velsignService'

test.each([
  ['no state', undefined, true],
  ['not ready, just checked', { ready: false, age: 0 }, true],
  ['ready two minutes ago', { ready: true, age: 120_000 }, false],
  ['ready three minutes ago', { ready: true, age: 180_000 }, true],
])('the signing application is asked again: %s', (_, known, expected) => {
  const state = known && { ready: known.ready, lastStateCheck: clock.now() - known.age }
  expect(velsignService.shouldCheckForState(state)).toBe(expected)
  // Asked twice, as the first answer must not change the second.
  expect(velsignService.shouldCheckForState(state)).toBe(expected)
})
