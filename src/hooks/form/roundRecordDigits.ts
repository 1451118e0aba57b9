import type { Component, FieldValue, FieldValues } from '@/core/fields'

/** A record's page shows numbers with no more decimals than their fields have. */
export function roundRecordDigits(fields: readonly Component[], values: FieldValues): FieldValues {
  const rounded = { ...values }
  for (const { id = '', type, extra } of fields) {
    if (type !== 'DIGIT' || !(extra?.point > 0) || !values[id]) continue
    // 12.5% is kept as 0.125.
    rounded[id] = roundDecimals(values[id], Number(extra!.point) + (extra!.showPercent ? 2 : 0))
  }
  return rounded
}

/** Moves the point in the number's text, where 1.005 lies on the half. Halves go up: -2.5 becomes -2. */
function roundDecimals(value: FieldValue, decimals: number): FieldValue {
  const rounded = Number(`${Math.round(Number(`${value}e${decimals}`))}e-${decimals}`)
  return Number.isNaN(rounded) ? value : rounded
}
