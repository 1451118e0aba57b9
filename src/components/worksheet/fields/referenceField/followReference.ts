import type { Component, FieldValue } from '@/core/fields'
import { shownComponent } from '@/core/formulas/fields'
import { parseDate } from '@/core/time'
import { coreContext } from '@/locales'

const moments = ['createdAt', 'lastModifiedAt']

/** A field that shows one of a linked record looks like that one, however far away it is. Every other field stands for itself. */
export function followReference(field: Component, value: FieldValue): [field: Component, value: FieldValue] {
  if (field.type !== 'REFERENCE_FIELD') return [field, value]
  const moment =
    moments.includes(field.id ?? '') && parseDate(value, coreContext)?.format('YYYY-MM-DD HH:mm:ss')
  return [shownComponent(field), moment || value]
}
