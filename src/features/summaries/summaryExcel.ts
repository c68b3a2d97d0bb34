/*
 * Builds a header button that asks the server for a spreadsheet of the listed records. Both
 * arguments are functions, so the list is read when the button is checked or clicked, not when it
 * is built.
 */
import type { ExportedList } from '@/framework/downloads/queries'
import type { HeaderButton } from '@/framework/table/headerButtons'
import { t } from '@/ui/translate'
import type { AlertSummary } from './summary'

/** The server's spreadsheet of the records behind summaries; yes/no findings have none. */
export const summaryExcel = (
  first: () => AlertSummary | undefined,
  listed: (foundIds?: string[]) => Pick<ExportedList, 'listQuery' | 'foundIds'>,
): HeaderButton => ({
  label: 'ACTIONS.DETAILED_EXCEL',
  icon: 'fa-file-excel',
  testId: 'detailed-excel-button',
  exports: true,
  // The first summary speaks for the whole list; without one, or without its class, this is false.
  when: () => !!first()?._class?.includes('CompanyRelatedEntitySummary'),
  async click(foundIds) {
    const { downloadService } = await import('@/framework/downloads/downloadService')
    await downloadService.downloadQueriedItemsWithPost({
      ...listed(foundIds),
      path: 'summary',
      subPath: 'excel-report',
      format: 'excel',
      fileName: t('BACKEND.REPORTS.FILENAME.DETAILED_EXCEL.SUMMARY'),
    })
  },
})
