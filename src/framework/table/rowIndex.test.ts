/*
 * Checks the order and the search of indexRows by the places it yields. The helper list builds a
 * fresh index for each call and collects every step of the generator, so that the last entry is
 * the complete result and an earlier one the quick first rows. The search test keeps one index
 * instead, because there the state left by one search is what the next starts from.
 */
import { expect, it } from 'vitest'
import { html } from '@/ui/html'
import { column, type ColumnOptions } from './columns'
import { indexRows } from './rowIndex'

interface Row {
  value?: unknown
  other?: string
}

const cell = (value: string | number | undefined) => value
const valueColumn = (options?: ColumnOptions) => column<Row, string | number>('', 'value', cell, options)

/**
 * Without `descending` no order is asked for, and the rows stay as given.
 */
async function list(
  rows: Row[],
  columns: ReturnType<typeof valueColumn>[],
  searched: string,
  descending?: boolean,
) {
  // Turkish puts ı before i, hence Irmak before İnci; `numeric` puts Zone 9 before Zone 10.
  const index = indexRows(rows, columns, new Intl.Collator('tr', { numeric: true }))
  const order = descending === undefined ? undefined : { column: columns[0]!, descending }
  const found = []
  for await (const { places } of index.list(searched, order, 3)) found.push(Array.from(places))
  return found
}

it.each<[string, unknown[], unknown[], ColumnOptions?]>([
  [
    'the alphabet of the user',
    ['Zeki', 'çınar', 'İnci', 'Irmak', 'Cem'],
    ['Cem', 'çınar', 'Irmak', 'İnci', 'Zeki'],
  ],
  ['numbers within texts', ['Zone 10', 'Zone 9'], ['Zone 9', 'Zone 10']],
  ['numbers, also as texts', ['-2', 10, '9.5', '9.25'], ['-2', '9.25', '9.5', 10]],
  [
    'the shown number',
    ['12 gün', '1.250,5 gün', '-3 gün'],
    ['-3 gün', '12 gün', '1.250,5 gün'],
    { byNumber: true },
  ],
])('orders by %s, with missing values last either way', async (_, values, ordered, options) => {
  // The missing values stand at both ends, so that one of them has to move past all others. Both
  // count as missing and keep their own order, undefined before the empty text, even when
  // descending.
  const rows = [undefined, ...values, ''].map((value) => ({ value }))
  const sorted = async (descending: boolean) =>
    (await list(rows, [valueColumn(options)], '', descending)).at(-1)!.map((place) => rows[place]!.value)
  expect(await sorted(false)).toEqual([...ordered, undefined, ''])
  expect(await sorted(true)).toEqual([...ordered.toReversed(), undefined, ''])
})

it('orders and searches what a reader sees of markup', async () => {
  const rows = [{ value: 'b' }, { value: 'a' }]
  const link = column<Row, string>(
    '',
    'value',
    (value) => html`<a href="#/${value === 'a' ? 'z' : 'x'}">${value}</a>`,
  )
  // By their links the rows would be the other way round, as b has x and a has z.
  expect((await list(rows, [link], '', false)).at(-1)).toEqual([1, 0])
  expect(await list(rows, [link], 'href')).toEqual([[]])
})

it('gives the first rows of an order before all of them, and keeps equal ones in place', async () => {
  // 7 and 1000 share no factor, so each of the 1000 texts comes five times: places 0, 1000, 2000
  // and so on all have Row 0. 5000 rows are enough for the early step.
  const rows = Array.from({ length: 5000 }, (_, place) => ({ value: `Row ${(place * 7) % 1000}` }))
  for (const descending of [false, true]) {
    const [first, all] = await list(rows, [valueColumn()], '', descending)
    // Equal rows compare by place in both directions: the first three are 0, 1000, 2000 ascending
    // and 857, 1857, 2857 descending.
    expect(all).toEqual(
      rows
        .map((_, place) => place)
        .toSorted((a, b) => (((a * 7) % 1000) - ((b * 7) % 1000)) * (descending ? -1 : 1) || a - b),
    )
    expect(first).toEqual(all!.slice(0, 3))
  }
})

it('finds rows by all words, wherever they stand, while a search grows and shrinks', async () => {
  const rows = [
    { value: 'İskeleden düşme', other: 'Açık' },
    { value: 'Forklift çarpması', other: 'Kapalı' },
    { value: 'Forklift yangını', other: 'Açık' },
  ]
  // Shared by all searches: a longer one that begins with the last looks only through the rows
  // found before, while a shorter or different one must start from all rows again.
  const index = indexRows(rows, [valueColumn(), column<Row>('', 'other', 'STRING')], new Intl.Collator('tr'))
  for (const [searched, found] of [
    ['f', [1, 2]],
    ['forklift', [1, 2]],
    ['forklift ACIK', [2]],
    ['forklift', [1, 2]],
    ['iskele', [0]],
    ['şarj', []],
    [' ', [0, 1, 2]],
  ] as const)
    for await (const { places, count } of index.list(searched, undefined, 10)) {
      // The searched text is on both sides so that a failure shows which search it was.
      expect([searched, ...places]).toEqual([searched, ...found])
      expect(count).toBe(found.length)
    }
})
