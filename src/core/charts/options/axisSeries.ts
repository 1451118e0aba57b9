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
 * one series lies in one layer, so both are series of their own without data.
 */
export function auxiliarySeries({ markLines }: ChartInput) {
  if (!markLines.length) return []
  const common = { silent: true, symbol: 'none', data: markLines }
  return [
    { type: 'line' as const, markLine: { ...common, z: 1, label: { show: false } } },
    { type: 'line' as const, markLine: { ...common, z: 9, lineStyle: { width: 0 } } },
  ]
}

function labelValue(input: ChartInput, value: string): string {
  if (!isPercentage(input)) return labelFigure(value, input.report)
  return isBlank(value) ? describeBlank(input.report) : value
}
