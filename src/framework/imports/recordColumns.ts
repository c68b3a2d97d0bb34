import { builtInKinds } from '../fields/builtInKinds'
import { addedKind, type FieldKind, type SettingsOf } from '../fields/fieldKinds'
import { getByDotNotation } from '../objectPath'
import { column, type ValueColumn } from '../table/columns'

/** A column of the records that a trial run found. */
export interface RecordColumn<Row extends object> extends ValueColumn<Row> {
  /** Its cells can be changed before the records are stored. */
  edit?: { kind: FieldKind; settings: object; settingsFor?(row: Row): object }
  /** The record should not be stored so. */
  isMissing?(row: Row): boolean
}

interface Needs<Row, Settings> {
  required?: boolean
  /** In place of an empty value. */
  isMissing?(row: Row): boolean
  /** Settings that depend on the record. */
  settingsFor?(row: Row): Partial<Settings>
}

const isEmpty = (value: unknown) =>
  value === undefined || value === null || value === '' || (Array.isArray(value) && !value.length)

const definitionOf = (kind: FieldKind) => addedKind(kind) ?? builtInKinds[kind]

/** Fetches the inputs of all cells, so that a pressed one takes what is typed at once. */
export function loadInputs(columns: readonly RecordColumn<object>[]): void {
  for (const { edit } of columns) {
    const input = edit && definitionOf(edit.kind)?.input
    // A failure is told where the input is needed.
    if (typeof input === 'function') (input as () => Promise<unknown>)().catch(() => {})
  }
}

/** A column whose cells are edited as form fields of this kind are. */
export function editable<Row extends object, Kind extends FieldKind = FieldKind>(
  title: string,
  path: string,
  kind: Kind,
  options: SettingsOf<Kind> & Needs<Row, SettingsOf<Kind>> = {} as SettingsOf<Kind>,
): RecordColumn<Row> {
  const { required, isMissing, settingsFor, ...settings } = options
  const show = definitionOf(kind)?.show
  const shown = column<Row>(title, path as never, (value, type) => {
    if (type === 'sort' || isEmpty(value)) return value as string
    return show ? show(value as never, settings as never) : String(value)
  })
  return {
    ...shown,
    slot: path,
    edit: { kind, settings, settingsFor },
    isMissing: isMissing ?? (required ? (row) => isEmpty(getByDotNotation(row, path)) : undefined),
  }
}

export function write(row: object, path: string, value: unknown): void {
  const names = path.split('.')
  const last = names.pop()!
  const owner = names.reduce(
    (inner, name, place) =>
      (inner[name] ??= /^\d+$/.test(names[place + 1] ?? last) ? [] : {}) as Record<string, unknown>,
    row as Record<string, unknown>,
  )
  owner[last] = value
}
