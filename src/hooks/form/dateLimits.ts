import { isType, type ComponentModel, type DateLimit, type FieldState, type FieldValues } from '@/core/fields'
import { formatByDateGranularity, parseDateValue } from '@/core/time'
import { coreContext } from '@/locales'

/** The earliest and the latest value of a date or time field, as exact as the field. A limit in an empty or missing field is none. */
export function getDateLimits(
  field: ComponentModel,
  values: Readonly<FieldValues>,
): Pick<FieldState, 'startTime' | 'endTime'> {
  if (!isType(field, 'DATE', 'DATETIME')) return {}
  const { startTime, endTime } = field.extra
  return { startTime: readLimit(startTime, field, values), endTime: readLimit(endTime, field, values) }
}

function readLimit(
  limit: DateLimit | null | undefined,
  field: ComponentModel<'DATE' | 'DATETIME'>,
  values: Readonly<FieldValues>,
) {
  const [fieldId] = limit?.custom?.match(/[^<>\s]+/) ?? []
  const moment = fieldId ? values[fieldId] : limit?.value?.[0]?.text
  if (isType(field, 'DATE')) return formatByDateGranularity(moment, field.extra.dateFormatter, coreContext)
  return (
    parseDateValue(moment, coreContext)?.format(field.extra.type === 'MINUTES' ? 'HH:mm' : 'HH:mm:ss') ?? ''
  )
}
