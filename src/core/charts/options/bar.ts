/*
 * Turns a chart's input into the options of a chart with upright bars. The shared options are
 * spread first and the parts built here over them, so the order of the spreads decides which
 * setting wins. Series are known by their place, so the input's series must be drawn first, with
 * the designer's lines after them.
 */
import type { EChartsOption } from 'echarts'
import { hasValue } from '../../fields/emptiness.ts'
import { describeValue, type ChartInput } from '../chartInput.ts'
import { auxiliarySeries, axisSeries } from './axisSeries.ts'
import {
  axisChartOptions,
  axisTitles,
  barWidth,
  categoryAxisBelow,
  createGrid,
  createZoom,
  isPercentage,
  tooltipText,
  valueAxis,
} from './common.ts'

export function GetBarOption(input: ChartInput): EChartsOption {
  const { categories, series } = input
  const common = axisChartOptions(input)
  const titles = axisTitles(input)
  // Above 20 categories a slider shows 12 at a time: of 30 periods, places 18 to 29 are shown
  // first; of 30 other categories, places 0 to 11.
  return {
    ...common,
    tooltip: { ...common.tooltip, ...barTooltip(input) },
    grid: createGrid(input),
    ...createZoom(input, 'xAxisIndex', 12),
    series: [
      ...series.map((each, place) => {
        const built = axisSeries(input, each, place)
        // Figures are wider than bars, and need room between them.
        return { type: 'bar' as const, ...barWidth, ...built, label: { ...built.label, fontSize: 10 } }
      }),
      ...auxiliarySeries(input),
    ],
    xAxis: [categoryAxisBelow(categories, titles.x)],
    yAxis: [{ ...valueAxis(input, titles.y), ...valueRange(input), splitLine: splitLine(input) }],
  }
}

/** For a tap on a bar: its series, its category and its figure. */
export const barTooltip = ({ categories, series, report }: ChartInput) => ({
  trigger: 'item' as const,
  axisPointer: { type: 'shadow' as const },
  formatter: (bar: unknown) => {
    const { seriesIndex = 0, dataIndex = 0 } = bar as { seriesIndex?: number; dataIndex?: number }
    const { text = '', values = [] } = series[seriesIndex] ?? {}
    return tooltipText(
      `${text}    ${categories[dataIndex] ?? ''}：${describeValue(values[dataIndex] ?? '', report)}`,
    )
  },
})

/** Bars grow from zero, unless the designer has chosen other ends. */
function valueRange(input: ChartInput) {
  // A maximum that is 0, blank or not a number is dropped, and the scale finds its own upper end;
  // "200" becomes 200. Percentage charts ignore both ends.
  const { minValue, maxValue } = input.report.displaySetUp.axesYStyle ?? {}
  if (isPercentage(input)) return {}
  return {
    ...(hasValue(minValue) && { min: Number(minValue) }),
    ...(Number(maxValue) && { max: Number(maxValue) }),
  }
}

function splitLine({ report }: ChartInput) {
  const { axesYStyleFlag, axesYStyle } = report.displaySetUp
  return {
    show: Boolean(axesYStyleFlag && axesYStyle?.tickLabelFlag),
    lineStyle: { type: axesYStyle?.lineType === 'DOTTED' ? ('dashed' as const) : ('solid' as const) },
  }
}
