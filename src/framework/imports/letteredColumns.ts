import { t } from '@/ui/translate'
import { type ExcelImportField, sentField } from './excelImportField'
import { columnOf } from './workbook/cells'

/** The settings of an import whose columns the user names by their letters. */
export interface ExcelConf {
  /** Counted from 0. */
  sheets: number[]
  /** Counted from 1, as in the sheet. */
  dataStartIndex: number
  /** -1 for all rows. */
  dataEndIndex: number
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

/** As the server reads them: rows and columns are counted from 0. */
export const sentConf = (conf: ExcelConf) => ({
  ...conf,
  dataStartIndex: conf.dataStartIndex - 1,
  wholeListOfEntities: true,
  fields: usedFields(conf).map((field) => sentField(field, columnOf(field.index!))),
})
