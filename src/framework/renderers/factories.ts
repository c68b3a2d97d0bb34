import { getByDotNotation } from '@/framework/objectPath'
import { codeText } from '@/ui/translate'
import { labelService } from '../modules/labels'
import { emptyCell, status, type Tone } from './markup'
import type { Binding, Cell, ListItem, LookUpList, RendererKind } from './rendererKind'

export interface EmptyOption {
  /** Stands in place of a missing value; "Not specified" unless given. */
  empty?: string
}

export const isMissing = (value: unknown): value is null | undefined | '' =>
  value === undefined || value === null || value === ''

export interface LabelOptions extends EmptyOption {
  /** For states: the colours of their dots, by value. */
  tones?: Readonly<Record<string, Tone>> | ((value: string, row?: object) => Tone | undefined)
}

/** The text whose key is `key`, a dot and the value; or what a function says of it. */
export const label =
  <Value = unknown, Row = object>(
    key: string | ((value: Value, row: Row) => string | undefined),
    { empty, tones }: LabelOptions = {},
  ): RendererKind<Value, Row> =>
  (value, type, row) => {
    const text = isMissing(value)
      ? undefined
      : typeof key === 'string'
        ? codeText(`${key}.${value}`)
        : key(value, row)
    if (text === undefined) return empty ?? emptyCell(type)
    if (type !== 'display' || !tones) return text
    const tone = typeof tones === 'function' ? tones(String(value), row as object) : tones[String(value)]
    return tone ? status(tone, text) : text
  }

/** What a feature calls the value, by the name of its labels. */
export const namedLabel = (name: string, options?: LabelOptions): RendererKind<string> =>
  label((value) => labelService.label(name, value) || undefined, options)

/** Words that are the same in every language; other values show nothing. */
export const fixedLabel = (texts: Readonly<Record<string, string>>): RendererKind<string> =>
  label((value) => texts[value] ?? '')

type StoredDate = number | string | null | undefined
type DateFormat = (date: StoredDate) => string

export interface DateOptions extends EmptyOption {
  /** What a search finds, unless it is what is shown. */
  searched?: DateFormat
}

/** A date as one of the `formats` writes it, ordered by time. */
export const dateIn =
  (format: DateFormat, { empty, searched = format }: DateOptions = {}): RendererKind<StoredDate> =>
  (value, type) => {
    if (type === 'sort') return value || (empty ?? value)
    return type === 'filter' ? searched(value) : format(value) || (empty ?? emptyCell(type))
  }

/** A number, ordered by itself and shown with its unit; 0 counts as missing. */
export const quantity =
  (show: (value: number) => Cell, { empty }: EmptyOption = {}): RendererKind<number | null | undefined> =>
  (value, type) => {
    if (type === 'sort') return value
    return value ? show(value) : (empty ?? emptyCell(type))
  }

const answers: Record<string, string> = {
  1: 'YES',
  true: 'YES',
  TRUE: 'YES',
  0: 'NO',
  false: 'NO',
  FALSE: 'NO',
}

/** A flag in any of its spellings, or an answer that is neither, such as "UNKNOWN". */
export const yesNo = (options?: EmptyOption): RendererKind =>
  label((value) => codeText(`FORMS.${answers[String(value)] ?? value}`), options)

export interface LookUpOptions<Item> extends EmptyOption {
  /** The column's own list unless given. */
  list?: Binding['list']
  /** Paths of the fields that values are compared with, the more important ones first. */
  by?: string[]
  text?: (item: Item) => string | undefined
}

/** Finds items of a list without going through it for every cell. */
function finder(by: string[]) {
  const indexes = new WeakMap<LookUpList, { size: number; items: Map<unknown, ListItem> }>()
  const indexed = (list: readonly ListItem[]) => {
    const entries = by.flatMap((path) => list.map((item) => [getByDotNotation(item, path), item] as const))
    const index = { size: list.length, items: new Map(entries.toReversed()) }
    indexes.set(list, index)
    return index
  }
  return (list: LookUpList, value: string): ListItem | undefined => {
    if (!Array.isArray(list)) return (list as Record<string, ListItem>)[value]
    const known = indexes.get(list)
    return (known?.size === list.length ? known : indexed(list)).items.get(value)
  }
}

/** What a list says of the id that the value is. */
export function lookUp<Item extends ListItem = ListItem>(
  options: LookUpOptions<Item> = {},
): RendererKind<string> {
  const { by = ['_id'], text = (item: Item) => item.name, empty = '' } = options
  const find = finder(by)
  return (value, _type, _row, binding) => {
    const source = options.list ?? binding.list
    const list = typeof source === 'function' ? source() : source
    const item = value && list && find(list, value)
    return (item && text(item as Item)) || empty
  }
}
