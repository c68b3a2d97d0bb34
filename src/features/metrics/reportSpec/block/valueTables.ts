import type { QueryAnswer } from '@/core/records/types'
import { type Aggregate, figureOf, type ListReport } from '@/framework/charts/reportChart'
import { t } from '@/ui/translate'
import { addTo, byPeriod } from '../../metric/detailRows'
import type { Metric } from '../../metric/metric'
import type { MetricTarget } from '../metricReportSpec'

export type MetricValues = QueryAnswer<Metric> & { report?: ListReport }

const prefix = 'METRIC.NAME.'
export const codeOf = ({ name }: Aggregate): string => name.replace(prefix, '')

const aggregatesOf = ({ report }: MetricValues): Aggregate[] => report?.aggregates ?? []
const aggregateOf = (values: MetricValues, id: string) =>
  aggregatesOf(values).find((aggregate) => codeOf(aggregate) === id)

/** Without a comparison the only group bears the name of the metric. */
const groupName = (name: string) => (name.startsWith(prefix) ? '' : t(name))

export interface ValueRow {
  metric: MetricTarget
  group?: string
  /** Named where there are several. */
  period?: string
  value?: number
}

/** One value for each metric: of all companies together, and of the last month if there are several. */
export const latestValues = (metrics: readonly MetricTarget[], values: MetricValues): ValueRow[] =>
  metrics.map((metric) => {
    const points = aggregateOf(values, metric._id)?.value[0]?.value ?? []
    const last = points.toSorted((one, other) => byPeriod(String(one.name), String(other.name))).at(-1)
    if (!last) return { metric, value: values.list.find(({ specRef }) => specRef?._id === metric._id)?.value }
    return { metric, value: last.value?.value, period: points.length > 1 ? String(last.name) : undefined }
  })

/** One value for each metric, group of companies and month. */
export const comparedValues = (metrics: readonly MetricTarget[], values: MetricValues): ValueRow[] =>
  metrics.flatMap((metric) =>
    (aggregateOf(values, metric._id)?.value ?? []).flatMap(({ name, value: points = [] }) =>
      points.map((point) => ({
        metric,
        group: groupName(name),
        period: points.length > 1 ? String(point.name) : undefined,
        value: point.value?.value,
      })),
    ),
  )

/** At most a year in each, so that paper is wide enough. */
function tablesOf(periods: readonly string[]): string[][] {
  if (periods.length <= 12) return [[...periods]]
  const yearOf = (period: string) => period.slice(-4)
  return [...new Set(periods.map(yearOf))].map((year) => periods.filter((one) => yearOf(one) === year))
}

export interface TimeRow {
  code: string
  /** Missing in the row of all groups together. */
  group?: string
  /** By period. */
  values: ReadonlyMap<string, number>
  /** What is compared with the target: a group counts by what all of them come to. */
  totals: ReadonlyMap<string, number>
  target?: number
}

export interface TimeTables {
  /** The columns of each. */
  periods: string[][]
  rows: TimeRow[]
}

/** Each metric over time: all companies together, then each group that is compared. */
export function timeTables(
  metrics: readonly MetricTarget[],
  values: MetricValues,
  /** Codes of those that have no total. */
  rates: ReadonlySet<string>,
): TimeTables {
  const aggregates = aggregatesOf(values).toSorted((one, other) =>
    codeOf(one).toLowerCase() < codeOf(other).toLowerCase() ? -1 : 1,
  )
  const names = aggregates.flatMap(({ value }) =>
    value.flatMap((group) => (group.value ?? []).map(({ name }) => name)),
  )
  const periods = [...new Set(names.map(String))].toSorted(byPeriod)

  const rows = aggregates.flatMap((aggregate): TimeRow[] => {
    const code = codeOf(aggregate)
    const groups = aggregate.value.map(({ name, value = [] }) => ({
      group: groupName(name),
      values: new Map(
        value.flatMap((point) => {
          const figure = figureOf(point)
          return figure === null ? [] : [[String(point.name), Number(figure)]]
        }),
      ),
    }))
    const totals = new Map<string, number>()
    for (const group of groups) for (const [period, value] of group.values) addTo(totals, period, value)
    const common = { code, target: metrics.find(({ _id }) => _id === code)?.target }
    const total = { ...common, values: totals, totals }
    if (groups.length < 2) return [total]
    // Each group's rate stands for itself.
    if (rates.has(code))
      return [
        { code, values: new Map(), totals: new Map() },
        ...groups.map((group) => ({ ...common, ...group, totals: group.values })),
      ]
    return [total, ...groups.map((group) => ({ ...common, ...group, totals }))]
  })
  return { periods: tablesOf(periods), rows }
}
