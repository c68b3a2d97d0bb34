import type { ListPage } from '@/framework/lists/useListPage'
import type { Condition } from '@/framework/table/columns'
import type { HeaderButton } from '@/framework/table/headerButtons'

interface ExcelOptions extends Condition {
  /** Offers the sheet with the records' photos too. */
  photos?: boolean
  /** The type's own name for its sheet unless given. */
  fileName?: string
}

/** Exports the server's own spreadsheet of a list, which tells more of the records than the table. */
export function detailedExcel<Row extends object>(
  list: Pick<ListPage<Row>, 'list' | 'options' | 'getQueryParams'>,
  { photos, fileName, ...condition }: ExcelOptions = {},
): HeaderButton[] {
  const common = { ...condition, exports: true, when: () => !!list.list?.length }
  const download = (withPhoto: boolean) => async (foundIds?: string[]) => {
    const { downloadService } = await import('./downloadService')
    const { entityPath: path = '' } = list.options
    const listQuery = list.getQueryParams()
    await downloadService.downloadExcelReport({ path, withPhoto, fileName, listQuery, foundIds })
  }
  const plain = { label: 'ACTIONS.DETAILED_EXCEL', icon: 'fa-file-excel', testId: 'detailed-excel-button' }
  const withPhotos = {
    label: 'ACTIONS.DETAILED_EXCEL_WITH_PHOTO',
    icon: 'fa-file-image',
    testId: 'detailed-excel-with-photo-button',
  }
  return [
    { ...common, ...plain, click: download(false) },
    ...(photos ? [{ ...common, ...withPhotos, click: download(true) }] : []),
  ]
}
