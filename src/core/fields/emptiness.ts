/** Whether there is anything to show: lists and objects need content, and 0 and false count as nothing. */
export function isNotEmpty(value: unknown): boolean {
  // What every object inherits, as "constructor", is no value.
  if (typeof value === 'function') return false
  if (Array.isArray(value)) return value.length > 0
  return Boolean(value) && (typeof value !== 'object' || JSON.stringify(value) !== '{}')
}

/** Whether a field is filled in. Here 0 is a value. */
export function hasValue(value: unknown): boolean {
  return value === 0 || isNotEmpty(value)
}

/** Whether a field is filled in, by its type: a rating of 0 is none. */
export const isFilledIn = (field: { type: string } | undefined, value: unknown) =>
  field?.type === 'RATE' ? isNotEmpty(value) : hasValue(value)
