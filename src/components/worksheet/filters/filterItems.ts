import { getFilterTypes, getValueField } from '@/core/conditions'
import type { FilterCondition, FilterEntry, FilterType, FilterValue } from '@/core/conditions/types'
import { hasValue, settingsOf, type Component, type ComponentModel, type ComponentType } from '@/core/fields'
import { parseDate, toMoment } from '@/core/time'
import { validateValue } from '@/core/validation'
import { coreContext } from '@/locales'
import { shiftPoint } from '../fields/digit/typedNumber'

/** One condition while it is edited. What its field, operator and value are called on the wire is for `toConditions`. */
export interface FilterListItem {
  component: ComponentModel
  filterType: FilterType
  /** How the conditions are joined. All of a list have the same word. */
  spliceType: 'AND' | 'OR'
  /** What the editor of the field's type holds. */
  modelValue?: unknown
  /** The bounds of a range. */
  minModelValue?: string
  maxModelValue?: string
}

const unfiltered: ComponentType[] = ['DIVIDER', 'RICH_TEXT']

/** The fields that conditions can be about. */
export const filterFields = (fields: readonly ComponentModel[]) =>
  fields.filter((field) => field.readable && !unfiltered.includes(field.type) && operatorsOf(field).length)

/** The plain field that a field's values are like: a sum is a number, a linked field is what it shows. */
export const valueFieldOf = (field: ComponentModel): Component | undefined => getValueField(field, [field])

/** A linked field offers what its values can be asked; nothing, when the field that it showed is gone. */
export function operatorsOf(field: ComponentModel): readonly FilterType[] {
  const own = getFilterTypes(field.type)
  if (field.type !== 'REFERENCE_FIELD') return own
  const shown = valueFieldOf(field)
  if (!shown) return []
  // The records that a record of another worksheet links to can't be listed from here.
  const known = getFilterTypes(shown.type === 'REFERENCE_RECORD' ? 'SUBFORM' : shown.type)
  return own.filter((operator) => known.includes(operator))
}

export const createItem = (
  component: ComponentModel,
  spliceType: FilterListItem['spliceType'] = 'AND',
): FilterListItem => ({ component, filterType: operatorsOf(component)[0]!, spliceType })

export const isRange = ({ filterType }: Pick<FilterListItem, 'filterType'>) =>
  filterType === 'RANGE' || filterType === 'NOT_RANGE'

export const needsValue = ({ filterType }: FilterListItem) =>
  filterType !== 'EMPTY' && filterType !== 'NOT_EMPTY'

/** Whether one value is compared, or any number of them. */
export const takesSeveral = ({ component, filterType }: FilterListItem) =>
  component.type === 'MULTIPLE_SELECT' || (filterType !== 'EQUAL' && filterType !== 'NOT_EQUAL')

export function toConditions(items: readonly FilterListItem[]): FilterCondition[] {
  return items.map((item) => {
    const field = valueFieldOf(item.component)
    const bounds = [item.minModelValue, item.maxModelValue]
    return {
      componentId: item.component.id,
      filterType: item.filterType,
      spliceType: item.spliceType,
      value: isRange(item)
        ? toRange(bounds.map((bound) => bound && toStoredNumber(bound, field)))
        : { type: 'STATIC', value: toEntries(item.modelValue, field) },
    }
  })
}

/** Why a value can't be compared with numbers, in the user's language; "" when it can. */
export const findNumberDefect = (text: string, name: string) =>
  validateValue(text, 'numeric', { field: name, locale: coreContext.locale })

/** Why a condition compares with something that is no number, in the user's language; "" when it doesn't. */
export function findDefect({ component, modelValue, minModelValue, maxModelValue }: FilterListItem): string {
  const type = valueFieldOf(component)?.type
  if (type !== 'DIGIT' && type !== 'RATE') return ''
  const numbers = [modelValue, minModelValue, maxModelValue].map((text) => String(text ?? ''))
  return numbers.map((text) => findNumberDefect(text, component.name)).find(Boolean) ?? ''
}

/** "25" typed for a percentage is 0.25. */
const toStoredNumber = (text: string, field?: Component) =>
  settingsOf(field, 'DIGIT')?.showPercent ? shiftPoint(text, -2) : text

export const toRange = (bounds: readonly (string | undefined)[]): FilterValue => ({
  type: 'MULTIPLE',
  multiple: bounds.map((text) => ({ type: 'STATIC', value: [{ text }] })),
})

/** The words of the wire for what an editor holds. Without a value there is one entry that says so. */
export function toEntries(value: unknown, field: Component = { type: 'TEXT' }): FilterEntry[] {
  if (!hasValue(value)) return [{ text: null }]
  const toEntry = entriesByType[field.type] ?? ((element) => ({ text: element }))
  return ([value].flat() as never[]).map((element) => toEntry(element, field))
}

const entriesByType: Partial<Record<ComponentType, (element: never, field: Component) => FilterEntry>> = {
  DIGIT: (text: string, field) => ({ text: toStoredNumber(text, field) }),
  MEMBER: ({ id }: { id: string }) => ({ text: id }),
  DEPARTMENT: ({ id }: { id: string }) => ({ text: id }),
  AREA: ({ code }: { code: string }) => ({ text: code }),
  REFERENCE_RECORD: ({ rowId }: { rowId: string }) => ({ text: rowId }),
  DATE: ({ text, day }: FilterEntry) => {
    const date = text === 'EXACT_DATE' ? parseDate(day, coreContext)?.startOf('day') : undefined
    return { text, day: date ? toMoment(date, coreContext).toISOString() : day }
  },
  TEXT: (text: string) => ({ text: text.trim() }),
}
