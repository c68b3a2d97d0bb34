/*
 * Checks the order of moved rows and the handling of a vanished one.
 */
import { expect, test } from 'vitest'
import { moveRows } from './conversion'

test('moved rows go to the top, the last selected first; one that is gone is ignored', () => {
  // Without `z` the selection is a, c, b; reversed, it lands before `x`.
  expect(moveRows([...'abcd'], ['x'], [...'azcb'])).toEqual({ source: ['d'], target: [...'bcax'] })
})
