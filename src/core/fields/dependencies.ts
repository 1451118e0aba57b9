import { findReferences } from '../formulas/references.ts'
import type { Component, DefaultValueSetting } from './types.ts'

/** The fields that a field's value or default is calculated from. */
export function findSources({ type, extra = {}, defaultValue = {} }: Component): string[] {
  if (type === 'FORMULA') {
    const { digitValue, calculateValue, startValue, endValue } = extra
    const operands = [digitValue?.custom ? digitValue : calculateValue, startValue, endValue]
    return operands.flatMap((operand) => [...findInTemplate(operand?.custom), ...findNamed(operand?.extra)])
  }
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

function findNamed(fields: DefaultValueSetting['extra']): string[] {
  return (fields ?? []).flatMap(({ componentId }) => componentId ?? [])
}

function findInTemplate(template: unknown): string[] {
  if (typeof template !== 'string') return []
  return findReferences(template).flatMap(({ fieldId, tableId }) => (tableId ? [fieldId, tableId] : fieldId))
}
