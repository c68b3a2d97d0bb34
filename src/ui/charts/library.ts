import { BarChart, LineChart, MapChart } from 'echarts/charts'
import {
  GridSimpleComponent,
  LegendScrollComponent,
  TitleComponent,
  TooltipComponent,
  VisualMapContinuousComponent,
} from 'echarts/components'
import { init, registerMap, use } from 'echarts/core'
import { CanvasRenderer } from 'echarts/renderers'

/** The drawing library with the parts that our charts need; loaded when the first one is drawn. */
use([
  BarChart,
  LineChart,
  MapChart,
  GridSimpleComponent,
  LegendScrollComponent,
  TitleComponent,
  TooltipComponent,
  VisualMapContinuousComponent,
  CanvasRenderer,
])

export { init, registerMap }
