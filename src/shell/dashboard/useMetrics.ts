/*
 * Reads the metrics that a dashboard shows, for its charts and for the tiles fed by them. The
 * catalogue of specs is read first; from it come the wanted ids, and these drive the read of the
 * figures. A watcher then writes the figures into the tiles it was given, while the charts get the
 * computed report. Replacing the value of chosen changes the wanted ids too.
 */
import { computed, shallowRef, watch } from 'vue'
import { page } from '@/core/page'
import { useRead } from '@/core/read/useRead'
import { entityService } from '@/core/records/entityService'
import { referenceService } from '@/core/records/referenceService'
import type { EntityQuery, ReferenceItem } from '@/core/records/types'
import type { ListReport } from '@/framework/charts/reportChart'
import { hasFields } from '@/framework/lists/listQuery'
import { leaveOut, type ShownStat } from '@/framework/tiles/useStats'
import { clock } from '@/ui/clock'
import { codeText } from '@/ui/translate'
import { type Metric, metricCount } from './metricCounts'

/**
 * Matched against the _id of a spec, whereas a tile's countId is matched against its name.
 */
const chosenFirst = [
  'lost_time_incident_frequency_total',
  'total_incident_count_frequency',
  'near_miss_per_employee',
]

export interface MetricSpec extends ReferenceItem {
  /** Its name for the user. */
  title: string
}

interface Options {
  companyQuery: EntityQuery
  durationScope: string
  /** Those that are fed by metrics get their figures here. */
  stats: ShownStat[]
}

const startOfYear = (): number => new Date(new Date(clock.now()).getFullYear(), 0, 1).getTime()

/** The metrics that the user follows, as charts and as figures of tiles. */
export function useMetrics({ companyQuery, durationScope, stats }: Options) {
  const isOffered =
    page.user!.isModuleEnabled('METRIC') && page.user!.hasPermission('UI_METRICS_ENTITYBASED_METRICSGRAPHS')
  const specs = shallowRef<MetricSpec[]>([])
  const chosen = shallowRef<MetricSpec[]>([])
  const answer = shallowRef<ListReport>()

  const fed = stats.filter(({ fromInputtedMetric }) => fromInputtedMetric)
  const leaveFedOut = () => fed.forEach((stat) => leaveOut(stats, stat))
  // The tiles are the caller's own objects and change in place: undefined means not known yet,
  // while null, set further down, means that there is no figure.
  if (isOffered) for (const stat of fed) stat.figure = undefined
  else leaveFedOut()

  const catalogue = useRead(
    () => isOffered,
    async () => {
      const list = await referenceService.getMetricSpecs()
      // Set before the list is returned, so that the wanted ids are complete once catalogue.data
      // is there for the second read.
      specs.value = list.map((spec) => ({ ...spec, title: codeText(`METRIC.NAME.${spec.name}`) }))
      chosen.value = specs.value.filter(({ _id }) => chosenFirst.includes(_id))
      return list
    },
  )

  const specsOf = (tiles: ShownStat[]) =>
    specs.value.filter(({ name }) => tiles.some(({ countId }) => countId === name))
  // A spec that both a chart and a tile want is asked for once.
  const wantedSpecIds = () => [...new Set([...chosen.value, ...specsOf(fed)].map(({ _id }) => _id))]

  const ask = (entityQuery: EntityQuery) =>
    hasFields(companyQuery)
      ? entityService.query<Metric>(
          'metric',
          { entityQuery, companyQuery },
          { report: true, companyQuery: true },
        )
      : entityService.query<Metric>('metric', entityQuery, { report: true })

  /** For tiles that tell the last month's figures, but not for the charts of the new year. */
  async function readDecember(): Promise<Metric[]> {
    const specIds = specsOf(fed.filter((stat) => stat.onlyLastValueOfPreviousMonth)).map(({ _id }) => _id)
    if (!specIds.length) return []
    // In January 2028 the period runs from 1 December 2027 to the last millisecond of that year.
    const december = new Date(new Date(clock.now()).getFullYear() - 1, 11).getTime()
    const period = { validOnDateFrom: december, validOnDateTo: startOfYear() - 1 }
    return (await ask({ specIds, ...period })).list
  }
  const metrics = useRead(
    () => catalogue.data && wantedSpecIds(),
    async (specIds) => {
      // An empty array is truthy, unlike a catalogue that hasn't arrived, so this case has to be
      // ended here without a request.
      if (!specIds.length) return { list: [], report: undefined }
      // Without a start date the answer isn't cut off at New Year, so December needs no request of
      // its own.
      if (durationScope !== 'CURRENT_YEAR') return ask({ specIds })
      const isJanuary = !new Date(clock.now()).getMonth()
      const december = isJanuary ? await readDecember() : []
      const { list, report } = await ask({ specIds, validOnDateFrom: startOfYear() })
      return { list: [...december, ...list], report }
    },
  )
  /** The one to try again. */
  const read = computed(() => (catalogue.hasFailed ? catalogue : metrics))

  watch([() => metrics.data, () => read.value.hasFailed], ([found, hasFailed]) => {
    // Neither data nor a failure: still reading.
    if (!found && !hasFailed) return
    if (read.value.isRefused) return leaveFedOut()
    answer.value = found?.report as ListReport | undefined
    for (const stat of fed) {
      // A count of 0 is a figure; undefined, after a failure or when nobody has reported, becomes
      // null.
      const count = found && metricCount(found.list, stat.countId ?? '', stat)
      stat.figure = count === undefined ? null : { count }
    }
  })

  /** Without the metrics that only tiles need. */
  const report = computed((): ListReport | undefined => {
    // Aggregates are named by their translation key, so the prefix is put before a spec's name to
    // compare the two.
    const names = new Set(chosen.value.map(({ name }) => `METRIC.NAME.${name}`))
    const aggregates = answer.value?.aggregates?.filter(({ name }) => names.has(name))
    return aggregates && { aggregates }
  })
  return { isOffered, specs, chosen, report, read }
}
