/*
 * Checks trend lines against worked values, rounded to six places so that floating-point noise
 * does not count.
 */
import { expect, test } from 'vitest'
import { trendOf } from './options'

test.each([
  ['rises through a gap', [1, null, 5], [1, 3, 5]],
  ['of counts ends at zero', [9, 0, 0, 0], [6.3, 3.6, 0.9, 0]],
  ['follows values below zero', [1, -1, -3], [1, -1, -3]],
])('a trend that %s', (_, values, trend) => {
  expect(trendOf(values).map((value) => Number(value.toFixed(6)))).toEqual(trend)
})
