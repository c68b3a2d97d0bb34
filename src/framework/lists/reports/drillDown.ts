import type { DrillDown } from '@/framework/charts/reportChart'
import { myalert } from '@/ui/messages/myalert'
import { t } from '@/ui/translate'
import type { ListFilter } from '../listQuery'
import type { ListFilters } from '../useListFilters'

/** Narrows a list to the records behind a value of its report. */
export async function drillDown(
  list: Pick<ListFilters, 'addFilter'>,
  { chart, name, query, options = [] }: DrillDown,
): Promise<void> {
  if (!query) return myalert('pop-error', t('POPUP.FILTER_NOTSUPPORTED'))
  // Companies that are filtered come together: with them the chosen one would narrow nothing.
  const replaces = (other: ListFilter) =>
    chart === 'REPORT.GENERAL.REGIONS' || (!!query.companyIds && !!other.query.companyIds)
  await list.addFilter({ chart, name, query, options }, { replaces })
}
