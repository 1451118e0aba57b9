/*
 * Turns the first series of a chart's input into a pie or ring, one slice for each figure. Slices
 * are named by their place, and the legend, tooltip and labels each look up the category's real
 * name from it, so categories and figures must keep the same order.
 */
import type { EChartsOption } from 'echarts'
import { describeValue, type ChartInput } from '../chartInput.ts'
import { describeBlank, formatMagnitude, isBlank } from '../figures.ts'
import { commonOptions, namesByPlace, tooltipText } from './common.ts'

const solid = '50%'
/**
 * Inner and outer radius of each ring. A display type without an entry here falls back to the full
 * disc.
 */
const rings: Record<string, [inner: string, outer: string]> = {
  THICK_RING: ['30%', '70%'],
  THIN_RING: ['30%', '50%'],
}

/** More slices than this can neither be told apart nor paged through, and each takes the phone time. */
const mostNames = 100

/**
 * The limit and the length kept are separate, so that the dots can fit within the limit: with 13
 * and 10, a name of 14 letters becomes 10 and three dots, while one of 13 stays whole.
 */
const cut = (text: string, longest: number, kept: number) =>
  text.length > longest ? `${text.slice(0, kept)}...` : text

export function GetPieOption(input: ChartInput): EChartsOption {
  const { categories, series, report } = input
  const { displayType = '', numberLabelFlag = false, percentageFlag, showNumberFlag } = report.displaySetUp
  const common = commonOptions(input)
  const values = series[0]?.values ?? []

  return {
    ...common,
    tooltip: {
      ...common.tooltip,
      trigger: 'item',
      formatter: (slice) => {
        const { dataIndex, percent } = slice as Slice
        const value = showNumberFlag && `  ${describeValue(values[dataIndex] ?? '', report)}`
        // Parts that are switched off are false and drop out before joining. It all goes in as one
        // text, because each further argument would begin a new line.
        return tooltipText(
          [categories[dataIndex], value, percentageFlag && ` (${percent}%)`].filter(Boolean).join(''),
        )
      },
    },
    legend: {
      ...common.legend,
      left: 0,
      icon: 'circle',
      itemWidth: 13,
      itemHeight: 13,
      ...namesByPlace(categories.slice(0, mostNames), (name) => cut(name, 15, 15)),
    },
    series: [
      {
        type: 'pie',
        // Below the legend, so that the names around it don't meet the names there.
        top: common.legend.show ? 32 : 0,
        radius: rings[displayType] ?? solid,
        center: ['50%', '50%'],
        // The lines between hundreds of slices would cover them.
        ...(values.length > mostNames && { itemStyle: { borderWidth: 0 }, minShowLabelAngle: 2 }),
        data: values.map((value, place) => ({ name: String(place), value: Number(value) })),
        label: {
          show: numberLabelFlag,
          overflow: 'break',
          fontSize: 11,
          bleedMargin: 0,
          formatter: (slice) => {
            const { dataIndex } = slice as Slice
            const value = values[dataIndex]
            // A figure of 0 counts as blank too, and is written as "0" or "—" without the unit.
            const figure = isBlank(value) ? describeBlank(report) : formatMagnitude(value, report)
            return `${cut(categories[dataIndex] ?? '', 13, 10)}\n${figure}`
          },
        },
        labelLine: { show: numberLabelFlag, length: 8, length2: 4 },
      },
    ],
  }
}

/**
 * What the formatters read of the library's argument, which they cast to this. The share is worked
 * out by the library, not taken from the report.
 */
interface Slice {
  dataIndex: number
  percent?: number
}
