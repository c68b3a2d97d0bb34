import { t } from '@/ui/translate'

/** Something in the sheet that the server could not use. */
export interface ImportFault {
  _class?: string
  sheetName?: string
  /** Counted from 0; a fault of the whole row has none. */
  cellIndex?: number | null
  cellLetter?: string | null
  /** As the sheet numbers it. */
  rowIndex?: number
  message?: string
}

const presented = ['.UserPresentedExcelImportCellException', '.UserPresentedExcelImportRowException']

/** The faults that are worded for users, and one general message for all others. */
export function presentedFaults(errors?: readonly ImportFault[] | null): ImportFault[] {
  const shown = (errors ?? []).filter(({ _class = '' }) => presented.includes(_class))
  const hasOthers = shown.length < (errors?.length ?? 0)
  return hasOthers ? [...shown, { message: t('EXCEL_IMPORT.OTHER_FAULTS') }] : shown
}
