import type { ListFilter } from '@/framework/lists/listQuery'
import { clock } from '@/ui/clock'

/** The filter that the lists of scans and reports open with. */
export const ofLast30Days = (): ListFilter => ({
  chart: 'REPORT.GENERAL.DATE',
  name: 'REPORT.GENERAL.LAST_30_DAYS',
  query: { creationDateFrom: clock.now() - 30 * 86_400_000 },
})
