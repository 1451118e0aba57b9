import type { ChartInput, NamedSeries } from '../chartInput.ts'
import { describeBlank, isBlank, labelFigure } from '../figures.ts'
import { isPercentage } from './common.ts'

/** What the series of bar and line charts have in common. */
export function axisSeries(input: ChartInput, { values }: NamedSeries, place: number) {
  const { numberLabelFlag, displayType } = input.report.displaySetUp
  const isInside = displayType === 'PERCENTAGE' || displayType === 'STACKED'
  return {
    name: String(place),
    data: values,
    label: {
      show: numberLabelFlag ?? false,
      position: isInside ? ('inside' as const) : ('top' as const),
      formatter: ({ value }: { value?: unknown }) => labelValue(input, String(value ?? '')),
    },
  }
}

/**
 * The designer's lines cross the whole chart, below its bars and figures, and their names stand above all. What is drawn for
 * one series lies in one layer, so both are series of their own. Nobody sees their figures: the scale reaches as far as these.
 */
export function auxiliarySeries({ markLines, categories }: ChartInput) {
  if (!markLines.length) return []
  const heights = markLines
    .flatMap(({ yAxis }) => (yAxis === '' ? [] : Number(yAxis)))
    .filter(Number.isFinite)
  const unseen = { type: 'line' as const, silent: true, symbol: 'none', lineStyle: { width: 0 } }
  const reach = (height: number) => ({
    ...unseen,
    data: categories.map(() => (Number.isFinite(height) ? height : null)),
  })
  const common = { silent: true, symbol: 'none', data: markLines }
  return [
    { ...reach(Math.max(...heights)), markLine: { ...common, z: 1, label: { show: false } } },
    { ...reach(Math.min(...heights)), markLine: { ...common, z: 9, lineStyle: { width: 0 } } },
  ]
}

function labelValue(input: ChartInput, value: string): string {
  if (!isPercentage(input)) return labelFigure(value, input.report)
  return isBlank(value) ? describeBlank(input.report) : value
}
