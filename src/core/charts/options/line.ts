/*
 * Turns a chart's input into the options of a line chart, with one tooltip for all lines at the
 * touched category. The tooltip finds names and figures by the places that the library reports, so
 * the input's series must stay ahead of the designer's lines.
 */
import type { EChartsOption } from 'echarts'
import { describeValue, type ChartInput } from '../chartInput.ts'
import { auxiliarySeries, axisSeries } from './axisSeries.ts'
import {
  axisChartOptions,
  axisTitles,
  categoryAxisBelow,
  createGrid,
  createZoom,
  tooltipText,
  valueAxis,
} from './common.ts'

export function GetLineOption(input: ChartInput): EChartsOption {
  const { categories, series, report } = input
  const common = axisChartOptions(input)
  const titles = axisTitles(input)
  // No count is given to the slider, so it starts with every category in view: of 30, places 0 to
  // 29.
  return {
    ...common,
    tooltip: {
      ...common.tooltip,
      trigger: 'axis',
      axisPointer: { type: 'cross' },
      formatter: (points: unknown) => describePoints(points as { dataIndex: number; seriesIndex: number }[]),
    },
    grid: createGrid(input),
    ...createZoom(input, 'xAxisIndex'),
    series: [
      ...series.map((each, place) => {
        // The label's position is set again after this, because percentage and stacked charts
        // would otherwise get theirs inside.
        const built = axisSeries(input, each, place)
        return {
          type: 'line' as const,
          ...built,
          label: { ...built.label, position: 'top' as const },
          showSymbol: categories.length <= 50,
          lineStyle: { width: categories.length <= 50 ? 2 : 1 },
          step: report.displaySetUp.displayType === 'LADDER' ? ('start' as const) : (false as const),
        }
      }),
      ...auxiliarySeries(input),
    ],
    xAxis: [categoryAxisBelow(categories, titles.x)],
    yAxis: [{ show: true, ...valueAxis(input, titles.y) }],
  }

  function describePoints(points: { dataIndex: number; seriesIndex: number }[]) {
    const [first] = points
    if (!first) return ''
    // The designer's lines have no figures to tell.
    const lines = points.flatMap(({ seriesIndex, dataIndex }) => {
      // With two series, the designer's lines report places 2 and 3, find nothing here and add no
      // line.
      const { text, values } = series[seriesIndex] ?? {}
      if (!values) return []
      return `  ${text}：${describeValue(values[dataIndex] ?? '', report)}`
    })
    return tooltipText(categories[first.dataIndex] ?? '', ...lines)
  }
}
