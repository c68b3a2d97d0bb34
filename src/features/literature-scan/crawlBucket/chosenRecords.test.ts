/*
 * Checks that the two functions turn references into chosen records and back without losing
 * references to missing records.
 */
import { expect, test } from 'vitest'
import { referencesTo, referredTo } from './chosenRecords'

const records = ['a', 'b', 'c'].map((_id) => ({ _id, _class: 'Source', name: _id.toUpperCase() }))
const [a, b, c] = records.map(({ _id, _class, name }) => ({ _id, type: _class, name }))
const gone = { _id: 'gone', type: 'Source', name: 'Gone' }

test('choosing keeps what can not be chosen any more, and drops every mention of what was taken out', () => {
  // b is mentioned twice: both mentions stay while it is chosen and both go once it isn't. New
  // choices are appended at the end.
  const before = [gone, b!, b!]
  expect(referredTo(records, before)).toEqual([records[1]])
  expect(referencesTo([records[1]!, records[2]!], records, before)).toEqual([gone, b, b, c])
  expect(referencesTo([records[0]!], records, before)).toEqual([gone, a])
})
