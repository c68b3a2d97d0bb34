/*
 * Checks the select-list filter with a table of typed text, options, item and expected result;
 * case and Turkish letters make no difference, so "isil" finds "Işıl".
 */
import { expect, it } from 'vitest'
import { searchWithLocale, type ListItem, type SearchOptions } from './searchWithLocale'

type Item = ListItem & { categories?: string[] }
const item: Item = { _id: '7f', name: 'Işıl İnşaat', uniqueName: 'FRM-12', categories: ['YAPI', 'YOL'] }

// With both flags the unique name takes the id's place, so "7f" finds nothing. An array field is
// searched as "YAPI,YOL", and a missing prefix leaves no "undefined" in the text.
it.each<[string | undefined, SearchOptions<Item>, Item | undefined, boolean]>([
  ['isil ins', {}, item, true],
  ['IŞIL', {}, item, true],
  ['7f', {}, item, false],
  ['7F - ış', { withId: true }, item, true],
  ['frm-12 - i', { withUniqueName: true, withId: true }, item, true],
  ['7f', { withUniqueName: true, withId: true }, item, false],
  ['yapı,yol', { extraField: 'categories' }, item, true],
  ['genel', { filter: () => 'Genel müdürlük' }, item, true],
  ['ışıl', {}, { ...item, displayName: 'Merkez' }, false],
  [undefined, {}, item, true],
  [undefined, { minimumLength: 1 }, item, false],
  ['iş', { minimumLength: 3 }, item, false],
  ['undefined', { withUniqueName: true }, { name: 'Depo' }, false],
  ['', {}, { _id: '7f' }, false],
  ['', {}, undefined, false],
])('%j with %o', (term, options, searched, found) => {
  expect(searchWithLocale(term, options)(searched)).toBe(found)
})
