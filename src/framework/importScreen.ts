/**
 * The one import that the page of a spreadsheet import begins with.
 *
 * @example
 * import { column, editable, type ExcelImportField, useImport } from '@/framework/importScreen'
 */
export * from './anyScreen'
export { forAnotherCompany, nextImports } from '@/catalog/nextImports'
export { faultOfPastDate } from './imports/cellFaults'
export { type ExcelImportField, labelledValues, yesNoValues } from './imports/excelImportField'
export { editable } from './imports/recordColumns'
export { sendRows } from './imports/sentRows'
export { findImported, useImport } from './imports/useImport'
export { objectTrial, useObjectImport } from './imports/useObjectImport'
