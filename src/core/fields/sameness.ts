import { isEqual } from 'es-toolkit'
import { parseNumber } from '../numbers.ts'
import { hasValue } from './emptiness.ts'
import { NotHere } from './notHere.ts'
import type { Component, FieldValue } from './types.ts'

export const isSame = (one: FieldValue, other: FieldValue) =>
  one === other || (isNothing(one) && isNothing(other)) || isEqual(one, other)

const isNothing = (value: FieldValue) => !(value instanceof NotHere) && !hasValue(value)

/** Whether a field says what it said before. A number is typed and calculated as a text with all its decimals, and saved without. */
export function saysSame(field: Component | undefined, one: FieldValue, other: FieldValue) {
  const read = (value: FieldValue) => (field?.type === 'DIGIT' ? (parseNumber(value) ?? value) : value)
  return isSame(read(one), read(other))
}
