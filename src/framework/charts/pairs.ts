import type { Series } from '@/ui/charts/options'

export interface PairSeries {
  label: string
  data: readonly (readonly [category: string, value: number])[]
  color?: string
}

export interface PairChart {
  chartName: string
  /** One series alone will do. */
  chartData?: PairSeries | readonly PairSeries[]
  /** What the axes measure. */
  axisLabels?: { x?: string; y?: string }
}

/** The categories are those of all series, in the order in which they come. */
export function fromPairs({ chartName: title, chartData = [], axisLabels }: PairChart) {
  const list = [chartData].flat() as PairSeries[]
  const categories = [...new Set(list.flatMap(({ data }) => data.map(([category]) => category)))]
  const series = list.map(({ label: name, data, color: colour }): Series => {
    const values = new Map(data)
    return { name, colour, values: categories.map((category) => values.get(category) ?? null) }
  })
  return { title, categories, series, xLabel: axisLabels?.x, yLabel: axisLabels?.y }
}
