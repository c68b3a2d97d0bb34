import { fold } from '@/ui/fold'
import { textOf } from '@/ui/html'
import type { ValueColumn } from './columns'
import { numberIn } from './numberIn'
import { forEachInSlices } from './slices'

export interface Order<Row extends object> {
  column: ValueColumn<Row>
  descending: boolean
}

type SortValue = string | number

/** Rows by their places in the list that the table was given. */
export type Places = Uint32Array

/** Each row's place in the order of a column, from 1; 0 where the value is missing. */
interface Ranks {
  ranks: Uint32Array
  highest: number
}

const isNumber = (value: SortValue) => typeof value === 'number' || /^-?\d+(\.\d+)?$/.test(value)

function rank(values: (SortValue | undefined)[], collator: Intl.Collator): Ranks {
  const distinct = [...new Set(values)].filter((value) => value !== undefined)
  const sorted = distinct.every(isNumber)
    ? distinct.toSorted((a, b) => Number(a) - Number(b))
    : distinct.toSorted((a, b) => collator.compare(String(a), String(b)))
  const rankOf = new Map(sorted.map((value, index) => [value, index + 1]))
  return {
    ranks: Uint32Array.from(values, (value) => (value === undefined ? 0 : rankOf.get(value)!)),
    highest: sorted.length,
  }
}

/** Counts instead of comparing. Equal rows keep their order, and missing values come last either way. */
function arrange(places: Places, { ranks, highest }: Ranks, descending: boolean): Places {
  const positionOf = (place: number) => {
    const rank = ranks[place]!
    if (rank === 0) return highest
    return descending ? highest - rank : rank - 1
  }
  const starts = new Uint32Array(highest + 2)
  for (const place of places) starts[positionOf(place) + 1]!++
  for (let position = 1; position < starts.length; position++) starts[position]! += starts[position - 1]!
  const arranged = new Uint32Array(places.length)
  for (const place of places) arranged[starts[positionOf(place)]!++] = place
  return arranged
}

/** Most cells need no more than the browser's own, much faster way. */
const searchable = (text: string) => (/^[\0-\x7f]*$/.test(text) ? text.toLowerCase() : fold(text))

/** What the rows of a table are ordered and searched by, worked out when it is first asked for. */
export function indexRows<Row extends object>(
  rows: readonly Row[],
  columns: readonly ValueColumn<Row>[],
  collator: Intl.Collator,
) {
  const all = new Uint32Array(rows.length).map((_, place) => place)
  const ranks = new Map<ValueColumn<Row>, Promise<Ranks>>()
  let texts: Promise<string[]> | undefined
  let last = { searched: '', found: all }

  async function rankBy(column: ValueColumn<Row>): Promise<Ranks> {
    const values: (SortValue | undefined)[] = []
    await forEachInSlices(rows, (row) => {
      const cell = column.cell(row, 'sort')
      const value = typeof cell === 'number' && !column.byNumber ? cell : textOf(cell)
      values.push(value === '' ? undefined : column.byNumber ? numberIn(String(value)) : value)
    })
    return rank(values, collator)
  }

  async function readTexts(): Promise<string[]> {
    const read: string[] = []
    await forEachInSlices(rows, (row) => {
      read.push(columns.map((column) => searchable(textOf(column.cell(row, 'filter')))).join('\n'))
    })
    return read
  }

  /** The rows that have every word somewhere. */
  async function find(searched: string): Promise<Places> {
    const words = fold(searched).split(/\s+/).filter(Boolean)
    if (!words.length) return all
    const known = await (texts ??= readTexts())
    // One more letter can only leave fewer rows.
    const candidates = searched.startsWith(last.searched) ? last.found : all
    const found = candidates.filter((place) => words.every((word) => known[place]!.includes(word)))
    last = { searched, found }
    return found
  }

  async function arrangeBy(places: Places, { column, descending }: Order<Row>): Promise<Places> {
    if (!ranks.has(column)) ranks.set(column, rankBy(column))
    return arrange(places, await ranks.get(column)!, descending)
  }

  return {
    /** The rows as they were given. */
    all,
    async list(searched: string, order?: Order<Row>): Promise<Places> {
      const found = await find(searched)
      return order ? arrangeBy(found, order) : found
    },
  }
}
