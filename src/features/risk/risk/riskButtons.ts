/*
 * Builds the header buttons of a risk list: two spreadsheet downloads, a report, a batch import
 * and a new risk. The list hands over its rows and query as functions, so each button works with
 * what is listed at that moment. Both downloads share `downloadExcel` and differ only in whether
 * photos are included.
 */
import type { ListQuery } from '@/framework/downloads/queries'
import { confirm, createButton, type HeaderButton, openNewRecord, t } from '@/framework/listScreen'
import { type Risk, scoringClassesOf } from './risk'

interface ListedRisks {
  rows(): readonly Risk[]
  /** Selects the same risks on the server. */
  query(): ListQuery
  print(): unknown
  /** Of the spreadsheet; "risk" unless given. */
  excelPath?: string
  /** For a new risk; that of the page unless given. */
  companyId?: string
  entityReferences?: object
}

async function downloadExcel(
  { rows, query, excelPath }: ListedRisks,
  withPhoto: boolean,
  foundIds?: string[],
): Promise<void> {
  // Loaded on demand, so that showing the list doesn't need the download code.
  const { downloadService } = await import('@/framework/downloads/downloadService')
  // Asked for once, so that the check and the download get the same query even if the list changes
  // while the question is open.
  const listQuery = query()
  if (!(await downloadService.checkExcelReport({ path: 'risk', listQuery, foundIds, withPhoto }))) return
  // Rows of one method, or of none, are downloaded without a question. With two, such as Matrix
  // and FineKinney, the user has to agree first. Rows without a method don't count as another one.
  const isWanted =
    scoringClassesOf(rows()).length < 2 ||
    (await confirm({
      title: t('RISK.MULTIPLE_METHODS_TITLE'),
      message: t('RISK.MULTIPLE_METHODS_NOTIFICATION'),
      confirmLabel: t('ACTIONS.DOWNLOAD'),
      cancelLabel: t('ACTIONS.CANCEL'),
    }))
  if (!isWanted) return
  await downloadService.downloadQueriedItemsWithPost({
    path: excelPath ?? 'risk',
    subPath: 'excel-report',
    format: 'excel',
    fileName: t('BACKEND.REPORTS.FILENAME.DETAILED_EXCEL.RISK'),
    listQuery,
    foundIds,
    query: { withPhoto },
  })
}

export function riskButtons(listed: ListedRisks): HeaderButton[] {
  // Unlike the rows and the query, these two are read when the buttons are built, so a later
  // change needs a new call.
  const { companyId, entityReferences } = listed
  // Downloads and the report need at least one row. The import and the new risk do without this
  // condition, since they also make sense for an empty list.
  const when = () => listed.rows().length > 0
  return [
    {
      label: 'ACTIONS.DETAILED_EXCEL',
      icon: 'fa-file-excel',
      testId: 'detailed-excel-button',
      exports: true,
      when,
      click: (foundIds) => downloadExcel(listed, false, foundIds),
    },
    {
      label: 'ACTIONS.DETAILED_EXCEL_WITH_PHOTO',
      icon: 'fa-file-image',
      testId: 'detailed-excel-with-photo-button',
      exports: true,
      when,
      click: (foundIds) => downloadExcel(listed, true, foundIds),
    },
    { label: 'ACTIONS.REPORT', icon: 'fa-print', when, click: listed.print },
    {
      label: 'RISK.ACTIONS.BATCH',
      icon: 'fa-file-import',
      permission: 'UI_GENERAL_CREATE',
      testId: 'import-button',
      click: () => openNewRecord('company.risk-import', { companyId }),
    },
    createButton({
      label: 'RISK.ACTIONS.NEW',
      permission: 'UI_GENERAL_CREATE',
      click: () => openNewRecord('company.new-risk', { companyId, entityReferences }),
    }),
  ]
}
