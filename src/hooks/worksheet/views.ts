import type { Worksheet, WorksheetView } from '@/api/types/worksheets'

/** The views that the app can show. A calendar needs a field to place its records by. */
export function listedViews(worksheet: Pick<Worksheet, 'views'> | undefined): WorksheetView[] {
  return (worksheet?.views ?? []).filter(
    ({ type, extra }) => type === 'TABLE' || (type === 'CALENDAR' && extra?.startDateComponentId),
  )
}

/** The ids of the fields that a view doesn't show. */
export function hiddenInView({ components = [] }: Pick<WorksheetView, 'components'>): string[] {
  return components.filter(({ hideFlag }) => hideFlag).map(({ componentId }) => componentId)
}
