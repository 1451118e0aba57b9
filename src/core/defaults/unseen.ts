import { findSources } from '../fields/dependencies.ts'
import { hasValue, settingsOf, type ComponentModel } from '../fields/index.ts'
import type { RecordView } from './calculation.ts'

/**
 * Whether a field of a saved record is calculated from something that isn't there: it is kept back from whoever has the
 * record open, or belongs to the record around a row that was opened by itself. The field stays as it was saved then: the
 * server alone can work it out.
 */
export function readsUnseen(field: ComponentModel, record: RecordView): boolean {
  const filters = settingsOf(field, 'SUMMARY')?.selectRecordFilters ?? []
  const columns = field.type === 'SUMMARY' ? [field.referenceComponentId ?? ''] : []
  const sources = [...findSources(field), ...columns, ...filters.map(({ componentId }) => componentId)]
  // Conditions also name people and fields of other worksheets.
  const namesOwnFields = field.type !== 'SUMMARY' && field.defaultValue.type !== 'DYNAMIC'
  return sources.some((id) => isUnseen(id, record) ?? namesOwnFields)
}

/** Whether the value of a field is kept back from this record's reader. Undefined for an id that no field has here. */
export function isUnseen(id: string, { registry, form, mainRecord }: RecordView): boolean | undefined {
  // A new record holds nothing that wasn't filled in here.
  const isSaved = Boolean(form.get('id')) && form.get('operateType') !== 'CREATE'
  const own = registry.get(id)
  if (own) return isSaved && !own.readable && !hasValue(form.get(id))
  for (const { referenceWorksheetComponents: columns } of registry.values()) {
    const column = columns?.find((other) => other.id === id)
    if (column) return isSaved && column.readable === false
  }
  if (mainRecord) return isUnseen(id, mainRecord)
  return isSaved ? undefined : false
}
