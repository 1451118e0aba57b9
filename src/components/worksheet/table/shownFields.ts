import type { WorksheetView } from '@/api/types/worksheets'
import type { ComponentModel } from '@/core/fields'

const mostOnCard = 3

const isDrawable = ({ readable, type }: ComponentModel) => readable && type !== 'DIVIDER'

/** The fields that stand under the title of every record's card. */
export function cardFields(
  fields: readonly ComponentModel[],
  hiddenIds: readonly string[],
): ComponentModel[] {
  return fields.filter((field) => isDrawable(field) && !hiddenIds.includes(field.id)).slice(0, mostOnCard)
}

/** The columns of a view's grid. A view that shows no field at all gives every field a column. */
export function gridColumns(
  fields: readonly ComponentModel[],
  view: Pick<WorksheetView, 'components'> | undefined,
): ComponentModel[] {
  const shown = new Set(
    view?.components?.filter(({ hideFlag }) => !hideFlag).map(({ componentId }) => componentId),
  )
  return fields.filter((field) => isDrawable(field) && (!shown.size || shown.has(field.id)))
}
