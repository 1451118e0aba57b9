import { hasValue } from '../fields/emptiness.ts'
import { isType } from '../fields/isType.ts'
import { chosenOptions, isSelect, sumOptionScores } from '../fields/options.ts'
import { readPresent } from '../fields/records.ts'
import type { Component, ComponentType, FieldValues } from '../fields/types.ts'
import { formatByDateGranularity } from '../time/index.ts'
import { findField, getTestedField, getValueField } from './components.ts'
import type { ConditionContext, FilterCondition } from './types.ts'

type Resolution = Omit<ConditionContext, 'locale'>

/**
 * The conditions with plain values in place of references to the signed-in user and to fields of the record being filled in.
 * Only such conditions can be sent to the server. One whose field doesn't exist stays as it is.
 */
export function resolveConditionValues(
  conditions: readonly FilterCondition[],
  values: FieldValues,
  context: Resolution,
) {
  return conditions.map((condition) => resolveCondition(condition, values, context))
}

function resolveCondition(
  condition: FilterCondition,
  values: FieldValues,
  context: Resolution,
): FilterCondition {
  const { components, currentUser } = context
  const names = findNames(condition)
  if (!names.length) return condition

  if (names.includes('NULL')) return isNobody(condition)
  const special = names.find((name) => name === 'WORKSHEET_PUBLIC' || name === 'WORKFLOW')
  if (special) return withTexts(condition, [special])
  if (names.includes('CURRENT_USER')) return currentUser ? withTexts(condition, [currentUser.id]) : condition

  const name = names.find((own) => findField(components, own)) ?? names[0]!
  // Read even if the field is unknown here: its value may be kept back, and reading tells so.
  const value = readPresent(values, name)
  const source = findField(components, name)
  if (!source) return condition
  const target = getTestedField(condition.componentId, condition.componentType, components)
  return withTexts(condition, describeValue(source, value, target?.type, context))
}

/** "<customer>" and the like, without their brackets. */
const findNames = ({ value }: Pick<FilterCondition, 'value'>): string[] =>
  value?.custom?.match(/[^<>\s]+/g) ?? []

const withTexts = (condition: FilterCondition, texts: unknown[]): FilterCondition => ({
  ...condition,
  value: { type: 'STATIC', value: texts.map((text) => ({ text })) },
})

const isNobody = (condition: FilterCondition): FilterCondition => ({
  ...condition,
  filterType: condition.filterType.startsWith('NOT_') ? 'NOT_EMPTY' : 'EMPTY',
  value: { type: 'STATIC' },
})

type Named = {
  id?: string
  rowId?: string
  name?: string
  nickname?: string
  title?: string
  address?: string
  code?: string
}

/** A field's value in the words that a field of another type is compared with. */
function describeValue(
  component: Component,
  value: unknown,
  target: ComponentType | undefined,
  context: Resolution,
): unknown[] {
  if (!hasValue(value)) return []
  const source = getValueField(component, context.components) ?? component
  const elements = [value].flat() as (Named | string | null)[]
  const pick = (read: (element: Named) => unknown) =>
    elements.map((element) => (typeof element === 'object' && element ? (read(element) ?? element) : element))

  const isText = target === 'TEXT' || target === 'TELEPHONE'
  if (target === 'REFERENCE_RECORD') return pick(({ rowId }) => rowId)
  if (target === 'MEMBER' || target === 'DEPARTMENT') return pick(({ id }) => id)
  if (target === 'AREA') return pick(({ code }) => code)

  if (isType(source, 'DATE')) {
    return [formatByDateGranularity(value, isText ? 'DAY' : source.extra?.dateFormatter, context)]
  }
  if (isSelect(source)) {
    if (isText) return chosenOptions(source, value).map((option) => option.value)
    if (target === 'DIGIT' || target === 'RATE') return [sumOptionScores(source, value)]
  }
  return isText
    ? pick(({ name, nickname, address, title }) => name ?? nickname ?? address ?? title)
    : elements
}
