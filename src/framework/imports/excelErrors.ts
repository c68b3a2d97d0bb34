import type { ImportFault } from './useImport'

/** A fault of a sheet, as it is listed. */
export interface ExcelError {
  sheet?: string
  cell?: number | null
  cellName?: string | null
  row?: number
  message?: string
}

const presented = ['.UserPresentedExcelImportCellException', '.UserPresentedExcelImportRowException']

/** Those of a trial run's errors that are meant for the user. */
export const excelErrorsOf = (errors: readonly ImportFault[] = []): ExcelError[] =>
  errors
    .filter(({ _class = '' }) => presented.includes(_class))
    .map(({ sheetName, cellIndex, cellLetter, rowIndex, message }) => ({
      sheet: sheetName,
      cell: cellIndex,
      cellName: cellLetter,
      row: rowIndex,
      message,
    }))
