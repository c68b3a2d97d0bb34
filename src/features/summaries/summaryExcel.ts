import type { ListQuery } from '@/framework/downloads/queries'
import type { HeaderButton } from '@/framework/table/headerButtons'
import { t } from '@/ui/translate'
import type { AlertSummary } from './summary'

/** The server's spreadsheet of the records behind summaries; yes/no findings have none. */
export const summaryExcel = (
  first: () => AlertSummary | undefined,
  listQuery: () => ListQuery,
): HeaderButton => ({
  label: 'ACTIONS.DETAILED_EXCEL',
  icon: 'fa-file-excel',
  testId: 'detailed-excel-button',
  exports: true,
  when: () => !!first()?._class?.includes('CompanyRelatedEntitySummary'),
  async click() {
    const { downloadService } = await import('@/framework/downloads/downloadService')
    await downloadService.downloadQueriedItemsWithPost({
      path: 'summary',
      subPath: 'excel-report',
      format: 'excel',
      fileName: t('BACKEND.REPORTS.FILENAME.DETAILED_EXCEL.SUMMARY'),
      listQuery: listQuery(),
    })
  },
})
