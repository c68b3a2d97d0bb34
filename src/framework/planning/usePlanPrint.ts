import { reactive, ref, watch } from 'vue'
import { withParams } from '@/framework/documents/print/reportFile'
import { clock } from '@/ui/clock'
import { thisYear } from './planChoice'

export interface PlanPrint {
  /** As in "2026". */
  year: string
  dateOfPreparation: number | null | undefined
  /** Empty while there is nothing to print. */
  readonly location: string
}

/**
 * The printed plan of a year, with its date of preparation: today, then the first day of each year that the
 * user changes to, until another one is entered.
 *
 * @example const print = usePlanPrint((year) => reportAddress('training/training-table/pdf', companyId, year))
 */
export function usePlanPrint(address: (year: string) => string, year = thisYear()): PlanPrint {
  const prepared = ref(clock.now())
  const print = reactive({
    year,
    dateOfPreparation: prepared.value as number | null | undefined,
    get location(): string {
      const location = address(print.year)
      return location && withParams(location, { dateOfPreparation: String(prepared.value) })
    },
  })
  watch(
    () => print.year,
    (chosen) => (print.dateOfPreparation = new Date(Number(chosen), 0, 1).getTime()),
    { flush: 'sync' },
  )
  watch(
    () => print.dateOfPreparation,
    // An emptied date changes nothing.
    (date) => (prepared.value = date ?? prepared.value),
    { flush: 'sync' },
  )
  return print
}
