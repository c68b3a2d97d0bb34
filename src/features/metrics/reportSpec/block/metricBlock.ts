import { newRecordId } from '@/core/recordId'
import type { Block, RichContent } from '@/framework/fields/editor/blocks'
import type { MetricSpec } from '../../metric/metric'
import type { MetricReportSpec, MetricTarget } from '../metricReportSpec'

export const displayTypes = ['TABLE_TIMESERIES', 'GRAPH', 'METRIC_DETAIL', 'TABLE'] as const
export const timeFrames = ['ALL_TIMES', 'REPORTSPECFRAME', 'ONLY_CURRENT_REPORT'] as const

export type ComparisonType = 'NO_COMPARISON' | 'FACILITY' | 'PROVINCE' | 'COUNTRY' | 'CONTINENT'

/** The data of a block that shows metrics. */
export interface MetricBlock {
  metricSpecRefs: MetricTarget[]
  displayType: (typeof displayTypes)[number]
  comparisonType: ComparisonType
  timeFrame: (typeof timeFrames)[number]
}

const defaults: MetricBlock = {
  metricSpecRefs: [],
  displayType: 'TABLE',
  comparisonType: 'NO_COMPARISON',
  timeFrame: 'REPORTSPECFRAME',
}

/** A new block has no data yet, and an old one may lack some. */
export const metricBlockOf = (data: Block['data']): MetricBlock => ({ ...defaults, ...data })

const isMetricBlock = ({ type }: Block) => type === 'metricSpec'
const metricsOf = (blocks: readonly Block[]): MetricTarget[] =>
  blocks.filter(isMetricBlock).flatMap(({ data }) => metricBlockOf(data).metricSpecRefs)

/** Changes the metrics of all blocks, and leaves alone the blocks whose metrics stay the same. */
const withMetrics = (blocks: readonly Block[], change: (metric: MetricTarget) => MetricTarget): Block[] =>
  blocks.map((block) => {
    if (!isMetricBlock(block)) return block
    const known = metricBlockOf(block.data).metricSpecRefs
    const metricSpecRefs = known.map(change)
    const isSame = metricSpecRefs.every((metric, index) => metric === known[index])
    return isSame ? block : { ...block, data: { ...block.data, metricSpecRefs } }
  })

const aimedAt = ({ target: _former, ...metric }: MetricTarget, target?: number | null): MetricTarget =>
  typeof target === 'number' ? { ...metric, target } : metric

/** A target belongs to the metric: every block that names it gets the same one. */
export const withTarget = (blocks: readonly Block[], id: string, target?: number | null): Block[] =>
  withMetrics(blocks, (metric) => (metric._id === id ? aimedAt(metric, target) : metric))

/** What a block keeps of the chosen metrics; those that it had stay as they were. */
export function chosenMetrics(
  chosen: readonly MetricTarget[],
  known: readonly MetricTarget[],
  blocks: readonly Block[],
): MetricTarget[] {
  const all = metricsOf(blocks)
  return chosen.map(
    ({ _id, name, type }) =>
      known.find((metric) => metric._id === _id) ??
      aimedAt({ _id, name, type }, all.find((metric) => metric._id === _id && metric.target)?.target),
  )
}

/** The document as it is sent: new blocks are complete, and there are no targets of 0 or less. */
export function contentToSave(content: RichContent): RichContent {
  const hasNoTarget = ({ target }: MetricTarget) => target !== undefined && !(target > 0)
  const blocks = withMetrics(content.blocks, (metric) => (hasNoTarget(metric) ? aimedAt(metric) : metric))
  return {
    ...content,
    blocks: blocks.map((block) =>
      isMetricBlock(block) && !block.data.id
        ? { ...block, data: { id: newRecordId(), ...metricBlockOf(block.data) } }
        : block,
    ),
  }
}

/** The metrics that a document names, each once, and those that they are calculated from. */
export function metricsIn(
  content: RichContent | undefined,
  specs: readonly MetricSpec[],
): Required<Pick<MetricReportSpec, 'metricSpecRefs' | 'dependentOnMetricSpecRefs'>> {
  const named = new Map<string, MetricTarget>()
  for (const metric of metricsOf(content?.blocks ?? []))
    if (!named.has(metric._id)) named.set(metric._id, metric)

  const byId = new Map(specs.map((spec) => [spec._id, spec]))
  const met = new Set<MetricSpec>()
  function walk(id: string): void {
    const spec = byId.get(id)
    if (!spec || met.has(spec)) return
    met.add(spec)
    spec.dependentOnMetricSpecIds?.forEach(walk)
  }
  for (const id of named.keys()) walk(id)
  return {
    metricSpecRefs: [...named.values()],
    dependentOnMetricSpecRefs: [...met].filter(({ _id }) => !named.has(_id)),
  }
}
