import type { ListQuery } from '@/framework/downloads/queries'
import { confirm, createButton, go, type HeaderButton, t } from '@/framework/listScreen'
import { type Risk, scoringClassesOf } from './risk'

interface ListedRisks {
  rows(): readonly Risk[]
  /** Selects the same risks on the server. */
  query(): ListQuery
  print(): unknown
  /** Of the spreadsheet; "risk" unless given. */
  excelPath?: string
  /** For a new risk; without a company its page asks for one. */
  companyId?: string
  entityReferences?: object
}

async function downloadExcel({ rows, query, excelPath }: ListedRisks, withPhoto: boolean): Promise<void> {
  const { downloadService } = await import('@/framework/downloads/downloadService')
  const listQuery = query()
  if (!(await downloadService.checkExcelReport({ path: 'risk', listQuery, withPhoto }))) return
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
    query: { withPhoto },
  })
}

export function riskButtons(listed: ListedRisks): HeaderButton[] {
  const { companyId, entityReferences } = listed
  const company = companyId ? { companyId } : {}
  const when = () => listed.rows().length > 0
  return [
    {
      label: 'ACTIONS.DETAILED_EXCEL',
      icon: 'fa-file-excel',
      testId: 'detailed-excel-button',
      exports: true,
      when,
      click: () => downloadExcel(listed, false),
    },
    {
      label: 'ACTIONS.DETAILED_EXCEL_WITH_PHOTO',
      icon: 'fa-file-image',
      testId: 'detailed-excel-with-photo-button',
      exports: true,
      when,
      click: () => downloadExcel(listed, true),
    },
    { label: 'ACTIONS.REPORT', icon: 'fa-print', when, click: listed.print },
    {
      label: 'RISK.ACTIONS.BATCH',
      icon: 'fa-file-import',
      permission: 'UI_GENERAL_CREATE',
      testId: 'import-button',
      click: () => go('company.risk-import', company),
    },
    createButton({
      label: 'RISK.ACTIONS.NEW',
      permission: 'UI_GENERAL_CREATE',
      click: () => go('company.new-risk', { ...company, ...(entityReferences && { entityReferences }) }),
    }),
  ]
}
