/*
 * Guards the joined list of record types against repeated classes and dangling owners.
 */
import { expect, test } from 'vitest'
import { recordTypes } from './recordTypes'

test('every class stands once, and so does the one that it belongs to', () => {
  const classes = recordTypes.map((type) => type.class)
  // `indexOf` gives the first position, so only repeats remain.
  expect(classes.filter((name, index) => classes.indexOf(name) !== index)).toEqual([])
  expect(recordTypes.filter(({ itemOf }) => itemOf && !classes.includes(itemOf))).toEqual([])
})
