import { newId } from '../base/ids.ts'
import type { Database } from '../base/database.ts'
import type { NewIds } from './worksheets.ts'
import type { StoredWorksheet } from '../worksheets/stored.ts'
import { addRecords, openTable, rowIdsIn, type StoredRecord } from '../records/table.ts'

const mostRecords = 100

/** Copies the newest records of a worksheet into its copy, with the rows of their sub-forms. */
export function copyRecords(
  db: Database,
  worksheet: StoredWorksheet,
  rowWorksheets: StoredWorksheet[],
  newIds: NewIds,
): void {
  const newest = openTable(db, worksheet.id).newestFirst.slice(0, mostRecords)
  const rowIds = new Set(newest.flatMap(({ fields }) => Object.values(fields).flat()))
  const parts = [
    { original: worksheet, records: newest },
    ...rowWorksheets.map((original) => ({
      original,
      records: openTable(db, original.id).newestFirst.filter(({ rowId }) => rowIds.has(rowId)),
    })),
  ]
  const newRowIds = new Map(parts.flatMap((part) => part.records.map(({ rowId }) => [rowId, newId()])))

  for (const { original, records } of parts) {
    const links = original.components.filter(({ referenceWorksheetId = '' }) =>
      newIds.has(referenceWorksheetId),
    )
    const copy = (record: StoredRecord): StoredRecord => ({
      ...record,
      id: newId(),
      rowId: newRowIds.get(record.rowId)!,
      creationKey: null,
      fields: {
        ...record.fields,
        ...Object.fromEntries(
          links.map(({ id = '' }) => [
            id,
            rowIdsIn(record, id).flatMap((rowId) => newRowIds.get(rowId) ?? []),
          ]),
        ),
      },
    })
    // The table gives the newest first, and the order of adding is what makes a record new.
    addRecords(db, newIds.get(original.id)!, records.map(copy).reverse())
    // The copies keep their serial numbers, so new records count on from there.
    db.run(
      `INSERT INTO serialNumbers (worksheetId, componentId, period, last)
       SELECT ?, componentId, period, last FROM serialNumbers WHERE worksheetId = ?`,
      [newIds.get(original.id)!, original.id],
    )
  }
}
