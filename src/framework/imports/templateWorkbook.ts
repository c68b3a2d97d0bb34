/*
 * Builds an .xlsx file from the fields of an import and hands it to the user. The first sheet has
 * only the headings to fill in below, the second a row of notes for each field.
 */
import { saveFile } from '@/ui/files/saveFile'
import { t } from '@/ui/translate'
import { type ExcelImportField, isRequired, mappingsOf } from './excelImportField'

const widest = 60
/**
 * The longest text plus 3, up to the limit: "Ad *" gives 7, a text of 80 characters 60.
 */
const wide = (texts: readonly string[]) => ({
  width: Math.min(widest, Math.max(...texts.map((text) => text.length)) + 3),
})

/** A workbook to fill in: one sheet with the headings, one that explains them. */
export async function saveTemplate(title: string, fields: readonly ExcelImportField[]): Promise<void> {
  // Loaded only once a template is asked for.
  const { default: writeSheet } = await import('write-excel-file/universal')
  const bold = (value: string) => ({ value, fontWeight: 'bold' as const })
  // The asterisk does no harm when the file comes back, as headings are compared by letters and
  // digits alone.
  const headings = fields.map((field) => t(field.name) + (isRequired(field) ? ' *' : ''))
  const notes = fields.map((field) => [
    t(field.name),
    t(isRequired(field) ? 'EXCEL_IMPORT.NEEDED' : 'EXCEL_IMPORT.OPTIONAL'),
    field.description ? t(field.description) : '',
    mappingsOf(field)
      .filter(({ hidden }) => !hidden)
      .map(({ value }) => value)
      .join('; '),
  ])
  // Must keep the order of the cells in each note, since column widths pair them by position.
  const noteHeadings = [
    'EXCEL_IMPORT.FIELD',
    'EXCEL_IMPORT.NEEDED',
    'FORMS.DESCRIPTION',
    'EXCEL_IMPORT.VALUES',
  ].map((key) => t(key))
  const file = await writeSheet([
    {
      sheet: t('EXCEL_IMPORT.RECORDS'),
      data: [headings.map(bold)],
      columns: headings.map((heading) => wide([heading])),
      stickyRowsCount: 1,
    },
    {
      sheet: t('EXCEL_IMPORT.NOTES'),
      data: [noteHeadings.map(bold), ...notes],
      columns: noteHeadings.map((heading, place) => wide([heading, ...notes.map((row) => row[place]!)])),
      stickyRowsCount: 1,
    },
  ]).toBlob()
  saveFile(new File([file], `${title}.xlsx`, { type: file.type }))
}
