/*
 * Parses the same answers in slices of several lengths, expecting the original back, and checks
 * that a truncated text is refused.
 */
import { expect, test } from 'vitest'
import { parseInSlices } from './longLists'

const records = (fields: object) => Array.from({ length: 12 }, (_, _id) => ({ _id, ...fields }))

test.each([
  ['plain records', { list: records({}) }],
  ['texts that look like the end of a record', { list: records({ name: '"},{"_id":1},{' }) }],
  ['lists within records', { list: records({ refs: [{ a: 1 }, { a: 2 }, { a: 3 }] }) }],
  ['more inner cuts than are tried', { list: records({ refs: [...records({}), ...records({})] }) }],
  ['a report after the list', { list: records({}), report: { points: records({}) } }],
  ['an empty list', { list: [], report: { points: records({}) } }],
])('slices of any length give the same answer: %s', async (_name, answer) => {
  // Length 1 ends a slice at the first possible cut, so plain records come one per slice.
  for (const length of [1, 7, 25, 90])
    expect(await parseInSlices(JSON.stringify(answer), length)).toEqual(answer)
})

test('an answer that was cut off is refused', async () => {
  // The text ends inside the last record: earlier slices still parse, and the rest throws.
  await expect(parseInSlices(JSON.stringify({ list: records({}) }).slice(0, -9), 7)).rejects.toThrow(
    SyntaxError,
  )
})
