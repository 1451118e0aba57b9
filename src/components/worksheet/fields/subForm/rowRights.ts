import type { ComponentPermission, Worksheet } from '@/api/types/worksheets'
import { peopleTypes, settingsOf, type ComponentModel } from '@/core/fields'
import type { SubFormComponentModel } from '@/core/fields/models/linked'
import type { RuleEffects } from '@/core/rules'

type RowPermission = ComponentPermission['referenceWorksheetPermission']

/** The limits that a role sets for the rows of a field. Only roles that an application made itself have any. */
export function findRowPermission(
  { worksheetPermission }: Pick<Worksheet, 'worksheetPermission'>,
  fieldId: string,
  role?: string,
): RowPermission {
  if (role !== 'CUSTOM') return undefined
  const limits = worksheetPermission?.componentPermissions ?? []
  return limits.find(({ componentId }) => componentId === fieldId)?.referenceWorksheetPermission
}

const mostColumns = 3

/** The columns that stand in the table: the first ones that the user may see. A row's own page has them all. */
export function tableColumns(
  field: SubFormComponentModel,
  permission: RowPermission,
  effects: Record<string, RuleEffects>,
  isPublic: boolean,
): ComponentModel[] {
  const isWithheld = (id: string) =>
    permission?.componentPermissions?.find(({ componentId }) => componentId === id)?.readFlag === false
  return field.referenceWorksheetComponents
    .filter((column) => {
      const { id, type, readable } = column
      const isDrawable = type !== 'DIVIDER' && settingsOf(column, 'REFERENCE_RECORD')?.present !== 'TABLE'
      const isOpen = readable && !(isPublic && peopleTypes.includes(type))
      const isVisible = isOpen && !isWithheld(id) && effects[id]?.readable !== false
      return isDrawable && isVisible && field.referenceShowComponentIds.includes(id)
    })
    .slice(0, mostColumns)
}
