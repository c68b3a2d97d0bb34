import { clock } from '@/ui/clock'
import { fold } from '@/ui/fold'
import { textOf } from '@/ui/html'
import { showNumber } from '@/core/i18n/numberFormat'
import type { Cell } from '../renderers/rendererKind'
import type { ValueColumn } from './columns'
import { numberIn } from './numberIn'
import { mapInSlices, sortInSlices } from './slices'

export interface Order<Row extends object> {
  column: ValueColumn<Row>
  descending: boolean
}

/** Rows by their places in the list that the table was given. */
export type Places = Uint32Array

/** What is to be seen of a list, and how long it is. */
export interface Found {
  places: Places
  count: number
}

/** No text has it. */
const nowhere = '\0'

/** From so many rows on, the first few of an order are found much sooner than all. */
const many = 2000
const few = 100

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

/** A number is found as it is shown, and by its bare digits. */
const searchedText = (cell: Cell): string =>
  typeof cell === 'number' ? `${cell} ${showNumber(cell)}` : textOf(cell)

async function rank({ values, compare }: Sortable): Promise<Ranks> {
  const distinct = [...new Set(values)].filter((value) => value !== undefined)
  const sorted = await sortInSlices(distinct, compare)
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

/** What the rows of a table are ordered and searched by, worked out when it is first asked for. */
export function indexRows<Row extends object>(
  rows: readonly Row[],
  columns: readonly ValueColumn<Row>[],
  collator: Intl.Collator,
) {
  const all = new Uint32Array(rows.length).map((_, place) => place)
  const ranks = new Map<ValueColumn<Row>, Ranks>()
  /** What a search has read of each row so far, and of how many columns that is. */
  const texts = rows.map(() => '')
  const columnsRead = new Uint8Array(rows.length)
  let last = { searched: '', found: all }

  async function readValues(column: ValueColumn<Row>): Promise<Sortable> {
    const values = await mapInSlices(rows, (row) => {
      const cell = column.cell(row, 'sort')
      const value = typeof cell === 'number' ? cell : textOf(cell)
      if (value === '') return undefined
      return column.byNumber ? numberIn(String(value)) : value
    })
    return {
      values,
      compare: values.every(isNumber)
        ? (a, b) => Number(a) - Number(b)
        : (a, b) => collator.compare(String(a), String(b)),
    }
  }

  /** Whether the row has every word somewhere; most rows show it in their first columns. */
  function contains(place: number, words: readonly string[]): boolean {
    while (!words.every((word) => texts[place]!.includes(word))) {
      const column = columns[columnsRead[place]!]
      if (!column) return false
      texts[place] += `\n${fold(searchedText(column.cell(rows[place]!, 'filter')))}`
      columnsRead[place]!++
    }
    return true
  }

  async function find(searched: string): Promise<Places> {
    const words = fold(searched).split(/\s+/).filter(Boolean)
    if (!words.length) return all
    // One more letter can only leave fewer rows.
    const candidates = searched.startsWith(last.searched) ? last.found : all
    const isFound = await mapInSlices(candidates, (place) => contains(place, words))
    const found = candidates.filter((_, index) => isFound[index])
    last = { searched, found }
    return found
  }

  /** Yields the first rows of an order early when sorting all of them takes longer. */
  async function* inOrder(
    found: Places,
    order: Order<Row> | undefined,
    firstCount: number,
  ): AsyncGenerator<Found> {
    const count = found.length
    if (!order) return yield { places: found, count }
    const { column, descending } = order
    if (!ranks.has(column)) {
      const values = await readValues(column)
      if (rows.length > many && firstCount <= few) {
        yield { places: firstOf(found, values, descending, firstCount), count }
        await clock.wait(twoFrames)
      }
      ranks.set(column, await rank(values))
    }
    yield { places: arrange(found, ranks.get(column)!, descending), count }
  }

  return {
    /** The rows as they were given. */
    all,

    /** Values were changed in place: the next search or order reads them anew. */
    forgetValues(): void {
      ranks.clear()
      texts.fill('')
      columnsRead.fill(0)
      last = { searched: '', found: all }
    },

    async *list(searched: string, order: Order<Row> | undefined, firstCount: number): AsyncGenerator<Found> {
      yield* inOrder(await find(searched), order, firstCount)
      if (!searched.trim()) return
      // The next letter will ask for the columns that this search could do without.
      await clock.wait(twoFrames)
      await mapInSlices(all, (place) => contains(place, [nowhere]))
    },
  }
}
