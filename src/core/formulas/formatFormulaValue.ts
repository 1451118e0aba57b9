import type { Component, FieldValue } from '../fields/types.ts'
import { formatDecimals, formatThousands, toPercent } from '../numbers.ts'

/** A formula's number as its field shows it. Whatever is no number stands as it is. */
export function formatFormulaValue({ extra = {} }: Component, value: FieldValue): string {
  if (typeof value !== 'number') return String(value ?? '')
  const { dataType, point, prefix, suffix } = extra
  const isPercentage = extra.showPercent && dataType === 'DIGIT'
  const number = formatDecimals(isPercentage ? toPercent(value) : value, point)
  const grouped = extra.showCommas && dataType === 'DIGIT' ? formatThousands(number) : number
  return [prefix, isPercentage ? `${grouped}%` : grouped, suffix].filter(Boolean).join(' ')
}
