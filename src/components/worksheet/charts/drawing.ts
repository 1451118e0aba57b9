import { BarChart, LineChart, PieChart } from 'echarts/charts'
import {
  DataZoomSliderComponent,
  GridComponent,
  LegendScrollComponent,
  MarkLineComponent,
  TooltipComponent,
} from 'echarts/components'
import { init, use } from 'echarts/core'
import { LabelLayout } from 'echarts/features'
import { SVGRenderer } from 'echarts/renderers'
import type { EChartsOption } from 'echarts'
import { wantsLessMotion } from '@/platform'

// Only what the charts use, in a file that comes with the first of them.
use([
  BarChart,
  LineChart,
  PieChart,
  DataZoomSliderComponent,
  GridComponent,
  LegendScrollComponent,
  MarkLineComponent,
  TooltipComponent,
  LabelLayout,
  SVGRenderer,
])

/** The palette of the phone's theme. */
type Colors = Readonly<Record<string, string>>

export function drawChart(element: HTMLElement, option: EChartsOption, palette: Colors) {
  const chart = init(element, createTheme(element, palette), { renderer: 'svg' })
  chart.setOption({ animation: !wantsLessMotion(), animationDuration: 0, ...option })
  const drawing = element.querySelector('svg')!
  // WebKit shows a legend of several pages only when the finished drawing is put into the page again.
  chart.on('finished', () => void drawing.parentNode?.insertBefore(drawing, drawing.nextSibling))
  return chart
}

export type Chart = ReturnType<typeof drawChart>

/** The colours of everything that a report leaves to the phone's theme. */
function createTheme(surface: HTMLElement, { mainText, subText, gapLine, cardColor, primary }: Colors) {
  const axis = {
    axisLine: { lineStyle: { color: gapLine } },
    axisTick: { lineStyle: { color: gapLine } },
    axisLabel: { color: subText },
    nameTextStyle: { color: subText },
    splitLine: { lineStyle: { color: gapLine } },
  }
  /** Readable on whatever crosses it. */
  const outlined = { color: mainText, textBorderColor: cardColor, textBorderWidth: 3 }
  /** A figure that lost its last digits at the edge would be another figure. */
  const labelLayout = ({ labelRect: { x, width } }: { labelRect: { x: number; width: number } }) => ({
    hideOverlap: true,
    dx: Math.max(0, -x) + Math.min(0, surface.clientWidth - x - width),
  })
  /** A long name takes several lines above its own. */
  const lineName = { ...outlined, width: surface.clientWidth / 2, overflow: 'break' }
  return {
    categoryAxis: axis,
    valueAxis: axis,
    legend: {
      textStyle: { color: mainText },
      pageTextStyle: { color: subText },
      pageIconColor: primary,
      pageIconInactiveColor: gapLine,
    },
    tooltip: { backgroundColor: cardColor, textStyle: { color: mainText } },
    dataZoom: { borderColor: gapLine, textStyle: { color: subText } },
    // A tap finds its slice at once.
    pie: {
      animationDuration: 0,
      itemStyle: { borderColor: cardColor, borderWidth: 1 },
      label: { color: mainText },
    },
    bar: { label: outlined, labelLayout },
    line: { label: outlined, labelLayout, markLine: { label: lineName } },
  }
}
