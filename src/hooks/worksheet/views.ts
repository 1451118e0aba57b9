import type { Worksheet, WorksheetView } from '@/api/types/worksheets'

/** The views that the app can show. A calendar needs a field to place its records by, which the user may read. */
export function listedViews(worksheet: Pick<Worksheet, 'views' | 'components'> | undefined): WorksheetView[] {
  const { views = [], components = [] } = worksheet ?? {}
  const hidden = components.filter(({ readable }) => readable === false).map(({ id }) => id)
  return views.filter(({ type, extra }) => {
    const start = extra?.startDateComponentId
    return type === 'TABLE' || (type === 'CALENDAR' && start && !hidden.includes(start))
  })
}

/** The ids of the fields that a view doesn't show. */
export function hiddenInView({ components = [] }: Pick<WorksheetView, 'components'>): string[] {
  return components.filter(({ hideFlag }) => hideFlag).map(({ componentId }) => componentId)
}
