import type { Html } from '@/ui/html'

/** What a value is wanted for: to be shown, searched or ordered. */
export type RenderType = 'display' | 'filter' | 'sort'

/** A text is shown as text. */
export type Cell = Html | string | number | null | undefined

/** Shows a value, such as one cell of a column; `row` is the record that holds it. */
export type CellRenderer = (value: unknown, type: RenderType, row?: object) => Cell

/** Knows the names of records by their ids. */
export interface NameCache {
  get(list: string, id: string): string | null
}

export interface ListItem {
  _id: string
  name?: string
}
export type LookUpList = readonly ListItem[] | Readonly<Record<string, ListItem>>

/** What a column, or whoever else shows a value, tells its renderer. */
export interface Binding {
  /** Where the row has the name of the record that is shown ("employeeRef.name"), or who knows it. */
  nameSource?: string | NameCache
  /** Where the value is looked up; a function when the list arrives later. */
  list?: LookUpList | (() => LookUpList | undefined)
  /** Says also what type of record is linked. */
  withType?: boolean
  /** The labels of the states that a history tells of, such as "taskState". */
  stateLabels?: string
}

/**
 * A way to show values, known by the name that columns use for it. One that answers with the same markup
 * for every type is searched and ordered by its text.
 */
export type RendererKind<Value = unknown, Row = object> = (
  value: Value,
  type: RenderType,
  row: Row,
  binding: Binding & { kind: string },
) => Cell
