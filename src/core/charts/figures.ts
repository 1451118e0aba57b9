import { hasValue } from '../fields/emptiness.ts'
import { formatDecimals, formatThousands } from '../numbers.ts'
import type { ReportDisplaySetUp, ReportModel } from './reportModel.ts'

const magnitudes: Record<string, number> = {
  PERCENTAGE: 0.01,
  PERTH: 0.001,
  THOUSAND: 1e3,
  TEN_THOUSAND: 1e4,
  MILLION: 1e6,
  TEN_MILLION: 1e7,
  HUNDRED_MILLION: 1e8,
  BILLION: 1e9,
}

interface Written {
  displaySetUp: Partial<ReportDisplaySetUp>
}

type Figure = number | string | null | undefined

/** A figure as the report writes it: 1234567 is "123.46万" with two decimals, in ten thousands, and with that unit. */
export function formatMagnitude(value: Figure, { displaySetUp }: Written) {
  const { numberMagnitude = '', dot, unit = '', fixType } = displaySetUp
  const number = Number(value ?? 0) / (magnitudes[numberMagnitude] ?? 1)
  if (Number.isNaN(number)) return String(value)
  const text = formatThousands(isRounded(dot) ? formatDecimals(number, dot) : String(number))
  return fixType === 'PREFIX' ? `${unit}${text}` : `${text}${unit}`
}

/** A calculated figure with no more decimals than the report writes. */
export const roundFigure = (value: number, { displaySetUp: { dot } }: Written) =>
  isRounded(dot) ? Number(formatDecimals(value, dot)) : value

/** Two figures that are closer to each other may be written alike. */
export function smallestStep({ displaySetUp: { numberMagnitude = '', dot } }: Written): number {
  return isRounded(dot) ? (magnitudes[numberMagnitude] ?? 1) * 10 ** -Number(dot) : 0
}

const isRounded = (dot: unknown) => hasValue(dot) && Number(dot) >= 0

/** Nothing to see at this place of a chart. */
export const isBlank = (value: Figure) => !Number(value)

/** What stands for a missing figure. */
export const describeBlank = ({ axesY }: ReportModel) => (axesY[0]?.emptyDisplayType === 'ZERO' ? '0' : '—')

/** A figure in an axis chart. */
export function labelFigure(value: Figure, report: ReportModel): string {
  const isDashed = report.axesY[0]?.emptyDisplayType === 'DASH'
  return isDashed && isBlank(value) ? '—' : formatMagnitude(value, report)
}
