/*
 * Turns plain chart data into ECharts options, without drawing anything itself. `seriesOption`
 * builds line, area and bar charts and passes charts of kind "rows" on to `rowsOption`, while
 * `mapOption` colours the shapes of a map. They all start from `basis` and lay their own tooltip
 * settings over its tooltip, which a plain spread would replace as a whole. The caller's `format`
 * writes the numbers on axes and in tooltips, so one chart shows them in one way.
 */
import type { BarSeriesOption, LineSeriesOption, MapSeriesOption } from 'echarts/charts'
import type {
  GridComponentOption,
  LegendComponentOption,
  TitleComponentOption,
  TooltipComponentOption,
  VisualMapComponentOption,
} from 'echarts/components'
import type { ComposeOption } from 'echarts/core'
import { blank, colourAt, type ColourStop, font, hairline, ink, palette, quiet, surface } from './look'

/**
 * A part added here also has to be given to `use` in `library.ts`, since the ECharts core draws
 * only registered parts.
 */
export type ChartOption = ComposeOption<
  | BarSeriesOption
  | LineSeriesOption
  | MapSeriesOption
  | GridComponentOption
  | LegendComponentOption
  | TitleComponentOption
  | TooltipComponentOption
  | VisualMapComponentOption
>

/** "rows" are bars that lie below the names of what they count. */
export type SeriesKind = 'line' | 'area' | 'bar' | 'rows'

export interface Series {
  name: string
  /** In the order of the categories; null leaves a gap. */
  values: readonly (number | null)[]
  colour?: string
}

export interface SeriesChart {
  kind: SeriesKind
  /**
   * Their order is the link to the series: the value at index 2 belongs to the category at index
   * 2.
   */
  categories: readonly string[]
  series: readonly Series[]
  /** What the axes measure. */
  xLabel?: string
  yLabel?: string
  hideXAxis?: boolean
  /** Shows where the values are heading. */
  trend?: boolean
}

export type FormatNumber = (value: number) => string

/** What all charts share. The browser's own text keeps names from being read as markup. */
const basis = (format: FormatNumber): ChartOption => ({
  animation: false,
  color: palette,
  textStyle: { fontFamily: font, fontSize: 12, color: quiet },
  tooltip: {
    renderMode: 'richText',
    confine: true,
    backgroundColor: surface,
    borderColor: hairline,
    borderRadius: 6,
    padding: [8, 10],
    textStyle: { fontFamily: font, fontSize: 13, color: ink },
    // A gap arrives here as something other than a number and shows a dash, so it is not mistaken
    // for zero.
    valueFormatter: (value) => (typeof value === 'number' ? format(value) : '–'),
  },
})

/** The straight line that lies closest to the values. It ends at zero where none of them is below. */
export function trendOf(values: readonly (number | null)[]): number[] {
  // Each known value keeps its original index, so a gap does not pull later points closer: [1,
  // null, 5] leaves points at 0 and 2.
  const known = values.flatMap((value, index) => (value === null ? [] : [{ index, value }]))
  const mean = (pick: (point: (typeof known)[number]) => number) =>
    known.reduce((sum, point) => sum + pick(point), 0) / known.length
  const middle = mean(({ index }) => index)
  const height = mean(({ value }) => value)
  const spread = mean(({ index }) => (index - middle) ** 2)
  // Least squares: how index and value vary together, divided by how the index varies. For [1,
  // null, 5] the middle is 1, the height 3 and the spread 1, so the rise is 2 and the line runs 1,
  // 3, 5. A single known value has no spread and gets a level line instead of a division by zero.
  const rise = spread ? mean(({ index, value }) => (index - middle) * (value - height)) / spread : 0
  // For [9, 0, 0, 0] the bare line would be 6.3, 3.6, 0.9, -1.8, and the last value is lifted to
  // 0. One negative value among the data removes this floor.
  const lowest = known.some(({ value }) => value < 0) ? -Infinity : 0
  return values.map((_, index) => Math.max(lowest, height + rise * (index - middle)))
}

function drawnSeries(kind: SeriesKind, { name, values, colour }: Series): BarSeriesOption | LineSeriesOption {
  const shared = { name, data: [...values], color: colour }
  if (kind === 'bar')
    return { ...shared, type: 'bar', barMaxWidth: 28, itemStyle: { borderRadius: [3, 3, 0, 0] } }
  // From 40 values on the points would crowd the line, so their symbols are left out.
  return {
    ...shared,
    type: 'line',
    symbol: 'circle',
    symbolSize: 5,
    showSymbol: values.length < 40,
    lineStyle: { width: 2 },
    areaStyle: kind === 'area' ? { opacity: 0.12 } : undefined,
  }
}

/**
 * The default is the first palette colour, which a lone series without its own colour also gets.
 * `silent` and the hidden tooltip keep the trend from answering the pointer as if it were data.
 */
const trendLine = ({ values, colour = palette[0] }: Series): LineSeriesOption => ({
  type: 'line',
  data: trendOf(values),
  silent: true,
  symbol: 'none',
  tooltip: { show: false },
  lineStyle: { type: 'dashed', width: 1.5, color: colour, opacity: 0.55 },
})

/** So high is a row with its name. */
export const rowHeight = 42

/** In a picture nobody can leaf through the names of the series: each has a line of this height. */
const nameHeight = 22

/** What a picture needs below its title. */
export const pictureHeight = ({ kind, categories, series }: SeriesChart): number =>
  kind === 'rows' ? categories.length * rowHeight + 12 : 464 + (series.length - 1) * nameHeight

/** From each of these widths of a chart on, its names have more room. */
const rowWidths = Array.from({ length: 32 }, (_, step) => 160 + step * 20)

/** The drawing ends where the chart does, and with it a line that points out a whole name. */
const inLines = (name: string) => name.match(/\S.{0,22}(?!\S)|\S+/g)?.join('\n') ?? ''

/**
 * Draws the first series only. Two category axes share the rows, one with the names and one with
 * the formatted figures, and both lie inside the plot above the bars.
 */
function rowsOption({ categories, series }: SeriesChart, format: FormatNumber): ChartOption {
  const [counted] = series
  // A gap or a missing series counts as 0 here, so each category has a figure and the two axes
  // stay equally long.
  const values = categories.map((_, index) => counted?.values[index] ?? 0)
  const figures = values.map(format)
  // Estimates the width of the longest figure at 9 pixels a character plus 12 of margin. "1,234"
  // takes 57, so at a chart width of 320 the names are cut off after 263. The 0 keeps a chart
  // without categories from yielding -Infinity.
  const roomOfFigure = 12 + 9 * Math.max(0, ...figures.map(({ length }) => length))
  // A category axis counts upwards from the bottom; `inverse` puts the first category at the top.
  const axis = {
    type: 'category',
    inverse: true,
    axisLine: { show: false },
    axisTick: { show: false },
  } as const
  // The bar is 8 pixels thick and centred in its row, so it reaches 4 above the middle; the bottom
  // padding of 8 lifts the text clear of it.
  const label = {
    inside: true,
    margin: 0,
    fontSize: 14,
    verticalAlign: 'bottom' as const,
    padding: [0, 0, 8, 0],
  }
  // The media queries adjust the width of the names to the chart. All that match apply in order
  // and the widest wins: at 330 pixels that is the one for 320.
  return {
    ...basis(format),
    tooltip: {
      ...basis(format).tooltip,
      trigger: 'axis',
      axisPointer: { type: 'none' },
      formatter: (params) => {
        // ECharts passes a list for an axis tooltip, while the type also allows a single entry;
        // flattening takes both.
        const { dataIndex } = [params].flat()[0]!
        // The name is wrapped at spaces into lines of at most 23 characters; a longer word stays
        // whole on its own line.
        return `${inLines(categories[dataIndex]!)}\n${figures[dataIndex]}`
      },
    },
    grid: { top: 0, left: 0, right: 0, bottom: 0 },
    xAxis: { type: 'value', show: false, max: 'dataMax' },
    yAxis: [
      {
        ...axis,
        data: [...categories],
        axisLabel: { ...label, color: ink, overflow: 'truncate' },
      },
      { ...axis, data: figures, axisLabel: { ...label, color: quiet } },
    ],
    media: rowWidths.map((minWidth) => ({
      query: { minWidth },
      option: { yAxis: [{ axisLabel: { width: minWidth - roomOfFigure } }] },
    })),
    series: [
      {
        type: 'bar',
        name: counted?.name,
        data: values,
        barWidth: 8,
        itemStyle: { borderRadius: 4 },
        barMinHeight: 2,
      },
    ],
  }
}

export function seriesOption(chart: SeriesChart, format: FormatNumber, isPicture = false): ChartOption {
  // Rows leave here, so axis labels, the trend and `isPicture` have no effect on them.
  if (chart.kind === 'rows') return rowsOption(chart, format)
  const { kind, categories, series, xLabel, yLabel, hideXAxis, trend } = chart
  // Stays empty for a single series, which hides the legend and gives its space in the grid back
  // to the plot.
  const names = series.length > 1 ? series.map(({ name }) => name) : []
  const [only] = series
  // Three names in a picture take 3 * 22 + 20 = 86 pixels, against 30 for the one scrolling line
  // on screen. Each further name adds 22 here and in `pictureHeight` alike, so the plot keeps its
  // height.
  const legendHeight = isPicture ? names.length * nameHeight + 20 : 30
  const axisName = { color: quiet, fontSize: 12 }
  // Whole numbers get no axis steps below 1, such as 0.5 of a person. A gap is read as 0 and does
  // not stand in the way.
  const isCounted = series.every(({ values }) => values.every((value) => Number.isInteger(value ?? 0)))
  // The trend joins only a lone series with more than two entries, since a line through two points
  // would merely repeat them.
  return {
    ...basis(format),
    legend: {
      show: names.length > 0,
      data: names,
      itemWidth: 12,
      itemHeight: 8,
      icon: 'roundRect',
      ...(isPicture
        ? { orient: 'vertical', left: 20, bottom: 12, itemGap: nameHeight - 8 }
        : // It stays on one line, off the names of the categories.
          { type: 'scroll', bottom: 0, pageIconSize: 12, pageTextStyle: { color: quiet } }),
    },
    grid: {
      top: yLabel ? 28 : 10,
      left: 4,
      // Half of the last month stands beyond its point.
      right: 28,
      bottom: (names.length ? legendHeight : 4) + (xLabel ? 18 : 0),
      outerBoundsMode: 'same',
    },
    tooltip: {
      ...basis(format).tooltip,
      trigger: 'axis',
      axisPointer: { type: kind === 'bar' ? 'shadow' : 'line' },
    },
    xAxis: {
      type: 'category',
      data: [...categories],
      show: !hideXAxis,
      boundaryGap: kind === 'bar',
      name: xLabel,
      nameLocation: 'middle',
      nameGap: 26,
      nameTextStyle: axisName,
      axisLine: { lineStyle: { color: hairline } },
      axisTick: { show: false },
      axisLabel: { color: quiet, hideOverlap: true },
    },
    yAxis: {
      type: 'value',
      name: yLabel,
      nameTextStyle: { ...axisName, align: 'left' },
      splitNumber: 4,
      minInterval: isCounted ? 1 : undefined,
      splitLine: { lineStyle: { color: hairline } },
      axisLabel: { color: quiet, hideOverlap: true, formatter: (value: number) => format(value) },
    },
    series: [
      ...series.map((one) => drawnSeries(kind, one)),
      ...(trend && only && series.length === 1 && only.values.length > 2 ? [trendLine(only)] : []),
    ],
  }
}

export interface MapPlace {
  /** Names its shape on the map. */
  code: string
  /**
   * Shown in the tooltip in place of the code.
   */
  name: string
  value: number
}

export interface ShownMap {
  /** As the library was told it. */
  key: string
  /** The corners of the shown part. */
  bounds?: [number[], number[]]
}

/**
 * Places meet the shapes of the map through their code. A shape without a place stays blank, also
 * under the pointer, while one with a place turns dark there.
 */
export function mapOption(
  map: ShownMap | undefined,
  places: readonly MapPlace[],
  stops: readonly ColourStop[],
  format: FormatNumber,
): ChartOption {
  // At least 1, so that the scale from 0 keeps a length when there are no places or all their
  // values are 0.
  const max = Math.max(1, ...places.map(({ value }) => value))
  const names = new Map(places.map(({ code, name }) => [code, name]))
  // The visual map spreads its colours evenly, whereas the stops may lie anywhere, as at 0.3 and
  // 0.6. Eleven samples from 0 to 1 in steps of 0.1 carry those positions over.
  return {
    ...basis(format),
    tooltip: {
      ...basis(format).tooltip,
      formatter: (params) => {
        const { name = '', value } = [params].flat()[0]!
        // The library knows the shape by its code, so the readable name is looked up; a shape
        // without a place gets an empty text.
        return names.has(name) ? `${names.get(name)}: ${format(Number(value))}` : ''
      },
    },
    visualMap: {
      show: places.length > 1,
      min: 0,
      max,
      text: [format(max), '0'],
      itemWidth: 10,
      itemHeight: 90,
      right: 4,
      bottom: 4,
      textStyle: { color: quiet },
      inRange: { color: Array.from({ length: 11 }, (_, index) => colourAt(stops, index / 10)) },
    },
    series: [
      {
        type: 'map',
        map: map?.key,
        boundingCoords: map?.bounds,
        preserveAspect: true,
        left: 0,
        right: 36,
        top: 0,
        bottom: 0,
        scaleLimit: { min: 1, max: 12 },
        data: places.map(({ code, value }) => ({
          name: code,
          value,
          emphasis: { itemStyle: { areaColor: ink } },
        })),
        label: { show: false },
        itemStyle: { areaColor: blank, borderColor: surface, borderWidth: 0.8 },
        emphasis: { label: { show: false }, itemStyle: { areaColor: blank } },
        selectedMode: false,
      },
    ],
  }
}
