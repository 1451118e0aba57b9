import { isType } from '../../../src/core/fields/isType.ts'
import type { Component, FieldValue, FieldValues } from '../../../src/core/fields/types.ts'
import type { Database } from '../../base/database.ts'
import type { StoredWorksheet } from '../../worksheets/stored.ts'
import { openTable, pickLinked } from '../table.ts'

/** A field that shows one of a linked record follows that record, unless it keeps what it was when it was linked. */
export function currentValue(
  db: Database,
  worksheet: StoredWorksheet,
  component: Component,
  fields: FieldValues,
): FieldValue {
  return createReader(db, worksheet, component)(fields)
}

/** The same for many records: what the field follows is found once. */
export function createReader(
  db: Database,
  worksheet: StoredWorksheet,
  component: Component,
): (fields: FieldValues) => FieldValue {
  const { id = '', referenceRecordId = '', referenceComponentId = '' } = component
  // A code shows another field of its record, and never anything older.
  const coded =
    isType(component, 'DATA_BARCODE') && worksheet.components.find((own) => own.id === referenceComponentId)
  if (coded) return createReader(db, worksheet, coded)
  const isFollowing = isType(component, 'REFERENCE_FIELD') && component.extra?.type !== 'STORAGE'
  if (!isFollowing) return (fields) => fields[id] ?? null
  const link = worksheet.components.find((own) => own.id === referenceRecordId)
  if (!link?.referenceWorksheetId) return () => null
  const linkedTable = openTable(db, link.referenceWorksheetId)
  return (fields) =>
    pickLinked(linkedTable, fields[referenceRecordId])[0]?.fields[referenceComponentId] ?? null
}
