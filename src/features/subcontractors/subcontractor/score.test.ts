/*
 * Checks the tone of a score at the edges of its bands.
 */
import { expect, test } from 'vitest'
import { firmScore } from './score'

// 59.5 lies between two bands, so it has no tone.
test.each([
  [0, 'error'],
  [59, 'error'],
  [59.5, undefined],
  [60, 'warning'],
  [79, 'warning'],
  [80, 'success'],
  [100, 'success'],
  [undefined, undefined],
])('a score of %s is shown as %s', (score, tone) => {
  const cell = String(firmScore(score, 'display', {}, { kind: 'SUBCONTRACTOR_SCORE' }))
  expect(/text-(\w+)/.exec(cell)?.[1]).toBe(tone)
})
