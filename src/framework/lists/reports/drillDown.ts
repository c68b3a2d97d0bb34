import { cellText } from '@/framework/charts/chartTable'
import {
  type Aggregate,
  type DrillDown,
  drillDownTo,
  type ListReport,
  reportChart,
} from '@/framework/charts/reportChart'
import { myalert } from '@/ui/messages/myalert'
import { t } from '@/ui/translate'
import type { FilterChoice } from '../listQuery'
import type { ListFilters } from '../useListFilters'

/** The values of a chart that a list can be narrowed to; none where groups of companies are compared. */
function choicesOf(aggregate: Aggregate): FilterChoice[] {
  if (aggregate.value.length !== 1) return []
  const { categories, pointsAt } = reportChart(aggregate)
  return categories.flatMap((category, index) => {
    const { name, query } = drillDownTo(aggregate.name, cellText(category), pointsAt(0, index))
    return query ? [{ name, query }] : []
  })
}

type ReportedList = { report?: ListReport } & Pick<ListFilters, 'addFilter'>

/** Narrows a list to the records behind a value of its report. */
export async function drillDown(list: ReportedList, { chart, name, query }: DrillDown): Promise<void> {
  if (!query) return myalert('pop-error', t('POPUP.FILTER_NOTSUPPORTED'))
  const isRegion = chart === 'REPORT.GENERAL.REGIONS'
  const aggregate = list.report?.aggregates?.find((one) => one.name === chart)
  const options = aggregate && !isRegion ? choicesOf(aggregate) : []
  await list.addFilter({ chart, name, query, options }, { replaceAll: isRegion })
}
