import type { Worksheet, WorksheetView } from '@/api/types/worksheets'

/** The views that the app can show. A calendar needs a field to place its records by. */
export function listedViews(worksheet: Pick<Worksheet, 'views'> | undefined): WorksheetView[] {
  return (worksheet?.views ?? []).filter(
    ({ type, extra }) => type === 'TABLE' || (type === 'CALENDAR' && extra?.startDateComponentId),
  )
}
