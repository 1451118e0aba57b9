import { round } from 'es-toolkit/compat'
import { settingsOf, type Component, type FieldValues } from '@/core/fields'

/** A record's page shows numbers with no more decimals than their fields have. */
export function roundRecordDigits(fields: readonly Component[], values: FieldValues): FieldValues {
  const rounded = { ...values }
  for (const field of fields) {
    const { id = '' } = field
    const { point, showPercent } = settingsOf(field, 'DIGIT') ?? {}
    if (!(Number(point) > 0) || !values[id]) continue
    // 12.5% is kept as 0.125.
    const number = round(Number(values[id]), Number(point) + (showPercent ? 2 : 0))
    if (!Number.isNaN(number)) rounded[id] = number
  }
  return rounded
}
