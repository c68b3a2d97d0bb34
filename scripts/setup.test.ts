/*
 * Checks that text which is no whole number, or is above the limit, ends the command with exactly
 * one line.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { readNumber } from './setup.mjs'

afterEach(() => vi.restoreAllMocks())

test.each(['abc', '', '-1', '80.5', '99999'])('the port "%s" is refused with one line', (text) => {
  // A stub that returned would let `refuse` go on.
  vi.spyOn(process, 'exit').mockImplementation(() => {
    throw new Error('ended')
  })
  const said = vi.spyOn(console, 'error').mockReturnValue()
  expect(() => readNumber('--port', text, { to: 65_535 })).toThrow('ended')
  expect(said.mock.calls).toEqual([[`--port takes a whole number from 0 to 65535, not "${text}".`]])
})
