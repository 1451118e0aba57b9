import type { EChartsOption, GridComponentOption } from 'echarts'
import { escape } from 'es-toolkit'
import { getChartColors } from '../palettes.ts'
import { formatMagnitude, smallestStep } from '../figures.ts'
import type { ChartInput } from '../chartInput.ts'

/** As many as a phone has room for; more come piece by piece. */
const mostCategories = 20

/** What every chart has. */
export function commonOptions({ report }: ChartInput) {
  const { chartColorType, showNumberFlag, legendPositionFlag } = report.displaySetUp
  const colors = getChartColors(chartColorType)
  return {
    ...(colors && { color: [...colors] }),
    tooltip: {
      show: showNumberFlag,
      borderColor: 'rgb(220, 223, 230)',
      confine: true,
      extraCssText: 'max-width: 80%; white-space: normal; overflow-wrap: anywhere;',
    },
    legend: { show: legendPositionFlag ?? false, type: 'scroll', top: 0 },
  } satisfies EChartsOption
}

/** What all charts with axes have in common. Their legend names the series. */
export function axisChartOptions(input: ChartInput) {
  const common = commonOptions(input)
  const names = namesByPlace(input.series.map(({ text }) => text))
  return { ...common, legend: { ...common.legend, left: 'left', ...names } } satisfies EChartsOption
}

/** Names of any kind, two alike included: the library knows each by its place. */
export const namesByPlace = (names: readonly string[], toText = (name: string) => name) => ({
  data: names.map((_, place) => String(place)),
  formatter: (place: string) => toText(names[Number(place)] ?? ''),
})

/** The library takes a tooltip for HTML, and names are written by people. */
export const tooltipText = (...lines: string[]) => lines.map(escape).join('<br>')

/** Names and numbers of the axes stay inside the card, however long they are. */
export const createGrid = (
  { report, categories }: ChartInput,
  sliderSide: 'bottom' | 'right' = 'bottom',
): GridComponentOption => ({
  left: '3%',
  right: '3%',
  top: report.displaySetUp.legendPositionFlag ? 44 : 20,
  bottom: 4,
  ...(categories.length > mostCategories && { [sliderSide]: 44 }),
  outerBoundsMode: 'same',
  outerBoundsContain: 'all',
})

/** The titles that the designer gave the axes. */
export function axisTitles({ report }: ChartInput) {
  const { axesXStyleFlag, axesXStyle, axesYStyleFlag, axesYStyle } = report.displaySetUp
  return {
    x: (axesXStyleFlag && axesXStyle?.title) || '',
    y: (axesYStyleFlag && axesYStyle?.title) || '',
  }
}

const axisName = { nameLocation: 'middle', nameGap: 30 } as const

export const categoryAxis = (categories: string[], name: string, labelWidth: number) => ({
  type: 'category' as const,
  data: categories,
  name,
  ...axisName,
  axisTick: { alignWithLabel: true },
  axisLabel: { width: labelWidth, overflow: 'truncate' as const, hideOverlap: true },
})

/** Across a phone, so many letters fit below a chart. */
const lettersBelow = 50

/**
 * The axis of the categories below a chart. Where names are wider than their places, only some are written. The last one is
 * always among them, and ends where its category stands: half of it would lie outside.
 */
export function categoryAxisBelow(categories: string[], name: string) {
  const axis = categoryAxis(categories, name, 80)
  const longest = Math.max(0, ...categories.map(({ length }) => length))
  const isCrowded = longest * categories.length > lettersBelow
  const lastLabel = isCrowded && { showMaxLabel: true, alignMaxLabel: 'right' as const }
  return { ...axis, axisLabel: { ...axis.axisLabel, ...lastLabel } }
}

export const isPercentage = ({ report }: ChartInput) => report.displaySetUp.displayType === 'PERCENTAGE'

export const valueAxis = (input: ChartInput, name: string) => ({
  type: 'value' as const,
  name,
  ...axisName,
  // No two places of the scale say the same.
  ...(!isPercentage(input) && { minInterval: smallestStep(input.report) }),
  axisLabel: {
    hideOverlap: true,
    formatter: (value: number) =>
      isPercentage(input) ? String(value) : formatMagnitude(value, input.report),
  },
})

/** A single bar is still a bar, not a wall. */
export const barWidth = { barMaxWidth: 56 }

/** The slider that moves through many categories. Of periods, the latest are shown first. */
export function createZoom(
  { categories, isTimeline }: ChartInput,
  axis: 'xAxisIndex' | 'yAxisIndex',
  shown = categories.length,
) {
  if (categories.length <= mostCategories) return {}
  const first = isTimeline ? categories.length - shown : 0
  const isAcross = axis === 'xAxisIndex'
  return {
    dataZoom: [
      {
        type: 'slider' as const,
        [axis]: 0,
        startValue: first,
        endValue: first + shown - 1,
        ...(isAcross ? { height: 20, bottom: 8 } : { width: 20, right: 8 }),
        showDetail: false,
        showDataShadow: false,
        brushSelect: false,
      },
    ],
  }
}
