import { settingsOf } from '../fields/isType.ts'
import type { Component, FieldValue } from '../fields/types.ts'
import { formatNumber } from '../numbers.ts'

/** A formula's number as its field shows it. Whatever is no number stands as it is. */
export function formatFormulaValue(formula: Component, value: FieldValue): string {
  if (typeof value !== 'number') return String(value ?? '')
  const settings = settingsOf(formula, 'FORMULA') ?? {}
  const { dataType, point, prefix, suffix } = settings
  return formatNumber(value, dataType === 'DIGIT' ? settings : { point, prefix, suffix })
}
