import type { EChartsOption } from 'echarts'
import type { ChartInput } from '../chartInput.ts'
import { axisSeries } from './axisSeries.ts'
import { barTooltip } from './bar.ts'
import {
  axisChartOptions,
  axisTitles,
  barWidth,
  categoryAxis,
  createGrid,
  createZoom,
  valueAxis,
} from './common.ts'

export function GetHorizontalBarOption(input: ChartInput): EChartsOption {
  const { categories, series, report } = input
  const { displayType = '', numberLabelFlag } = report.displaySetUp
  const common = axisChartOptions(input)
  const titles = axisTitles(input)
  const numbers = valueAxis(input, titles.x)
  const isStacked = displayType === 'STACKED' || displayType === 'PERCENTAGE'
  return {
    ...common,
    tooltip: { ...common.tooltip, ...barTooltip(input) },
    grid: createGrid(input, 'right'),
    ...createZoom(input, 'yAxisIndex', 12),
    series: series.map((each, place) => {
      const built = axisSeries(input, each, place)
      return {
        type: 'bar',
        ...barWidth,
        ...built,
        markLine: undefined,
        label: { ...built.label, position: isStacked ? 'inside' : 'right' },
        emphasis: { focus: 'series' },
        ...(isStacked && { stack: 'Ad' }),
      }
    }),
    xAxis: [
      {
        ...numbers,
        splitNumber: 2,
        // The figure of the longest bar stands behind it.
        ...(numberLabelFlag && !isStacked && { boundaryGap: [0, '15%'] }),
        // The ends of the scale are written inside the chart, so that there is room for both.
        axisLabel: { ...numbers.axisLabel, alignMinLabel: 'left', alignMaxLabel: 'right' },
      },
    ],
    // The first category stands at the top, where one begins to read.
    yAxis: [{ ...categoryAxis(categories, titles.y, 90), inverse: true }],
  }
}
