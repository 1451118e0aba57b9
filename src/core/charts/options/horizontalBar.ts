import type { EChartsOption } from 'echarts'
import type { ChartInput } from '../chartInput.ts'
import { axisSeries } from './axisSeries.ts'
import { labelFigure } from '../figures.ts'
import { barTooltip } from './bar.ts'
import {
  axisChartOptions,
  axisTitles,
  barWidth,
  categoryAxis,
  createGrid,
  createZoom,
  isPercentage,
  valueAxis,
} from './common.ts'

export function GetHorizontalBarOption(input: ChartInput): EChartsOption {
  const { categories, series, report } = input
  const { displayType = '', numberLabelFlag } = report.displaySetUp
  const common = axisChartOptions(input)
  const titles = axisTitles(input)
  const numbers = valueAxis(input, titles.x)
  const isStacked = displayType === 'STACKED' || displayType === 'PERCENTAGE'
  const isWhole = isPercentage(input) && series.every(({ values }) => values.every((v) => Number(v) >= 0))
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
        label: {
          ...built.label,
          position: isStacked ? 'inside' : 'right',
          // A part of nothing has no room for a figure, which would stand upon its neighbours'.
          ...(isStacked && { formatter: (part) => (Number(part.value) ? built.label.formatter(part) : '') }),
        },
        emphasis: { focus: 'series' },
        ...(isStacked && { stack: 'Ad' }),
      }
    }),
    xAxis: [
      {
        ...numbers,
        splitNumber: 2,
        // Rounded shares may come to a little more, for which the scale would go on to 150.
        ...(isWhole && { max: 100 }),
        ...(numberLabelFlag && !isStacked && { boundaryGap: [0, roomForFigures(input)] }),
        // The ends of the scale are written inside the chart, so that there is room for both.
        axisLabel: {
          ...numbers.axisLabel,
          alignMinLabel: 'left',
          alignMaxLabel: 'right',
          showMinLabel: true,
        },
      },
    ],
    // The first category stands at the top, where one begins to read.
    yAxis: [{ ...categoryAxis(categories, titles.y, 90), inverse: true }],
  }
}

/** The figure of the longest bar stands behind it. About so many letters are as wide as a phone's chart. */
const lettersAcross = 25

function roomForFigures({ series, report }: ChartInput): string {
  const lengths = series.flatMap(({ values }) =>
    values.map((value) => labelFigure(String(value ?? ''), report).length),
  )
  const share = Math.min(Math.max(3, ...lengths) / lettersAcross, 0.5)
  return `${Math.round((share / (1 - share)) * 100)}%`
}
