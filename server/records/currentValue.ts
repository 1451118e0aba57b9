import type { Component, FieldValue, FieldValues } from '../../src/core/fields/types.ts'
import type { Database } from '../base/database.ts'
import type { StoredWorksheet } from '../worksheets/stored.ts'
import { findLinked } from './table.ts'

/** A field that shows one of a linked record follows that record, unless it keeps what it was when it was linked. */
export function currentValue(
  db: Database,
  worksheet: StoredWorksheet,
  component: Component,
  fields: FieldValues,
): FieldValue {
  const { id = '', type, extra, referenceRecordId = '', referenceComponentId = '' } = component
  if (type !== 'REFERENCE_FIELD' || extra?.type === 'STORAGE') return fields[id] ?? null
  const link = worksheet.components.find((own) => own.id === referenceRecordId)
  if (!link?.referenceWorksheetId) return null
  const [linked] = findLinked(db, link.referenceWorksheetId, fields[referenceRecordId])
  return linked?.fields[referenceComponentId] ?? null
}
