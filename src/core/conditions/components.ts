import { pick } from 'es-toolkit'
import { isType } from '../fields/isType.ts'
import { figureFormat } from '../fields/models/computed.ts'
import { systemFields } from '../fields/systemFields.ts'
import type { Component, ComponentType } from '../fields/types.ts'
import { summaryKind } from '../summaries/kinds.ts'
import { isComparedAsText } from './filterTypes.ts'

/** Finds a field of the worksheet, of a sub-form or of a linked worksheet, nearest first. */
export function findComponentDeep(
  components: readonly Component[],
  id: string | undefined,
): Component | undefined {
  if (!id) return undefined
  const own = components.find((component) => component.id === id)
  if (own) return own
  for (const { referenceWorksheetComponents } of components) {
    const child = referenceWorksheetComponents && findComponentDeep(referenceWorksheetComponents, id)
    if (child) return child
  }
  return undefined
}

/** Finds a field that a condition may refer to. */
export const findField = (components: readonly Component[], id: string) =>
  systemFields.get(id) ?? findComponentDeep(components, id)

/** What a calculated number is shown with. */
const labels = ['point', 'showCommas', 'showPercent', 'prefix', 'suffix'] as const

const formulaDateFormats: Record<string, Component> = {
  DATE: { type: 'DATE', extra: { dateFormatter: 'DAY' } },
  DATETIME: { type: 'DATE', extra: { dateFormatter: 'MINUTE' } },
  MINUTE: { type: 'DATETIME' },
  SECOND: { type: 'DATETIME' },
}

/**
 * The plain field that a field's values are like: a linked field's values are those of the field it shows, a sum is a number.
 * Undefined when the values can't be compared.
 */
export function getValueField(component: Component, components: readonly Component[]): Component | undefined {
  const { type, referenceComponent, referenceComponentId } = component
  if (isComparedAsText(type)) return { type: 'TEXT' }
  if (type === 'REFERENCE_FIELD') {
    const shown = referenceComponent ?? findComponentDeep(components, referenceComponentId)
    return shown && shown !== component ? getValueField(shown, components) : undefined
  }
  if (isType(component, 'FORMULA')) {
    const { computeType, format = '', ...shown } = component.extra ?? {}
    return computeType === 'ADD_SUB'
      ? formulaDateFormats[format]
      : { type: 'DIGIT', extra: pick(shown, labels) }
  }
  if (isType(component, 'SUMMARY')) {
    if (summaryKind(component)?.gives !== 'MOMENT') {
      return { type: 'DIGIT', extra: { point: 0, ...pick(figureFormat(component.extra ?? {}), labels) } }
    }
    const summarized =
      systemFields.get(referenceComponentId ?? '') ??
      referenceComponent ??
      findComponentDeep(components, referenceComponentId)
    return summarized
      ? getValueField(summarized, components)
      : { type: 'DATE', extra: { dateFormatter: 'MINUTE' } }
  }
  return component
}

const recordIds = ['rowId', '_id']

/** The field that a condition tests, with the type given by the condition when the worksheet doesn't have it. */
export function getTestedField(
  id: string,
  type: ComponentType | undefined,
  components: readonly Component[],
) {
  if (recordIds.includes(id)) return { id, type: 'REFERENCE_RECORD' } satisfies Component
  const component = findField(components, id) ?? (type && { id, type })
  return component && getValueField(component, components)
}
