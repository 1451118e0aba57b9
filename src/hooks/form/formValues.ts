import { isPlainObject } from 'es-toolkit'
import { shallowReactive } from 'vue'
import { hasValue, type ComponentModel, type FieldValue, type FieldValues } from '@/core/fields'
import { isLeftIn } from '@/core/fields/records'

/**
 * Without a prototype, the browser keeps the values in a table. In a plain object of some hundred fields, it would stop for
 * seconds when their numbers outgrow 31 bits.
 */
export const createValues = (values: FieldValues): FieldValues =>
  shallowReactive(Object.assign(Object.create(null), values))

export const filledIds = (values: FieldValues = {}) =>
  Object.keys(values).filter((id) => hasValue(values[id]))

/** What a row that was filled in before has left to the server. */
export const leftIds = (fields: readonly ComponentModel[], values: FieldValues = {}) =>
  fields.flatMap(({ id }) => (isLeftIn(values, id) ? id : []))

/** An emptied text or list is something to send, too. */
export const isMissing = (value: FieldValue) =>
  value === null || value === undefined || (isPlainObject(value) && Object.keys(value).length === 0)
