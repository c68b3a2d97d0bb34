/** A date stands for what the clock on the wall showed; a time of day alone is one of the year 1899. */
export type CellValue = string | number | boolean | Date | undefined

/** By row and column, both counted from 0. */
export type SheetRows = CellValue[][]

export interface CellChange {
  row: number
  column: number
  value: Exclude<CellValue, undefined>
}

/** 0 is "A", 26 is "AA". */
export function lettersOf(column: number): string {
  const last = String.fromCharCode(65 + (column % 26))
  return column < 26 ? last : lettersOf(Math.floor(column / 26) - 1) + last
}

/** Also of a cell's whole name, such as "AB12"; -1 without any letter. */
export const columnOf = (letters: string): number =>
  [...letters.toUpperCase()]
    .filter((letter) => letter >= 'A' && letter <= 'Z')
    .reduce((column, letter) => (column + 1) * 26 + letter.charCodeAt(0) - 65, -1)

export const isEmptyCell = (value: CellValue): boolean =>
  value === undefined || (typeof value === 'string' && !value.trim())
