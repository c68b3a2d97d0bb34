/*
 * Runs fillIn on a small form for each row of a table: the record as it stands, what the earlier
 * choice had filled in, what the new one offers, and the fields expected afterwards.
 */
import { expect, test } from 'vitest'
import { fillIn } from './fillIn'

const tags = (...names: string[]) => names.map((name) => ({ _id: name, name }))

test.each([
  ['an empty field is filled in', { name: '' }, {}, { name: 'B' }, { name: 'B' }],
  [
    'what the choice before filled in is replaced',
    { name: 'A' },
    { name: 'A' },
    { name: 'B' },
    { name: 'B' },
  ],
  ['and goes with it', { name: 'A', due: 1 }, { name: 'A', due: 1 }, {}, {}],
  ['also where the next choice has nothing for it', { name: 'A' }, { name: 'A' }, { due: 2 }, { due: 2 }],
  ['what was typed stays', { name: 'own' }, { name: 'A' }, { name: 'B' }, { name: 'own' }],
  [
    'a stored text stays',
    { name: 'own', due: 1 },
    {},
    { name: 'B', due: undefined },
    { name: 'own', due: 1 },
  ],
  ['an emptied field is empty', { name: '' }, { name: 'A' }, { name: 'B' }, { name: 'B' }],
  ['a typed date stays', { due: 5 }, { due: 1 }, { due: 2 }, { due: 5 }],
  [
    'of a list what the user added stays',
    { tags: tags('A1', 'own') },
    { tags: tags('A1', 'A2') },
    { tags: tags('B1') },
    { tags: tags('own', 'B1') },
  ],
])('%s', (_title, record, before, offered, expected) => {
  // fillIn writes into the object it is given; the extra field, which neither choice names, has to
  // come through untouched.
  const fields: Record<string, unknown> = { ...record, other: 'stays' }
  fillIn(fields, offered, before)
  // The order in a merged list is not tested, so the user's entry is put first.
  if (Array.isArray(fields.tags)) fields.tags.sort((one: { name: string }) => (one.name === 'own' ? -1 : 1))
  expect(fields).toEqual({ ...expected, other: 'stays' })
})
