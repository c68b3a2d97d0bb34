import { type ExcelImportField, type RowRange, sentSettings } from '@/framework/imports/excelImportField'
import { columnOf } from '@/framework/imports/workbook/cells'
import { t } from '@/ui/translate'

/** The settings of an import whose columns the user names by their letters. */
export interface ExcelConf extends RowRange {
  /** Counted from 0. */
  sheets: number[]
  fields: ExcelImportField[]
}

const usedFields = ({ fields }: ExcelConf) => fields.filter(({ disabled, hidden }) => !disabled && !hidden)

export const isFieldValid = ({ disabled, index }: ExcelImportField): boolean =>
  !!disabled || /^[A-Z]{1,2}$/i.test(index ?? '')

/**
 * Says what keeps a file from being sent with these settings, if anything.
 *
 * @example confError.value = confProblem(excelConf)
 */
export function confProblem(conf: ExcelConf): string | undefined {
  const fields = usedFields(conf)
  const invalid = fields.find((field) => !isFieldValid(field))
  if (invalid) return t('EXCEL_IMPORT.INVALID_FIELD', { name: t(invalid.name) })
  const columns = new Set(fields.map(({ index }) => columnOf(index!)))
  return columns.size < fields.length ? t('IMPORT.SAME_SEQUENCE_NUMBERS') : undefined
}

export const sentConf = (conf: ExcelConf) =>
  sentSettings(conf, usedFields(conf), ({ index }) => columnOf(index!))
