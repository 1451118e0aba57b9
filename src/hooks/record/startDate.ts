import type { Worksheet } from '@/api/types/worksheets'
import { isType, type Component } from '@/core/fields'
import { findLimits, mayWrite } from '../form/fieldPermissions'

/** The field that a day of a calendar belongs to, where the user may fill it in. In any other one, the day wouldn't be saved. */
export function findOpenDate(
  { components, worksheetPermission }: Pick<Worksheet, 'components' | 'worksheetPermission'>,
  role: string | undefined,
  componentId = '',
): Component<'DATE'> | undefined {
  const field = components.find(({ id }) => id === componentId)
  const limit = findLimits(worksheetPermission, { role, state: 'create' }).get(componentId)
  const isOpen = field && !field.systemFlag && field.editable !== false && mayWrite(limit, 'create')
  return isOpen && isType(field, 'DATE') ? field : undefined
}
