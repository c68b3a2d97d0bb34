import { laterThan } from '@/framework/lists/dateFilters'
import type { ListFilter } from '@/framework/lists/listQuery'
import { clock } from '@/ui/clock'
import { t } from '@/ui/translate'
import type { MetricSpec } from './metric'

const chart = 'METRIC.FILTER_NAME'

export const isMetricFilter = (filter: ListFilter): boolean => filter.chart === chart

export const metricFilter = (specs: readonly MetricSpec[]): ListFilter => ({
  chart,
  name: 'METRIC.CHOSEN',
  query: { specIds: specs.map(({ _id }) => _id) },
})

/** This year; in January, which has no figures yet, the whole year before. */
export function yearFilter(): ListFilter {
  const now = new Date(clock.now())
  const year = now.getFullYear()
  // The server takes the bounds of this one as texts.
  const startOf = (year: number, month: number, day: number) => new Date(year, month, day).toISOString()
  if (now.getMonth() > 0)
    return { ...laterThan('thisYear', 'validOnDate'), query: { validOnDateFrom: startOf(year, 0, 1) } }
  const last = year - 1
  const [first, end] = [t('DIRECTIVE.CRON.MONTHS.1'), t('DIRECTIVE.CRON.MONTHS.12')]
  return {
    chart: 'LIST.GENERAL.DATE',
    name: `1 ${first} ${last} - 31 ${end} ${last}`,
    query: { validOnDateFrom: startOf(last, 0, 1), validOnDateTo: startOf(last, 11, 31) },
  }
}

/** The metrics whose codes stand in the names of a report's charts. */
export function specsInReports(names: readonly string[], specs: readonly MetricSpec[]): MetricSpec[] {
  const found = names.flatMap((name) => specs.filter(({ _id }) => name.includes(_id)))
  return [...new Set(found)]
}
