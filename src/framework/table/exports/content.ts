import { dayHere, dayOf } from '@/core/days'
import { i18nService } from '@/core/i18n/i18nService'
import { dateFormat, dateWithTime, dayFormat } from '@/framework/formats'
import { showNumber } from '@/core/i18n/numberFormat'
import { readNumber } from '@/framework/fields/inputs/numbers'
import { cellText, readWhole } from '@/framework/renderers/markup'
import { isHtml } from '@/ui/html'
import { t } from '@/ui/translate'
import type { ValueColumn } from '../columns'
import { mapInSlices } from '../slices'

export interface TableContent<Cell = string> {
  title: string
  headings: string[]
  rows: Cell[][]
}

/** What a spreadsheet can calculate with. */
export type TypedCell = string | number | { value: Date; format: string }

/** What a reader sees, and all of it; a picture, which has no text, is exported as what a search finds it by. */
export function textCell<Row extends object>(column: ValueColumn<Row>, row: Row): string {
  const cell = readWhole(() => column.cell(row, 'display'))
  const text = cellText(cell).trim()
  return text || !isHtml(cell) ? text : cellText(column.cell(row, 'filter')).trim()
}

/** Spreadsheets know no time zones: they are given the time that the clock on the wall showed. */
const wallTime = (time: number) => new Date(time - new Date(time).getTimezoneOffset() * 60_000)

/** A figure whose decimals were cut or filled up for the reader. */
function isRounded(text: string, value: number): boolean {
  const [, decimals = ''] = /[.,](\d+)$/.exec(text) ?? []
  return readNumber(text) === Number(value.toFixed(decimals.length))
}

export function typedCell<Row extends object>(column: ValueColumn<Row>, row: Row): TypedCell {
  const text = textCell(column, row)
  const value = column.value(row)
  if (text && typeof value === 'number') {
    if (text === cellText(value) || text === showNumber(value) || isRounded(text, value)) return value
    const { defaultDateFormat, defaultDateTimeFormat } = i18nService
    const begin = { [dateFormat(value)]: dayOf(value), [dayFormat(value)]: dayHere(value) }[text]
    if (begin !== undefined) return { value: wallTime(begin), format: defaultDateFormat }
    if (text === dateWithTime(value)) return { value: wallTime(value), format: defaultDateTimeFormat }
  }
  // A figure that is made of the value, such as an age. What the record has as a text is a code: "00123".
  const cell = column.cell(row, 'display')
  if (typeof cell === 'number') return cell
  return (column.numeric && text !== value ? readNumber(text) : undefined) ?? text
}

export async function readContent<Row extends object, Cell>(
  title: string,
  columns: readonly ValueColumn<Row>[],
  rows: readonly Row[],
  read: (column: ValueColumn<Row>, row: Row) => Cell,
): Promise<TableContent<Cell>> {
  const cells = await mapInSlices(rows, (row) => columns.map((column) => read(column, row)))
  return { title, headings: columns.map((column) => t(column.title)), rows: cells }
}
