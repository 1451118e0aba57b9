import type { ComponentModel, FieldState, FieldValues } from '@/core/fields'
import { formatByDateGranularity, parseDateValue } from '@/core/time'

interface DateLimit {
  type?: 'STATIC' | 'CUSTOM'
  value?: { text?: string }[]
  /** "<component id>": the field that holds the limit. */
  custom?: string
}

/** The earliest and the latest value of a date or time field, as exact as the field. A limit in an empty or missing field is none. */
export function getDateLimits(
  field: ComponentModel,
  values: Readonly<FieldValues>,
): Pick<FieldState, 'startTime' | 'endTime'> {
  if (field.type !== 'DATE' && field.type !== 'DATETIME') return {}
  const { startTime, endTime } = field.extra
  return { startTime: readLimit(startTime, field, values), endTime: readLimit(endTime, field, values) }
}

function readLimit(
  limit: DateLimit | null | undefined,
  { type, extra }: ComponentModel,
  values: Readonly<FieldValues>,
) {
  const [fieldId] = limit?.custom?.match(/[^<>\s]+/) ?? []
  const moment = fieldId ? values[fieldId] : limit?.value?.[0]?.text
  if (type === 'DATE') return formatByDateGranularity(moment, extra.dateFormatter)
  return parseDateValue(moment)?.format(extra.type === 'MINUTES' ? 'HH:mm' : 'HH:mm:ss') ?? ''
}
