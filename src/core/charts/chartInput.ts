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
  /** The categories are periods, the latest last. */
  isTimeline: boolean
  series: NamedSeries[]
  markLines: MarkLine[]
}

/** What the categories and the series of a report are called. */
export function createNaming(
  { valueMap, report }: Pick<ReportData, 'valueMap' | 'report'>,
  translate: Translate,
) {
  const nameOf = (fieldId: string, key: string) => {
    const names = valueMap?.[fieldId]
    const name = names ? names[key] : key
    // A chart gives a name one line.
    return name?.replace(/\s+/g, ' ') || translate('e.worksheetChart.null')
  }
  return {
    nameCategory: (x: string) => nameOf(report.axesX.componentId, x),
    nameSeries: (key: string) => (report.group ? nameOf(report.group.componentId, key) : key),
  }
}

export function createChartInput(
  data: ReportData & { map: ChartSeries[] },
  translate: Translate,
  textColor?: string,
): ChartInput {
  const { map, report } = data
  const { nameCategory, nameSeries } = createNaming(data, translate)
  const keys = (map[0]?.value ?? []).map(({ x }) => x)
  return {
    report,
    categories: keys.map(nameCategory),
    isTimeline: isTimeline(keys.filter(Boolean)),
    series: map.map(({ key, value, dot }) => ({
      text: nameSeries(key),
      values: value.map(({ v }) => (isBlank(v) && v !== 0 ? '' : formatDecimals(Number(v), dot))),
    })),
    markLines: getAuxiliaryLines(report, map, textColor),
  }
}

/** Such as "2024", "2024-05" and "2024-05-06 09". Records without a date come last. */
const isTimeline = (keys: readonly string[]) =>
  keys.every((key, place) => /^\d{4}(-\d\d|$)/.test(key) && (!place || keys[place - 1]! < key))

/** A figure where it stands alone, such as in the box that a tap opens. */
export const describeValue = (value: string, { displaySetUp }: ReportModel) =>
  displaySetUp.thousandBitFlag ? formatThousands(value) : value

/** The whole chart in words, for screen readers. */
export const describeChart = ({ categories, series, report }: ChartInput) =>
  categories
    .map((category, place) => {
      const figures = series
        .filter(({ values }) => values[place])
        .map(({ text, values }) => `${text} ${describeValue(values[place]!, report)}`.trim())
      return `${category}: ${figures.join(', ')}`
    })
    .join('; ')
