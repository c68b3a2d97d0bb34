/*
 * Takes typed text through tidying, reading and showing in one go. "123" is split after two
 * digits, so it is 12 minutes and 3 seconds, or 723; undefined marks text that is no duration.
 */
import { expect, test } from 'vitest'
import { readDuration, showDuration, tidyDuration } from './duration'

test.each([
  ['5', 300, '05:00'],
  ['1230', 750, '12:30'],
  ['123', 723, '12:03'],
  ['125:00', 7500, '125:00'],
  ['05:07', 307, '05:07'],
  ['0:00', 0, ''],
  ['12', undefined, undefined],
  ['10:75', undefined, undefined],
  ['1:2:3', undefined, undefined],
  ['a', undefined, undefined],
  ['-1:30', undefined, undefined],
])('%s is %s seconds, shown as %s', (typed, seconds, shown) => {
  const read = readDuration(tidyDuration(typed))
  expect(read).toBe(seconds)
  if (read !== undefined) expect(showDuration(read)).toBe(shown)
})
