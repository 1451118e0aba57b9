import type { FieldValues } from '../../src/core/fields/types.ts'
import type { Database } from '../base/database.ts'

/** A record as it is kept: people, files and linked records are named by their ids. */
export interface StoredRecord {
  id: string
  /** What links and sub-forms name it by. */
  rowId: string
  title: string
  fields: FieldValues
  createdBy: string
  createdAt: string
  lastModifiedBy: string
  lastModifiedAt: string
  ownerBy: string
  creationKey: string | null
}

export interface RecordTable {
  newestFirst: readonly StoredRecord[]
  byId: ReadonlyMap<string, StoredRecord>
  byRowId: ReadonlyMap<string, StoredRecord>
}

/** Searching and filtering read all records of a worksheet, so they stay in memory until one of them changes. */
const tables = new WeakMap<Database, Map<string, RecordTable>>()

const columns = [
  'id',
  'rowId',
  'title',
  'createdBy',
  'createdAt',
  'lastModifiedBy',
  'lastModifiedAt',
  'ownerBy',
  'creationKey',
] as const

export function openTable(db: Database, worksheetId: string): RecordTable {
  const known = tablesOf(db).get(worksheetId)
  if (known) return known
  const newestFirst = readRecords(db, worksheetId)
  const table = {
    newestFirst,
    byId: new Map(newestFirst.map((record) => [record.id, record])),
    byRowId: new Map(newestFirst.map((record) => [record.rowId, record])),
  }
  tablesOf(db).set(worksheetId, table)
  return table
}

function tablesOf(db: Database) {
  const known = tables.get(db) ?? new Map<string, RecordTable>()
  tables.set(db, known)
  return known
}

/** Thousands of rows come out of the database much faster as one text. */
function readRecords(db: Database, worksheetId: string): StoredRecord[] {
  const { heads, bodies } = db.get<{ heads: string; bodies: string | null }>(
    `SELECT json_group_array(json_array(${columns.join(', ')})) AS heads, group_concat(fields) AS bodies
     FROM (SELECT * FROM records WHERE worksheetId = ? ORDER BY _rowid_ DESC)`,
    [worksheetId],
  )!
  const fields = JSON.parse(`[${bodies ?? ''}]`) as FieldValues[]
  return (JSON.parse(heads) as string[][]).map((values, index) => ({
    ...(Object.fromEntries(columns.map((column, place) => [column, values[place]])) as unknown as StoredRecord),
    fields: fields[index] ?? {},
  }))
}

export function addRecords(db: Database, worksheetId: string, records: readonly StoredRecord[]): void {
  db.insertAll('records', records.map((record) => toRow(worksheetId, record)))
  tablesOf(db).delete(worksheetId)
}

export function replaceRecord(db: Database, worksheetId: string, record: StoredRecord): void {
  db.update('records', record.id, toRow(worksheetId, record))
  tablesOf(db).delete(worksheetId)
}

export function removeRecords(db: Database, worksheetId: string, records: readonly StoredRecord[]): void {
  for (const { id } of records) db.run('DELETE FROM records WHERE id = ?', [id])
  tablesOf(db).delete(worksheetId)
}

function toRow(worksheetId: string, { fields, ...record }: StoredRecord) {
  return { ...record, worksheetId, fields: JSON.stringify(fields) }
}
