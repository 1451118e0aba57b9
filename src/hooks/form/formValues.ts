import { isEqual, isPlainObject } from 'es-toolkit'
import { shallowReactive } from 'vue'
import { hasValue, type FieldValue, type FieldValues } from '@/core/fields'

/**
 * Without a prototype, the browser keeps the values in a table. In a plain object of some hundred fields, it would stop for
 * seconds when their numbers outgrow 31 bits.
 */
export const createValues = (values: FieldValues): FieldValues =>
  shallowReactive(Object.assign(Object.create(null), values))

export const isSame = (one: FieldValue, other: FieldValue) =>
  one === other || (!hasValue(one) && !hasValue(other)) || isEqual(one, other)

/** An emptied text or list is something to send, too. */
export const isMissing = (value: FieldValue) =>
  value === null || value === undefined || (isPlainObject(value) && Object.keys(value).length === 0)
