import dayjs, { type Dayjs } from 'dayjs'
import { dayHere } from '@/core/days'
import { readDate } from '@/core/i18n/dates'
import { fold } from '@/ui/fold'
import {
  type CompletionState,
  type ItemGroups,
  type MonthCell,
  type PlannedItem,
  planningTableService,
} from './planningTableService'

/** What a month of the year has of one row. */
export interface PlannedMonth extends MonthCell {
  /** 0 is January. */
  month: number
  dates: { date: Dayjs; state: CompletionState }[]
  /** The worst of those of its dates. */
  state?: CompletionState
}

export interface YearRow<Item> {
  item: Item
  /** Empty for items that stand in no group. */
  group: string
  months: PlannedMonth[]
  isUndated: boolean
}

interface YearOptions<Item> {
  /** As in "2026". */
  year: string
  /** The dates of an item that comes again and again; any other item has its own date. */
  occurrencesOf?: (item: Item) => readonly PlannedItem[] | undefined
  /** Whether an item is due at a moment; else its date is one without a time. */
  hasTime?: (item: Item) => boolean
}

const states: readonly CompletionState[] = ['Completed', 'Planned', 'Late']
const worse = (one: CompletionState, other: CompletionState) =>
  states.indexOf(one) > states.indexOf(other) ? one : other

const dateOf = ({ dueDate }: PlannedItem, hasTime?: boolean) => {
  const date = dueDate ? readDate(dueDate, 'DD/MM/YYYY') : null
  return date && !hasTime ? dayjs(dayHere(date.valueOf())) : date
}

export function monthsOf(
  occurrences: readonly PlannedItem[],
  year: string,
  hasTime?: boolean,
): PlannedMonth[] {
  const months = Array.from({ length: 12 }, (_, month): PlannedMonth => ({
    month,
    present: false,
    dates: [],
  }))
  for (const item of occurrences) {
    const date = dateOf(item, hasTime)
    if (String(date?.year()) !== year) continue
    const cell = months[date!.month()]!
    const state = planningTableService.getCompletionState(item, hasTime)
    cell.present = true
    cell.dates.push({ date: date!, state })
    cell.state = cell.state ? worse(cell.state, state) : state
  }
  for (const { dates } of months) dates.sort((one, other) => one.date.valueOf() - other.date.valueOf())
  return months
}

/** Groups by what is said of each item, in the order in which the groups first occur. */
export function groupsOf<Item>(
  items: readonly Item[],
  nameOf: (item: Item) => string | undefined,
): ItemGroups<Item> {
  const groups = new Map<string, Item[]>()
  for (const item of items) {
    const name = nameOf(item) ?? ''
    groups.set(name, [...(groups.get(name) ?? []), item])
  }
  return Object.fromEntries(groups)
}

/** The rows of a year. An item that comes once is left out of the years that it isn't due in. */
export function yearRows<Item extends object>(
  items: readonly Item[] | ItemGroups<Item> | undefined,
  { year, occurrencesOf, hasTime }: YearOptions<Item>,
): YearRow<Item>[] {
  const groups: ItemGroups<Item> = Array.isArray(items) ? { '': items } : ((items ?? {}) as ItemGroups<Item>)
  return Object.entries(groups).flatMap(([group, list]) =>
    list.flatMap((item) => {
      const occurrences = occurrencesOf ? (occurrencesOf(item) ?? []) : [item as PlannedItem]
      const isUndated = !occurrences.some((one) => dateOf(one))
      const months = monthsOf(occurrences, year, hasTime?.(item))
      const isOfYear = !!occurrencesOf || isUndated || months.some(({ present }) => present)
      return isOfYear ? [{ item, group, months, isUndated }] : []
    }),
  )
}

const isId = (text: string) => /^[\da-f]{24}$/.test(text)

/** Whether any text in a value, at whatever depth, contains the folded one. */
function contains(value: unknown, wanted: string): boolean {
  if (typeof value === 'string') return !isId(value) && fold(value).includes(wanted)
  return (
    typeof value === 'object' && value !== null && Object.values(value).some((one) => contains(one, wanted))
  )
}

const shortestSearch = 3

export function filterRows<Item>(
  rows: readonly YearRow<Item>[],
  { group, searched = '' }: { group?: string | null; searched?: string | null },
): YearRow<Item>[] {
  const wanted = fold(searched?.trim() ?? '')
  return rows.filter(
    (row) =>
      (typeof group !== 'string' || row.group === group) &&
      (wanted.length < shortestSearch || contains(row.item, wanted)),
  )
}
