import { isType } from '../../../src/core/fields/isType.ts'
import { systemFields } from '../../../src/core/fields/systemFields.ts'
import type { Component, FieldValue } from '../../../src/core/fields/types.ts'
import type { Database } from '../../base/database.ts'
import type { StoredWorksheet } from '../../worksheets/stored.ts'
import { openTable, pickLinked, type StoredRecord } from '../table.ts'

/**
 * The field whose value a component shows. A code shows another one of its record, and never anything older; what every
 * record has may be among them. Undefined when that field is gone.
 */
export function findShownField(
  components: readonly Component[],
  component: Component,
): Component | undefined {
  if (!isType(component, 'DATA_BARCODE')) return component
  const { referenceComponentId: codedId = '' } = component
  return (
    components.find(({ id }) => id === codedId) ??
    systemFields.get(codedId) ??
    (codedId === 'rowId' ? { id: codedId, type: 'TEXT' } : undefined)
  )
}

/**
 * Reads a field of many records: what it follows is found once. One that shows a field of a linked record follows that
 * record, unless it keeps what it was when it was linked.
 */
export function createReader(
  db: Database,
  worksheet: StoredWorksheet,
  component: Component,
): (record: StoredRecord) => FieldValue {
  const field = findShownField(worksheet.components, component)
  if (!field) return () => null
  const { id = '', referenceRecordId = '', referenceComponentId = '' } = field
  if (id === 'rowId' || systemFields.has(id)) return (record) => record[id as 'rowId']
  const isFollowing = isType(field, 'REFERENCE_FIELD') && field.extra?.type !== 'STORAGE'
  if (!isFollowing) return ({ fields }) => fields[id] ?? null
  const link = worksheet.components.find((own) => own.id === referenceRecordId)
  if (!link?.referenceWorksheetId) return () => null
  const linkedTable = openTable(db, link.referenceWorksheetId)
  return ({ fields }) =>
    pickLinked(linkedTable, fields[referenceRecordId])[0]?.fields[referenceComponentId] ?? null
}
