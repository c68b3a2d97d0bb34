/*
 * Feeds JSON texts to `parseAnswer` and checks which nulls vanish: those in fields and in lists
 * holding a record with `_id`, not those in other lists.
 */
import { expect, it } from 'vitest'
import { parseAnswer } from './json'

it.each<[string, string, unknown]>([
  ['a field', '{"name":"A","companyRefs":null}', { name: 'A' }],
  [
    'fields of inner records',
    '{"list":[{"ref":{"_id":"1","name":null}}]}',
    { list: [{ ref: { _id: '1' } }] },
  ],
  ['a record of a list', '{"list":[null,{"_id":"1"},null]}', { list: [{ _id: '1' }] }],
  ['a place among numbers, which stays', '{"values":[1,null,3]}', { values: [1, null, 3] }],
  ['a place among rows, which stays', '{"rows":[null,{"code":"a"}]}', { rows: [null, { code: 'a' }] }],
  ['the whole answer, which stays', 'null', null],
  ['only the word', '{"name":"null"}', { name: 'null' }],
  [
    'other empty values, which stay',
    '{"a":"","b":0,"c":false,"d":[],"e":{},"f":null}',
    { a: '', b: 0, c: false, d: [], e: {} },
  ],
])('null counts as missing: %s', (_name, text, expected) => {
  // `toStrictEqual` tells a missing field from one that is `undefined`; `toEqual` would accept
  // both.
  expect(parseAnswer(text)).toStrictEqual(expected)
})
