import type { FieldValue, FieldValues, SubFormRow } from './types.ts'

/** Forms and new rows hold values by component id; saved records and rows hold them under `fields`. */
export function readValue(record: FieldValues | undefined, id: string): FieldValue {
  return readEntry(record, id) ?? readEntry(record?.fields as FieldValues | undefined, id) ?? null
}

/** A row holds nothing, not even null, in the place of what is left to the server. */
export const isLeftIn = (row: FieldValues, id: string) => id in row && row[id] === undefined

/** What every object inherits is no value: a field may be called "constructor". */
function readEntry(values: FieldValues | undefined, id: string): FieldValue {
  const value = values?.[id]
  return typeof value === 'function' ? undefined : value
}

/** The most rows that a sub-form holds: every save works through all of them. */
export const mostRows = 1000

/** The rows of a sub-form, or the linked records of a reference, that will still be there after saving. */
export function rowsOf(value: FieldValue): SubFormRow[] {
  return Array.isArray(value) ? value.filter((row) => row?.operateType !== 'DELETE') : []
}

/** A value without its deleted rows or links, which stay in a form until it is saved. */
export function readPresent(record: FieldValues | undefined, id: string): FieldValue {
  const value = readValue(record, id)
  return Array.isArray(value) ? rowsOf(value) : value
}
