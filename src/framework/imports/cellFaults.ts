/*
 * Finds fault with a cell whose moment lies after now, whether it holds a Date or text.
 */
import { clock } from '@/ui/clock'
import { t } from '@/ui/translate'
import { readDate } from '../fields/dates/typedDates'
import type { CellValue } from './workbook/cells'

/** For the date of something that has happened. */
export function faultOfPastDate(value: CellValue): string | undefined {
  const now = clock.now()
  const moment =
    value instanceof Date ? value.getTime() : readDate(String(value), { withTime: true, last: now })
  // Text that gives no moment passes, as does now itself.
  return moment !== undefined && moment > now ? t('EXCEL_IMPORT.IN_FUTURE') : undefined
}
