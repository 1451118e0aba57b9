import { findReferences } from '../formulas/references.ts'
import { isType } from './isType.ts'
import type { FilterCondition } from '../conditions/types.ts'
import type { Component, DefaultValueSetting } from './types.ts'

/** The fields that a field's value or default is calculated from. */
export function findSources(field: Component): string[] {
  if (isType(field, 'FORMULA')) {
    const { digitValue, calculateValue, startValue, endValue } = field.extra ?? {}
    const operands = [digitValue?.custom ? digitValue : calculateValue, startValue, endValue]
    return operands.flatMap((operand) => [...findInTemplate(operand?.custom), ...findNamed(operand?.extra)])
  }
  if (isType(field, 'SUMMARY')) return findInFilters(field.extra?.selectRecordFilters)
  const { defaultValue = {} } = field
  switch (defaultValue.type) {
    case 'CUSTOM':
      return findInTemplate(defaultValue.custom)
    case 'FORMULA':
      return findInTemplate(defaultValue.formula)
    case 'DYNAMIC':
      return findNamed(defaultValue.extra)
    default:
      return []
  }
}

/** What the rows of a summary are compared with may stand in the record around them. */
function findInFilters(filters: FilterCondition[] | null | undefined): string[] {
  return (filters ?? []).flatMap(({ value }) => [
    ...findInTemplate(value?.custom),
    ...findNamed(value?.extra),
  ])
}

/** The fields that the calculated columns of a sub-form read: those of a row, or of the record around it. */
export function findSourcesOfRows({ referenceWorksheetComponents }: Component): string[] {
  return (referenceWorksheetComponents ?? []).flatMap((column) =>
    ['FORMULA', 'SUMMARY', 'TEXT_COMB'].includes(column.type) ? findSources(column) : [],
  )
}

function findNamed(fields: DefaultValueSetting['extra']): string[] {
  return (fields ?? []).flatMap(({ componentId }) => componentId ?? [])
}

function findInTemplate(template: unknown): string[] {
  if (typeof template !== 'string') return []
  return findReferences(template).flatMap(({ fieldId, tableId }) => (tableId ? [fieldId, tableId] : fieldId))
}
