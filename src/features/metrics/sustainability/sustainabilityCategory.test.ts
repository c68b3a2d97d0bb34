/*
 * Checks candidatesFor with one-letter items: choosing "axy" finds x, y, a, a and b, and without
 * the chosen ones only b is left.
 */
import { expect, test } from 'vitest'
import { candidatesFor } from './sustainabilityCategory'

const itemsOf = (ids: string) => [...ids].map((_id) => ({ _id, name: _id }))
const matches = new Map(
  Object.entries({ a: 'xy', b: 'yz', x: 'a', y: 'ab' }).map(([id, ids]) => [id, itemsOf(ids)]),
)

test.each([
  ['ab', 'xyz'],
  ['ba', 'yzx'],
  ['axy', 'b'],
  ['ax', 'y'],
  ['unknown', ''],
])('chosen %s: proposes "%s"', (chosen, proposed) => {
  expect(
    candidatesFor(itemsOf(chosen), matches)
      .map(({ _id }) => _id)
      .join(''),
  ).toBe(proposed)
})
