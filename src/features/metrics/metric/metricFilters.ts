import { longDate } from '@/core/i18n/dates'
import { laterThan } from '@/framework/lists/dateFilters'
import type { ListFilter } from '@/framework/lists/listQuery'
import { clock } from '@/ui/clock'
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
  if (now.getMonth() > 0) {
    const validOnDateFrom = new Date(year, 0, 1).toISOString()
    return { ...laterThan('thisYear', 'validOnDate'), query: { validOnDateFrom } }
  }
  const [begin, end] = [new Date(year - 1, 0, 1), new Date(year - 1, 11, 31)]
  return {
    chart: 'LIST.GENERAL.DATE',
    name: `${longDate(begin)} - ${longDate(end)}`,
    query: { validOnDateFrom: begin.toISOString(), validOnDateTo: end.toISOString() },
  }
}

/** The metrics whose codes stand in the names of a report's charts. */
export function specsInReports(names: readonly string[], specs: readonly MetricSpec[]): MetricSpec[] {
  const found = names.flatMap((name) => specs.filter(({ _id }) => name.includes(_id)))
  return [...new Set(found)]
}
