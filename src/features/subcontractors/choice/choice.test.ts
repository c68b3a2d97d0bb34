/*
 * Checks `withChoice` and `groupedByDocuments` on lists written as strings, one letter per id, so
 * that a case reads as a row of letters.
 */
import { expect, test } from 'vitest'
import { groupedByDocuments, withChoice } from './choice'

const refs = (ids: string) => [...ids].map((_id) => ({ _id, name: _id, type: 'EMPLOYEE' }))
const idsOf = (list: readonly { _id?: string }[]) => list.map(({ _id }) => _id).join('')

test.each([
  // chosen, at opening, now, stored
  ['ca', 'ab', 'ab', 'ca'],
  ['', 'ab', 'ab', ''],
  // Somebody else has added d and taken a off meanwhile.
  ['ab', 'ab', 'bd', 'bd'],
  ['ad', 'a', 'ad', 'ad'],
  ['a', '', undefined, 'a'],
])('chosen %j of %j, stored over %j', (chosen, atOpening, now, stored) => {
  // In the row `ab`, `ab`, `bd`, a falls out because it was there at opening and is gone now, and
  // d joins at the end because it is new.
  expect(idsOf(withChoice(refs(chosen), refs(atOpening), now === undefined ? now : refs(now)))).toBe(stored)
})

test('those with all documents come first, in the order that they had', () => {
  const people = refs('abcd')
  const groups = groupedByDocuments(people, { b: true, d: true, a: false })
  expect(groups.map(({ isComplete, candidates }) => [isComplete, idsOf(candidates)])).toEqual([
    [true, 'bd'],
    [false, 'ac'],
  ])
  expect(groupedByDocuments(people, undefined)).toEqual([{ candidates: people }])
})
