import { mayTouch, mayWriteField } from '../worksheets/rights.ts'
import type { RecordDesk } from './desk.ts'
import { openTable, rowIdsIn, type StoredRecord } from './table.ts'

/** Whether the caller may change or delete a record. The row of a sub-form belongs to another one, and changes that too. */
export function mayChange(
  { db, catalogue, worksheet, rights }: RecordDesk,
  record: StoredRecord,
  wish: 'edit' | 'delete',
): boolean {
  const { userId } = catalogue
  return (
    mayTouch(rights[wish], userId, record) &&
    catalogue
      .holdersOf(worksheet)
      .every(({ worksheet: { id: holderId, applicationId }, field: { id = '' } }) => {
        const holder = openTable(db, holderId).newestFirst.find((own) =>
          rowIdsIn(own, id).includes(record.rowId),
        )
        const limits = catalogue.rightsIn({ id: holderId, applicationId })
        return !holder || (mayTouch(limits.edit, userId, holder) && mayWriteField(limits, id, 'edit'))
      })
  )
}
