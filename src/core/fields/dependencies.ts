import { referencePattern } from '../formulas/references.ts'
import type { Component, DefaultValueSetting } from './types.ts'

/** The fields that a field's value or default is calculated from. */
export function findSources({ type, extra = {}, defaultValue = {} }: Component): string[] {
  if (type === 'FORMULA') {
    const { digitValue, calculateValue, startValue, endValue } = extra
    const operands = [digitValue?.custom ? digitValue : calculateValue, startValue, endValue]
    return operands.flatMap((operand) => [...findReferences(operand?.custom), ...findNamed(operand?.extra)])
  }
  switch (defaultValue.type) {
    case 'CUSTOM':
      return findReferences(defaultValue.custom)
    case 'FORMULA':
      return findReferences(defaultValue.formula)
    case 'DYNAMIC':
      return findNamed(defaultValue.extra)
    default:
      return []
  }
}

function findNamed(fields: DefaultValueSetting['extra']): string[] {
  return (fields ?? []).flatMap(({ componentId }) => componentId ?? [])
}

function findReferences(template: unknown): string[] {
  if (typeof template !== 'string') return []
  const references = template.matchAll(new RegExp(referencePattern, 'g'))
  return [...references].flatMap(([, fieldId, tableId]) =>
    [fieldId, tableId].filter((id) => id !== undefined),
  )
}
