import { clock } from '@/ui/clock'
import { fold } from '@/ui/fold'
import { textOf } from '@/ui/html'
import type { ValueColumn } from './columns'
import { numberIn } from './numberIn'
import { forEachInSlices } from './slices'

export interface Order<Row extends object> {
  column: ValueColumn<Row>
  descending: boolean
}

/** Rows by their places in the list that the table was given. */
export type Places = Uint32Array

/** Enough for the browser to show what is there. */
const twoFrames = 32

type Value = string | number

/** A column's values, and how two of them are compared. */
interface Sortable {
  values: (Value | undefined)[]
  compare(a: Value, b: Value): number
}

/** Each row's place in the order of a column, from 1; 0 where the value is missing. */
interface Ranks {
  ranks: Uint32Array
  highest: number
}

const isNumber = (value?: Value) =>
  value === undefined || typeof value === 'number' || /^-?\d+(\.\d+)?$/.test(value)

function rank({ values, compare }: Sortable): Ranks {
  const sorted = [...new Set(values)].filter((value) => value !== undefined).toSorted(compare)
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

/** The beginning of what `arrange` gives, much sooner than the ranks of all rows are known. */
function firstOf(places: Places, { values, compare }: Sortable, descending: boolean, count: number): Places {
  const isBefore = (place: number, other: number) => {
    const [value, otherValue] = [values[place], values[other]]
    if (value === undefined || otherValue === undefined) return value !== otherValue && value !== undefined
    return descending ? compare(value, otherValue) > 0 : compare(value, otherValue) < 0
  }
  const first: number[] = []
  for (const place of places) {
    if (first.length === count && !isBefore(place, first.at(-1)!)) continue
    const position = first.findLastIndex((other) => !isBefore(place, other)) + 1
    first.splice(position, 0, place)
    if (first.length > count) first.pop()
  }
  return Uint32Array.from(first)
}

/** Most cells need no more than the browser's own way, which is much faster. */
const searchable = (text: string) => (/^[\0-\x7f]*$/.test(text) ? text.toLowerCase() : fold(text))

/** What the rows of a table are ordered and searched by, worked out when it is first asked for. */
export function indexRows<Row extends object>(
  rows: readonly Row[],
  columns: readonly ValueColumn<Row>[],
  collator: Intl.Collator,
) {
  const all = new Uint32Array(rows.length).map((_, place) => place)
  const ranks = new Map<ValueColumn<Row>, Ranks>()
  let texts: Promise<string[]> | undefined
  let last = { searched: '', found: all }

  async function readValues(column: ValueColumn<Row>): Promise<Sortable> {
    const values: (Value | undefined)[] = []
    await forEachInSlices(rows, (row) => {
      const cell = column.cell(row, 'sort')
      const value = typeof cell === 'number' ? cell : textOf(cell)
      values.push(value === '' ? undefined : column.byNumber ? numberIn(String(value)) : value)
    })
    return {
      values,
      compare: values.every(isNumber)
        ? (a, b) => Number(a) - Number(b)
        : (a, b) => collator.compare(String(a), String(b)),
    }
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

  return {
    /** The rows as they were given. */
    all,

    /** Gives the first rows of an order alone where all of them take longer. */
    async *list(searched: string, order: Order<Row> | undefined, firstCount: number) {
      const found = await find(searched)
      if (!order) return yield { places: found, count: found.length }
      const { column, descending } = order
      if (!ranks.has(column)) {
        const values = await readValues(column)
        yield { places: firstOf(found, values, descending, firstCount), count: found.length }
        await clock.wait(twoFrames)
        ranks.set(column, rank(values))
      }
      yield { places: arrange(found, ranks.get(column)!, descending), count: found.length }
    },
  }
}
