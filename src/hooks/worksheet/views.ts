import type { ViewType, Worksheet, WorksheetView } from '@/api/types/worksheets'

type ListedView = WorksheetView & { type: ViewType }

/** By type, whether a view can be shown. A calendar needs a field to place its records by, which the user may read. */
const isReady: Record<ViewType, (view: WorksheetView, fields: Worksheet['components']) => boolean> = {
  TABLE: () => true,
  CALENDAR({ extra }, fields) {
    const start = extra?.startDateComponentId
    return Boolean(start) && !fields.some(({ id, readable }) => id === start && readable === false)
  },
}

/** The views that the app can show. */
export function listedViews({
  views = [],
  components = [],
}: Partial<Pick<Worksheet, 'views' | 'components'>> = {}): ListedView[] {
  return views.filter(
    (view): view is ListedView =>
      Object.hasOwn(isReady, view.type) && isReady[view.type as ViewType](view, components),
  )
}

/** The ids of the fields that a view doesn't show. */
export function hiddenInView({ components = [] }: Pick<WorksheetView, 'components'>): string[] {
  return components.filter(({ hideFlag }) => hideFlag).map(({ componentId }) => componentId)
}
