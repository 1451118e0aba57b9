import type { Translate } from '../context.ts'
import { formatDecimals, formatThousands } from '../numbers.ts'
import { getAuxiliaryLines, type MarkLine } from './auxiliaryLines.ts'
import { isBlank } from './figures.ts'
import type { ChartSeries, ReportData, ReportModel } from './reportModel.ts'

/** The figures of one series, in the order of the categories. */
export interface NamedSeries {
  text: string
  /** As texts with the series' own decimals; "" where there is no figure. */
  values: string[]
}

/** What a chart is drawn from, with everything called as people know it. */
export interface ChartInput {
  report: ReportModel
  categories: string[]
  series: NamedSeries[]
  markLines: MarkLine[]
}

export function createChartInput(
  { map, valueMap, report }: ReportData & { map: ChartSeries[] },
  translate: Translate,
  textColor?: string,
): ChartInput {
  const nameOf = (fieldId: string | undefined, key: string) => {
    const names = valueMap?.[fieldId ?? '']
    const name = names ? names[key] : key
    // A chart gives a name one line.
    return name?.replace(/\s+/g, ' ') || translate('e.worksheetChart.null')
  }
  return {
    report,
    categories: (map[0]?.value ?? []).map(({ x }) => nameOf(report.axesX.componentId, x)),
    series: map.map(({ key, value, dot }) => ({
      text: report.group ? nameOf(report.group.componentId, key) : key,
      values: value.map(({ v }) => (isBlank(v) && v !== 0 ? '' : formatDecimals(Number(v), dot))),
    })),
    markLines: getAuxiliaryLines(report, map, textColor),
  }
}

/** A figure where it stands alone, such as in the box that a tap opens. */
export const describeValue = (value: string, { displaySetUp }: ReportModel) =>
  displaySetUp.thousandBitFlag ? formatThousands(value) : value

/** The whole chart in words, for whoever hears it. */
export const describeChart = ({ categories, series, report }: ChartInput) =>
  categories
    .map((category, place) => {
      const figures = series
        .filter(({ values }) => values[place])
        .map(({ text, values }) => `${text} ${describeValue(values[place]!, report)}`.trim())
      return `${category}: ${figures.join(', ')}`
    })
    .join('; ')
