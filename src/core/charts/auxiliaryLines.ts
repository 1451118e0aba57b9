/*
 * Turns the enabled lines of a report into mark lines for its chart. Each gets its value from
 * `valueOf`, either a fixed text or a calculation over the figures of one series. The exact value
 * places the line, while the label shows a rounded one. Series are matched with the Y axes by
 * place, so both lists must have the same order.
 */
import { max, mean, min, sum } from 'es-toolkit/compat'
import { withoutNoise } from '../numbers.ts'
import { roundFigure } from './figures.ts'
import type { AuxiliaryLine, ChartSeries, ReportModel } from './reportModel.ts'

export interface MarkLine {
  yAxis: number | string
  lineStyle: { color: string }
  label: { position: 'insideStartTop'; color: string; formatter: string }
}

/** The lines that a designer has drawn across a chart: at a fixed value, or at what a series comes to. */
export function getAuxiliaryLines(
  { axesY, displaySetUp }: Pick<ReportModel, 'axesY' | 'displaySetUp'>,
  map: readonly ChartSeries[],
  defaultColor = '#000',
): MarkLine[] {
  return (displaySetUp.auxiliaryLines ?? [])
    .filter(({ enableFlag }) => enableFlag)
    .map((line) => {
      const { name = '', showContents = [], color = '' } = line
      const value = valueOf(line, axesY, map)
      // A fixed value is a text and stays as it was typed. A computed 16.6666666666667 is rounded
      // here, so the label can say 16.67 while `yAxis` keeps the rest.
      const figure = typeof value === 'number' ? roundFigure(value, { displaySetUp }) : value
      const parts = [showContents.includes('NAME') && name, showContents.includes('VALUE') && String(figure)]
      return {
        yAxis: value,
        lineStyle: { color: color || defaultColor },
        label: {
          position: 'insideStartTop',
          color: color || defaultColor,
          // A text with braces would be read as a template.
          formatter: parts.filter(Boolean).join(' ').replaceAll('{', '｛'),
        },
      }
    })
}

const calculations: Record<string, (numbers: number[]) => number | undefined> = {
  SUM: sum,
  AVG: mean,
  MAX: max,
  MIN: min,
}

/**
 * Gives "" for a fixed value without text, a field that is on no Y axis, a series without points,
 * or a calculation that the table above lacks.
 */
function valueOf(
  { componentValue, calculationType }: AuxiliaryLine,
  axesY: ReportModel['axesY'],
  map: readonly ChartSeries[],
): number | string {
  if (componentValue?.type === 'STATIC') {
    const [entry] = componentValue.value ?? []
    return String((entry && 'text' in entry && entry.text) ?? '')
  }
  // Between "<" and ">".
  const componentId = componentValue?.custom?.slice(1, -1)
  if (!componentId) return 0
  const series = map[axesY.findIndex((axis) => axis.componentId === componentId)]
  const numbers = series?.value.map(({ v }) => Number(v))
  const value = numbers?.length ? calculations[calculationType ?? '']?.(numbers) : undefined
  return value === undefined ? '' : withoutNoise(value)
}
