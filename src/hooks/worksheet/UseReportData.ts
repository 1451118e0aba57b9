import { WorksheetApi } from '@/api/WorksheetApi'
import type { ChartSeries, ReportData, ReportModel } from '@/core/charts'

/** A chart's figures with a series at least. */
export type DrawableData = ReportData & { map: ChartSeries[] }

/** Has the server work out what a report says. */
export function UseReportData() {
  const api = WorksheetApi.getInstance()

  async function getData({ id }: Pick<ReportModel, 'id'>) {
    const { data: chartDetail } = await api.getReportDataById(id, { reportId: id })
    return { isShowChart: hasFigures(chartDetail), chartDetail }
  }

  return { getData }
}

/** Without them a field that the report needs is gone, or there are no records. */
function hasFigures({ map }: ReportData): boolean {
  if (!map) return false
  return Array.isArray(map) ? map.some(({ value }) => value.length > 0) : map.value !== null
}
