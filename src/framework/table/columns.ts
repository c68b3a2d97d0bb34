import type { ModuleCondition, RightCondition } from '@/catalog'
import { viewer } from '@/core/session/viewer'
import type { ButtonStyle } from '@/ui/dialogs/dialogs'
import {
  type Binding,
  type Cell,
  type KindName,
  type RenderType,
  rendererService,
} from '../renderers/rendererService'

/** For whom something of a table is there at all. */
export interface Condition {
  /** Ids of modules, joined as in menu entries. */
  module?: ModuleCondition
  /** Ids of rights, joined likewise. */
  permission?: RightCondition
}

export const isGranted = ({ module, permission }: Condition): boolean =>
  (!module || !!viewer()?.isModuleEnabled(module)) && (!permission || !!viewer()?.hasPermissions(permission))

/** Where a phone, which shows a row as a short card, puts a value. */
export type CardPlace = 'title' | 'text' | 'start' | 'end'

export interface ColumnOptions extends Condition, Binding {
  /** Shown only while this holds: `() => !deviceDetectorService.isPhone`. */
  when?: () => boolean
  /** True: in exports even while it is hidden. False: never in exports. */
  exported?: boolean
  /** Never shown, but in exports. */
  exportOnly?: boolean
  sortable?: false
  /** The table opens in the order of this column. */
  order?: 'asc' | 'desc'
  /** Ordered by the number within the text, as in "12 days". */
  byNumber?: boolean
  /** Aligned to the right. By default true for the renderer kinds of numbers and for cells that are numbers. */
  numeric?: boolean
  /** As "120px"; a column that wraps gets no narrower. */
  width?: string
  /** Its short cells may break too where room is scarce, as those of records do by themselves. */
  wraps?: boolean
  /** Its cells have all their lines, also in rows of records: what they say stands nowhere else. */
  whole?: boolean
  /** Stays in place while the table is scrolled sideways. */
  fixed?: boolean
  /** Waits at the table's far edge while its own place is out of sight; for one column of a table. */
  keptInSight?: boolean
  /** A heading above this column and its neighbours that have the same. */
  group?: string
  /** While a table's columns have no place but the title's, its cards show all others with their titles. */
  card?: CardPlace
  /** Its title stands before the value at the start or end of a card too. */
  titledOnCard?: boolean
  /** The host draws the cells, in the table's slot of this name. */
  slot?: string
}

export interface ValueColumn<Row extends object> extends ColumnOptions {
  title: string
  path: string
  value(row: Row): unknown
  cell(row: Row, type: RenderType): Cell
}

export interface RowActionOptions<Row extends object> extends Condition {
  /** The rows that have the button; all unless given. */
  when?: (row: Row) => boolean
  style?: ButtonStyle
  testId?: string
}

export interface ActionColumn<Row extends object> extends RowActionOptions<Row> {
  label: string
  /** While its promise is open the button can't be pressed again. */
  action(row: Row): unknown
}

export type Column<Row extends object> = ValueColumn<Row> | ActionColumn<Row>

/** Paths are checked as far as the type of the rows is known. */
type Path<Row> = [keyof Row] extends [never]
  ? string
  : (keyof Row & string) | `${keyof Row & string}.${string}`

type Fields = Record<string, unknown>

/** Reads a path without taking it apart for every row. */
function readerOf(path: string): (row: object) => unknown {
  const [first = '', ...others] = path.split('.')
  if (!others.length) return (row) => (row as Fields)[first]
  return (row) => others.reduce((value, name) => (value as Fields)?.[name], (row as Fields)[first])
}

const numericKinds: ReadonlySet<unknown> = new Set<KindName>([
  'INTEGER',
  'INTEGER_NULLABLE',
  'PERCENTAGE',
  'TL',
  'AGE',
  'DURATION',
  'DATEDIFF_WORKINGHOURS',
  'DATEDIFF_START_END_TIME',
])

/**
 * A column that shows what stands at a path of each row ("employeeRef.name"); "_id" is for kinds that show
 * the whole row. The renderer is the name of a kind or a function of the host.
 *
 * @example column<Zone>('ZONE.TYPE_OF', 'zoneType', 'ZONE_TYPE', { card: 'text' })
 */
export function column<Row extends object, Value = unknown>(
  title: string,
  path: Path<NoInfer<Row>>,
  renderer: KindName | ((value: Value, type: RenderType, row: Row) => Cell),
  options: ColumnOptions = {},
): ValueColumn<Row> {
  const render = typeof renderer === 'string' ? rendererService.Renderer(renderer, options) : renderer
  const value = readerOf(path)
  const numeric = options.numeric ?? (options.byNumber || numericKinds.has(renderer) || undefined)
  return {
    ...options,
    numeric,
    title,
    path,
    value,
    cell: (row, type) => render(value(row) as Value, type, row),
  }
}

/** A new record whose date was left out would stand on the last page otherwise: it is ordered by its creation. */
export const orElseByCreation = <Row extends { creationDate?: number }>(
  date: ValueColumn<Row>,
): ValueColumn<Row> => ({
  ...date,
  cell: (row, type) =>
    type === 'sort' ? date.cell(row, type) || (row.creationDate ?? '') : date.cell(row, type),
})

/**
 * A button in every row; those of one table stand together in its last column.
 *
 * @example rowAction<Zone>('ACTIONS.DELETE', remove, { style: 'danger' })
 */
export const rowAction = <Row extends object>(
  label: string,
  action: (row: Row) => unknown,
  options: RowActionOptions<Row> = {},
): ActionColumn<Row> => ({ ...options, label, action })

export const isValueColumn = <Row extends object>(column: Column<Row>): column is ValueColumn<Row> =>
  'cell' in column

export const isShown = ({ exportOnly, when }: ColumnOptions): boolean => !exportOnly && (!when || when())

/** With `hiddenToo`, columns that don't say anything else are exported while they are hidden. */
export const isExported = (column: ColumnOptions, hiddenToo = false): boolean =>
  column.exported ?? (column.exportOnly || hiddenToo || isShown(column))

/** Whether a column is aligned to the right while it shows these rows. */
export function isNumeric<Row extends object>(column: ValueColumn<Row>, rows: readonly Row[]): boolean {
  if (column.numeric !== undefined || column.slot) return !!column.numeric
  const first = rows.find((row) => (column.value(row) ?? '') !== '')
  return !!first && typeof column.cell(first, 'display') === 'number'
}

/** The column that says which record a row is. */
export const titleOf = <Row extends object>(columns: readonly ValueColumn<Row>[]) =>
  columns.find(({ card }) => card === 'title') ?? columns.find(({ path }) => path === '_id') ?? columns[0]
