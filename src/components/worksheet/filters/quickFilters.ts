import type { WorksheetView } from '@/api/types/worksheets'
import type { FilterCondition } from '@/core/conditions/types'
import { hasValue, type ComponentModel, type ComponentType } from '@/core/fields'
import { toEntries, toRange, valueFieldOf } from './filterItems'

/** The fields that a view is filtered by quickly, as far as they are still there. */
export const quickFieldsOf = <Field extends { id?: string; readable?: boolean }>(
  { quickFilters }: WorksheetView,
  fields: readonly Field[],
): Field[] =>
  (quickFilters ?? []).flatMap(
    ({ componentId }) => fields.find(({ id, readable }) => readable !== false && id === componentId) ?? [],
  )

/** Texts that are found by a part of them. Of all others the whole has to be known. */
const partlyKnown: ComponentType[] = ['TEXT', 'SERIAL_NUMBER']

/** The condition that a quick filter sets: none without a value. No stars are none, too. */
export function toQuickConditions(component: ComponentModel, value: unknown): FilterCondition[] {
  const given = typeof value === 'string' ? value.trim() : value
  if (!hasValue(given) || (component.type === 'RATE' && !given)) return []
  const field = valueFieldOf(component) ?? component
  const { type } = field
  const isRange = type === 'DATE' || type === 'DATETIME'
  return [
    {
      componentId: component.id,
      filterType: isRange ? 'RANGE' : partlyKnown.includes(component.type) ? 'CONTAIN' : 'EQUAL',
      spliceType: 'AND',
      value: isRange
        ? { ...toRange(given as string[]), value: [] }
        : { type: 'STATIC', value: toEntries(given, field) },
    },
  ]
}
