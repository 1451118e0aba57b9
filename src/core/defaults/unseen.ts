import { findSources } from '../fields/dependencies.ts'
import { hasValue, settingsOf, type ComponentModel } from '../fields/index.ts'
import { readValue, rowsOf } from '../fields/records.ts'
import { systemFields } from '../fields/systemFields.ts'
import type { RecordView } from './calculation.ts'

/**
 * Whether a field is calculated from something that isn't there: it is kept back from whoever has the record open, or belongs
 * to the record around a row that was opened by itself. The server alone can work the field out. Until then, it stays as it
 * was saved, and empty in a new record.
 */
export function readsUnseen(field: ComponentModel, record: RecordView): boolean {
  const filters = settingsOf(field, 'SUMMARY')?.selectRecordFilters ?? []
  const columns = field.type === 'SUMMARY' ? [field.referenceComponentId ?? ''] : []
  const sources = [...findSources(field), ...columns, ...filters.map(({ componentId }) => componentId)]
  // Conditions also name people and fields of other worksheets. Visitors aren't told of either.
  const namesOwnFields =
    field.type !== 'SUMMARY' && (field.defaultValue.type !== 'DYNAMIC' || record.isPartial === true)
  return sources.some((id) => isUnseen(id, record) ?? namesOwnFields)
}

/** Whether the value of a field is kept back from this record's reader. Undefined for an id that no field has here. */
export function isUnseen(id: string, record: RecordView): boolean | undefined {
  const { registry, form, mainRecord, isPartial } = record
  const isSaved = !isNew(record)
  const own = registry.get(id)
  if (own) return (isSaved ? !own.readable : isLeft(own, record)) && !hasValue(form.get(id))
  const holders = [...registry.values()].filter(({ referenceWorksheetComponents: columns }) =>
    columns?.some((column) => column.id === id),
  )
  if (holders.length) return holders.some((holder) => isColumnUnseen(id, holder, record))
  if (mainRecord) return isUnseen(id, mainRecord)
  return isSaved || isPartial ? undefined : false
}

/** What a new record holds was filled in here, hidden fields included. */
export const isNew = ({ form }: RecordView) => !form.get('id') || form.get('operateType') === 'CREATE'

/** Who made a record, and when, the phone learns once it is saved. */
function isLeft({ id, type, ...field }: ComponentModel, record: RecordView): boolean {
  const link = type === 'REFERENCE_FIELD' && record.registry.get(field.referenceRecordId ?? '')
  return (
    (systemFields.has(id) && record.form.get(id) === undefined) ||
    Boolean(record.left?.has(id)) ||
    (link ? isColumnUnseen(field.referenceComponentId ?? '', link, record) : false)
  )
}

/** In a new record, that is what its links didn't bring along. */
function isColumnUnseen(id: string, holder: ComponentModel, record: RecordView): boolean {
  const column = holder.referenceWorksheetComponents?.find((own) => own.id === id)
  if (column?.readable !== false) return false
  if (!isNew(record)) return true
  const links = holder.type === 'SUBFORM' ? [] : rowsOf(record.form.get(holder.id))
  return links.length > 0 && links.every((link) => !hasValue(readValue(link, id)))
}
