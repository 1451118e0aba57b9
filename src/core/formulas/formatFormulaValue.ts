import type { Component, FieldValue } from '../fields/types.ts'
import { formatNumber } from '../numbers.ts'

/** A formula's number as its field shows it. Whatever is no number stands as it is. */
export function formatFormulaValue({ extra = {} }: Component, value: FieldValue): string {
  if (typeof value !== 'number') return String(value ?? '')
  const { point, prefix, suffix } = extra
  return formatNumber(value, extra.dataType === 'DIGIT' ? extra : { point, prefix, suffix })
}
