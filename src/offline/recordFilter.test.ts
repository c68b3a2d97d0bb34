/*
 * Checks that `nameLike` finds part of a name regardless of case and accents, and rejects text
 * that is not in it.
 */
import { expect, test } from 'vitest'
import { recordFilter } from './recordFilter'

test.each([
  ['kompresor', true],
  ['KOMPRESÖR', true],
  ['2', true],
  ['press', false],
])('a name is found without its accents too: %s', (nameLike, isFound) => {
  expect(recordFilter({ nameLike })({ name: 'Kompresör 2' })).toBe(isFound)
})
