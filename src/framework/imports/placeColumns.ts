import { t } from '@/ui/translate'
import { fold } from '@/ui/fold'
import type { ExcelImportField } from './excelImportField'
import { columnOf } from './workbook/cells'

/** Numbers of a sheet's columns by the fields that they fill; null for one that the sheet doesn't have. */
export type Places = Readonly<Record<string, number | null>>

const comparable = (text: string) => fold(text).replace(/[^\p{L}\p{N}]/gu, '')

/** How many of the fields are named by these cells. */
export function countNames(fields: readonly ExcelImportField[], cells: readonly string[]): number {
  const names = new Set(fields.map(({ name }) => comparable(t(name))))
  return cells.filter((cell) => names.has(comparable(cell))).length
}

interface Sheet {
  /** Texts above the columns; empty ones for a sheet without a heading row. */
  headings: readonly string[]
  /** What the user has said. */
  chosen: Places
  /** From the last import of this kind. */
  remembered: Places
  /** The last sheet had the same headings. */
  isAsLastTime?: boolean
}

/**
 * Finds the column of each field: as it was chosen, by its heading, as last time, or else in their order. Where
 * some headings are known, what the other columns hold is anybody's guess, unless it was said last time.
 */
export function placeColumns(
  fields: readonly ExcelImportField[],
  { headings, chosen, remembered, isAsLastTime }: Sheet,
): Places {
  const places: Record<string, number | null> = {}
  const taken = new Set<number>()

  function place(find: (field: ExcelImportField) => number | null | undefined): void {
    for (const field of fields) {
      if (field.fieldName in places) continue
      const column = find(field)
      if (column === undefined || column === -1) continue
      places[field.fieldName] = column
      if (column !== null) taken.add(column)
    }
  }
  const unlessTaken = (column: number | null | undefined) =>
    column !== null && column !== undefined && taken.has(column) ? undefined : column

  place(({ fieldName }) => chosen[fieldName])
  place(({ index }) => (index ? columnOf(index) : undefined))
  const texts = headings.map(comparable)
  place(({ name }) => {
    const wanted = comparable(t(name))
    return texts.findIndex((text, column) => text === wanted && !taken.has(column))
  })
  const isUnknown = !countNames(fields, headings)
  if (isUnknown || isAsLastTime)
    place(({ fieldName }) => {
      const column = remembered[fieldName]
      return column !== null && Number(column) >= headings.length ? undefined : unlessTaken(column)
    })
  if (isUnknown && !isAsLastTime)
    place(({ usualIndex, disabled }) => {
      const column = usualIndex && !disabled ? columnOf(usualIndex) : Infinity
      return column < headings.length ? unlessTaken(column) : undefined
    })
  if (isUnknown && Object.keys(places).every((name) => name in chosen)) {
    const usual = fields.filter(({ disabled }) => !disabled)
    place((field) => {
      const column = usual.indexOf(field)
      return column < headings.length ? unlessTaken(column) : undefined
    })
  }
  place(() => null)
  return places
}
