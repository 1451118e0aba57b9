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
    labelLayout: { hideOverlap: true },
    // Drawn once: they cross the whole chart.
    ...(place === 0 && {
      markLine: { silent: true, symbol: 'none', data: input.markLines },
    }),
  }
}

function labelValue(input: ChartInput, value: string): string {
  if (!isPercentage(input)) return labelFigure(value, input.report)
  return isBlank(value) ? describeBlank(input.report) : value
}
