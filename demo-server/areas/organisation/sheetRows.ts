/*
 * Turns the rows of an uploaded sheet into objects keyed by field name, with the caller's
 * `readCell` and `mayBeEmpty` supplying the rules for each column. Sound rows, faulty rows and
 * error entries are returned apart. The small helpers compare texts in folded form and find users
 * by what a cell says.
 */
import { type CellValue, isEmptyCell } from '../../../src/framework/imports/workbook/cells.ts'
import { fold } from '../../../src/ui/fold.ts'
import type { User } from '../../context.ts'
import type { Records } from '../../records/records.ts'
import { cellError, type Column, Fault, type uploadedSheet } from '../general/imports.ts'

type Fields = Record<string, unknown>

/**
 * `row` holds only the fields of columns already read, so a cell may depend on columns earlier in
 * `conf.fields`. A `Fault` thrown here becomes an error entry for the cell.
 */
export type ReadCell = (value: CellValue, column: Column, row: Fields) => unknown

/** The values of each row by field, what is wrong with the cells of others, and what those say all the same. */
export function readRows(
  records: Records,
  { conf, rows, sheetName }: Awaited<ReturnType<typeof uploadedSheet>>,
  mayBeEmpty: (column: Column) => boolean,
  readCell: ReadCell,
) {
  const found: Fields[] = []
  const errors: Fields[] = []
  const faulty: Fields[] = []
  // `dataEndIndex` is inclusive, and a negative one means the last row. With 10 rows, 4 gives an
  // end of 5 and 20 gives 10.
  const end = conf.dataEndIndex < 0 ? rows.length : Math.min(conf.dataEndIndex + 1, rows.length)
  for (let index = conf.dataStartIndex; index < end; index++) {
    const cells = rows[index] ?? []
    // A wholly empty row is skipped before required columns are looked at, so it causes no errors.
    if (cells.every(isEmptyCell)) continue
    const row: Fields = {}
    const before = errors.length
    for (const column of conf.fields) {
      const value = cells[column.index]
      try {
        if (!isEmptyCell(value)) row[column.fieldName] = readCell(value, column, row)
        else if (!mayBeEmpty(column))
          throw new Fault([`${column.name} boş bırakılamaz.`, `${column.name} can't be empty.`])
      } catch (fault) {
        // Anything but a `Fault` ends the whole reading.
        if (!(fault instanceof Fault)) throw fault
        errors.push({ ...cellError(records, fault, index, column.index), sheetName })
      }
    }
    // One bad cell makes the row faulty, but its other cells are still read, so each bad cell gets
    // its own entry.
    const isSound = errors.length === before
    ;(isSound ? found : faulty).push(row)
  }
  return { rows: found, errors, faulty }
}

export const textOf = (value: unknown): string => String(value ?? '').trim()

export const isSameText = (one: unknown, other: unknown): boolean => fold(textOf(one)) === fold(textOf(other))

/**
 * `uniqueName` stands in only when the property is missing, not when it is an empty text.
 */
export const identityOf = (user: User): unknown =>
  (user.properties as { tckimlik?: string } | undefined)?.tckimlik ?? user.uniqueName

/** The user with this identity number or full name. */
export const findUser = (users: User[], text: unknown): User | undefined =>
  users.find((user) => textOf(text) === identityOf(user)) ?? users.find(({ name }) => isSameText(name, text))
