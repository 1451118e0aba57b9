import {
  hasValue,
  type ComponentModel,
  type ComponentRegistry,
  type FieldValue,
  type FieldValues,
  type SubFormRow,
} from '../fields/index.ts'
import { keptBack, NotHere } from '../fields/notHere.ts'
import { isLeftIn, readValue, rowsOf } from '../fields/records.ts'
import { systemFields } from '../fields/systemFields.ts'
import type { FieldOfRecord } from '../formulas/fields.ts'
import type { FieldReference } from '../formulas/references.ts'
import type { RecordView } from './calculation.ts'

/** The value of a field, as calculations read it. Throws a `NotHere` where that isn't known. */
export function readField(record: RecordView, id: string): FieldValue {
  const held = record.form.get(id)
  if (held instanceof NotHere) throw held
  // Deleted rows stay in a form until it is saved.
  const value = Array.isArray(held) ? rowsOf(held) : held
  if (hasValue(value) || isGiven(record, id, value)) return value
  throw keptBack
}

/** Whether a field that holds nothing is empty. */
function isGiven({ registry, isSaved, isPartial }: RecordView, id: string, value: FieldValue) {
  // Who made a record, and when, is known once it is saved.
  if (systemFields.has(id)) return value !== null && value !== undefined
  const field = registry.get(id)
  // A new record was filled in here, its hidden fields included. Where not all are told of, the hidden ones are merely named.
  return field?.readable || !(isPartial || (field && isSaved))
}

/** Finds a field in the record, else in the one around it. */
export function findField(record: RecordView, { fieldId, tableId }: FieldReference): FieldOfRecord | null {
  const id = tableId ?? fieldId
  const holder = findHolder(record, id)
  const component = holder.registry.get(id)
  if (!tableId) {
    const value = readField(holder, id)
    return component ? { component, value } : null
  }
  const [first] = openEntries(holder, id)
  const own = holder.form.get(fieldId)
  const value = hasValue(own) || !first ? own : readField(first, fieldId)
  const column = component?.referenceWorksheetComponents?.find((column) => column.id === fieldId)
  return column ? { component: column, value } : null
}

/** All values of a record, laid over those of the record around it. Each is read when it is asked for. */
export function readValues(record: RecordView): FieldValues {
  const read = (id: string) => withoutWayBack(readField(findHolder(record, id), id))
  return new Proxy({}, { get: (_, id) => (id === 'fields' ? undefined : read(String(id))) })
}

/** The rows of a sub-form, or the records behind a link. */
export function openEntries(record: RecordView, id: string): RecordView[] {
  const holder = record.registry.get(id)
  const entries = readField(record, id)
  const registry = holder && Array.isArray(entries) && toRegistry(holder)
  return registry ? entries.map((entry) => openEntry(record, holder, entry, registry)) : []
}

/** One of them as a record of its own, with what is known of it here. */
export const openEntry = (
  record: RecordView,
  holder: ComponentModel,
  entry: SubFormRow,
  registry = toRegistry(holder),
): RecordView => ({
  registry,
  form: { get: (id) => (isLeftIn(entry, id) ? keptBack : readValue(entry, id)) },
  mainRecord: record,
  isSaved: holder.type !== 'SUBFORM' || entry.operateType !== 'CREATE',
  isPartial: record.isPartial,
})

const toRegistry = ({ referenceWorksheetComponents }: ComponentModel): ComponentRegistry =>
  new Map(((referenceWorksheetComponents ?? []) as ComponentModel[]).map((column) => [column.id, column]))

const findHolder = (record: RecordView, id: string): RecordView =>
  record.mainRecord && !record.registry.has(id) ? findHolder(record.mainRecord, id) : record

/** A new record also shows the one that it was opened from. Until that is saved, nothing can be found by it. */
function withoutWayBack(value: FieldValue) {
  return Array.isArray(value) ? value.filter((entry) => !entry?.toWayProduce || entry.rowId) : value
}
