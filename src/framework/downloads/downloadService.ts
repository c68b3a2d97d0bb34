import type { RecordAddress } from '@/catalog'
import { isRecord } from '@/core/http/calls'
import { post } from '@/core/records/requests'
import type { ReportQuery } from '@/core/records/types'
import { fromBase64 } from '@/core/crypto/base64'
import { t } from '@/ui/translate'
import { checkExcelReport, type ExcelReport, reportName } from './excelReport'
import { fetchFile, tellNothingFound } from './fetchFile'
import { resolveDownloadFileType } from './fileTypes'
import { exportBody, type ExportedList, whole } from './queries'
import { saveDownloadedFile } from './saveDownloadedFile'

interface Download extends ExportedList {
  /** The server's report, such as "excel-report" or "list-pdf/OSHA300". */
  subPath?: string
  /** A key of the file types, such as "excel". */
  format?: string
  fileName?: string
  /** Opens the file instead of saving it; `query` alone says what is in it. */
  view?: boolean
  /** Doesn't ask first whether there is anything to export. */
  skipCheck?: boolean
}

/** What a query may say in the address. */
const plainFields = (query: object = {}): object =>
  Object.fromEntries(Object.entries(query).filter(([, value]) => !Array.isArray(value) && !isRecord(value)))

async function hasAnyQueriedItemsToDownload(path: string, body: ReportQuery): Promise<boolean> {
  const address = `${path}/has-any-queried-items-to-download`
  return (await post<{ value: boolean }>(address, { data: body.entityQuery ?? body })).value
}

/** Saves what the server makes of a list, or opens it. Rejects when a request fails. */
async function downloadQueriedItemsWithPost(download: Download): Promise<void> {
  const { path, subPath, query, format, fileName, view, skipCheck } = download
  const segments = [path, subPath].filter(Boolean).join('/').split('/')
  const file = { segments, format, fileName, defaultName: reportName(path), view }
  if (view) return fetchFile({ ...file, method: 'GET', params: query })
  const data = exportBody(download)
  if (!skipCheck && !(await hasAnyQueriedItemsToDownload(path, data))) return tellNothingFound()
  return fetchFile({ ...file, method: 'POST', params: plainFields(query), data })
}

export interface ViewedFile {
  /** A stored document's id, or a file in Base64. */
  document: string
  isBase64?: boolean
  /** Set where the document belongs to a page opened by a token. */
  tokenId?: string
  mimeType?: string
  extension?: string
  fileName?: string
}

export const downloadService = {
  hasAnyQueriedItemsToDownload,
  downloadQueriedItemsWithPost,
  downloadQueriedItemsAsPdf: (list: Omit<Download, 'format'>): Promise<void> =>
    downloadQueriedItemsWithPost({ subPath: 'pdf-report', ...list, format: 'pdf' }),
  viewQueriedItemsAsPdf: (list: Omit<Download, 'format'>): Promise<void> =>
    downloadQueriedItemsWithPost({ ...list, format: 'pdf', view: true }),

  checkExcelReport,
  /** The server's own spreadsheet of a list, in parts when it is too large. */
  async downloadExcelReport({ withPhoto = false, ...list }: Omit<ExcelReport, 'query'>): Promise<void> {
    if (!(await checkExcelReport({ ...list, withPhoto }))) return
    const report = { subPath: 'excel-report', format: 'excel', query: { withPhoto } }
    await downloadQueriedItemsWithPost({ ...list, ...report })
  },

  /** Labels with the QR codes of the listed records; the user says on which sheets. */
  async downloadQrCodeList(
    path: RecordAddress,
    list: Pick<ExportedList, 'listQuery' | 'foundIds'> = {},
    presetCode?: string,
  ): Promise<void> {
    const { qrLabelSheetChooser } = await import('./qrLabelSheetChooser')
    await qrLabelSheetChooser(path, presetCode, (query) =>
      downloadQueriedItemsWithPost({
        ...list,
        path,
        subPath: 'pdf/qr-code-list',
        query,
        format: 'pdf',
        fileName: t('BACKEND.REPORTS.FILENAME.QR_LIST'),
      }),
    )
  },

  /** Opens a document in the way of the device. */
  async viewDocument(file: ViewedFile): Promise<void> {
    const { document, isBase64, tokenId, mimeType, extension: format, fileName } = file
    if (isBase64) {
      const bytes = fromBase64(document)
      const type = resolveDownloadFileType({ format, fileName, defaultName: 'view', bytes })
      return saveDownloadedFile({ ...type, mimeType: mimeType ?? type.mimeType, bytes, view: true })
    }
    const segments = tokenId
      ? ['tokened-content', tokenId, 'managed-resource', 'data', document]
      : ['resource', 'binary-resource', document]
    const params = { ...whole, entityQuery: whole }
    return fetchFile({ method: 'GET', segments, params, format, fileName, view: true })
  },
}
