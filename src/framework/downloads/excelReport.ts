/*
 * Measures a list's spreadsheet on the server before anyone requests it, and resolves to true only
 * when the whole can be made at once. The size check and the partial downloads share one body and
 * one set of parameters, so what is measured is also what is fetched. A list that is too large
 * ends in a dialog with date ranges, or in a plain message when the server proposes none.
 */
import { post } from '@/core/records/requests'
import { inform, openDialog } from '@/ui/dialogs/dialogs'
import { findText, t } from '@/ui/translate'
import { type DateRangeChunk, rangeOf, timeOf } from './dateRange'
import { fetchFile, type ServerFailure, tellFailure } from './fetchFile'
import { checkBody, type ExportedList } from './queries'
import { withoutEnding } from './saveDownloadedFile'

interface ExcelSizeCheck extends ServerFailure {
  withinLimit?: boolean
  limit?: number
  /** "PHOTO" when there are too many photos; otherwise there are too many records. */
  limitType?: string
  totalCount?: number
  totalPhotoCount?: number
  dateRangeChunks?: DateRangeChunk[]
  message?: string
}

export interface ExcelReport extends ExportedList {
  withPhoto?: boolean
  fileName?: string
}

/** What a type's detailed spreadsheet is called. */
export const reportName = (path: string): string | undefined =>
  findText(`BACKEND.REPORTS.FILENAME.DETAILED_EXCEL.${path.split('/').at(-1)!.toUpperCase()}`)

function limitText({ limitType, limit, totalCount, totalPhotoCount }: ExcelSizeCheck): string {
  return limitType === 'PHOTO'
    ? t('EXCEL_REPORT.DATE_RANGE_SPLIT.PHOTO_INFO', { total: totalPhotoCount, limit })
    : t('EXCEL_REPORT.DATE_RANGE_SPLIT.INFO', { total: totalCount, limit })
}

/**
 * Whether the server can make the report in one piece. If it can't, the user is told so, and offered the
 * report in parts.
 */
export async function checkExcelReport(report: ExcelReport): Promise<boolean> {
  const { path, withPhoto, fileName = reportName(path) ?? 'document' } = report
  const body = checkBody(report)
  const params = withPhoto ? { withPhoto } : {}
  const address = `${path}/excel-report`

  // The part's dates are spread last, so they replace creation dates that the list's own query
  // had. The ending is cut off first because saving adds it again: "Report.xlsx" must not become
  // "Report.xlsx-<range>.xlsx".
  const downloadPart = (part: DateRangeChunk): Promise<void> => {
    const range = { creationDateFrom: timeOf(part.from), creationDateTo: timeOf(part.to) }
    return fetchFile({
      method: 'POST',
      segments: address.split('/'),
      params,
      data: { ...body, entityQuery: { ...body.entityQuery, ...range } },
      format: 'excel',
      fileName: `${withoutEnding(fileName, '.xlsx')}-${rangeOf(part, 'DD.MM.YYYY', '_')}`,
    })
  }

  const check = await post<ExcelSizeCheck>(`${address}/check-size`, { params, data: body }).catch(() => null)
  if (!check) return false
  // Must come before the limit is read: a failure sent as "200" may lack `withinLimit`, and would
  // then pass as a report that fits.
  if (tellFailure(check)) return false
  const { withinLimit, dateRangeChunks: parts, message } = check
  // Only an explicit false means too large; a missing value lets the download go on.
  if (withinLimit !== false) return true
  if (parts?.length) {
    const { default: DateRangeSplit } = await import('./DateRangeSplit.vue')
    // Not awaited, so the caller gets its false while the dialog is still open.
    void openDialog(DateRangeSplit, { text: limitText(check), parts, withPhoto, downloadPart })
  } else {
    void inform({ message: message || limitText(check) })
  }
  return false
}
