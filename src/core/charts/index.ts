import type { EChartsOption } from 'echarts'
import type { ChartInput } from './chartInput.ts'
import { GetBarOption } from './options/bar.ts'
import { GetHorizontalBarOption } from './options/horizontalBar.ts'
import { GetLineOption } from './options/line.ts'
import { GetPieOption } from './options/pie.ts'
import type { ReportType } from './reportModel.ts'

/** How each type of report is drawn. Numerical ones are a list of figures. */
export const optionBuilders: Partial<Record<ReportType, (input: ChartInput) => EChartsOption>> = {
  BAR: GetBarOption,
  LINE: GetLineOption,
  PIE: GetPieOption,
  HORIZONTAL_BAR: GetHorizontalBarOption,
}

export { createChartInput, createNaming, describeChart } from './chartInput.ts'
export { formatMagnitude } from './figures.ts'
export * from './reportModel.ts'
