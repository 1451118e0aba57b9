import { newId } from '../base/ids.ts'
import type { Database } from '../base/database.ts'
import { addRecords, openTable, type StoredRecord } from '../records/table.ts'
import type { StoredWorksheet } from './stored.ts'

export interface Place {
  applicationId: string
  sectionId: string | null
  position: number
}

type NewIds = ReadonlyMap<string, string>

/** Copies worksheets with their views. Links among them lead to the copies, all others stay as they are. */
export function copyWorksheets(
  db: Database,
  originals: StoredWorksheet[],
  place: (original: StoredWorksheet) => Place & { name: string },
): NewIds {
  const newIds: NewIds = new Map(originals.map(({ id }) => [id, newId()]))
  for (const original of originals) {
    const { id, hide, icon, iconColor, components, businessRules, switches } = original
    db.insert('worksheets', {
      id: newIds.get(id)!,
      ...place(original),
      icon,
      iconColor,
      hide,
      components: JSON.stringify(components, (key, value) => newIds.get(worksheetId(key, value)) ?? value),
      businessRules: JSON.stringify(businessRules),
      switches: JSON.stringify(switches.map((config) => ({ ...config, viewIds: [] }))),
    })
    db.run(
      `INSERT INTO views (id, worksheetId, position, name, type, settings)
       SELECT lower(hex(randomblob(12))), ?, position, name, type, settings FROM views WHERE worksheetId = ?`,
      [newIds.get(id)!, id],
    )
  }
  return newIds
}

/** Where definitions name a worksheet. */
const worksheetId = (key: string, value: unknown) =>
  key === 'referenceWorksheetId' || key === 'targetWorksheetId' ? String(value) : ''

/** The worksheets that hold the rows of its sub-forms. */
export function findRowWorksheets(
  { components }: StoredWorksheet,
  find: (id?: string) => StoredWorksheet | undefined,
): StoredWorksheet[] {
  return components.flatMap(({ type, referenceWorksheetId }) =>
    type === 'SUBFORM' ? (find(referenceWorksheetId) ?? []) : [],
  )
}

const mostRecords = 100

/** Copies the newest records of a worksheet into its copy, with the rows of their sub-forms. */
export function copyRecords(
  db: Database,
  worksheet: StoredWorksheet,
  rowWorksheets: StoredWorksheet[],
  newIds: NewIds,
): void {
  const records = openTable(db, worksheet.id).newestFirst.slice(0, mostRecords)
  const rowIds = new Set(records.flatMap(({ fields }) => Object.values(fields).flat()))
  const parts = [
    { original: worksheet, records },
    ...rowWorksheets.map((original) => ({
      original,
      records: openTable(db, original.id).newestFirst.filter(({ rowId }) => rowIds.has(rowId)),
    })),
  ]
  const newRowIds = new Map(parts.flatMap((part) => part.records.map(({ rowId }) => [rowId, newId()])))

  for (const { original, records } of parts) {
    const links = original.components.filter(({ referenceWorksheetId = '' }) => newIds.has(referenceWorksheetId))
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
            ((record.fields[id] ?? []) as string[]).flatMap((rowId) => newRowIds.get(rowId) ?? []),
          ]),
        ),
      },
    })
    // The table gives the newest first, and the order of adding is what makes a record new.
    addRecords(db, newIds.get(original.id)!, records.map(copy).reverse())
  }
}
