import type { FieldValue, FieldValues } from '../../src/core/fields/types.ts'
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
  /** Names one wish to create a record, however often it was sent. */
  creationKey: string | null
}

export interface RecordTable {
  readonly newestFirst: readonly StoredRecord[]
  readonly byId: ReadonlyMap<string, StoredRecord>
  readonly byRowId: ReadonlyMap<string, StoredRecord>
}

/** It is changed in place: one save may touch hundreds of records among tens of thousands. */
interface KeptTable extends RecordTable {
  readonly newestFirst: StoredRecord[]
  byId: Map<string, StoredRecord>
  byRowId: Map<string, StoredRecord>
}

/** Searching and filtering read all records of a worksheet, so these stay in memory once they were read. */
const tables = new WeakMap<Database, Map<string, KeptTable>>()

export function openTable(db: Database, worksheetId: string): RecordTable {
  return tablesOf(db).get(worksheetId) ?? keep(db, worksheetId, readRecords(db, worksheetId))
}

/** The records that the value of a link or a sub-form names, as far as they are still there. */
export function findLinked(db: Database, worksheetId: string, rowIds: FieldValue): StoredRecord[] {
  return pickLinked(openTable(db, worksheetId), rowIds)
}

export function pickLinked({ byRowId }: RecordTable, rowIds: FieldValue): StoredRecord[] {
  return ((rowIds ?? []) as string[]).flatMap((rowId) => byRowId.get(rowId) ?? [])
}

/** What an earlier request with the same key has made. */
export function findCreated(
  db: Database,
  worksheetId: string,
  creationKey: string | null,
  userId: string,
): StoredRecord | undefined {
  if (!creationKey) return undefined
  return openTable(db, worksheetId).newestFirst.find(
    (record) => record.creationKey === creationKey && record.createdBy === userId,
  )
}

function keep(db: Database, worksheetId: string, newestFirst: StoredRecord[]): RecordTable {
  const table = {
    newestFirst,
    byId: new Map(newestFirst.map((record) => [record.id, record])),
    byRowId: new Map(newestFirst.map((record) => [record.rowId, record])),
  }
  tablesOf(db).set(worksheetId, table)
  return table
}

function tablesOf(db: Database) {
  const known = tables.get(db) ?? new Map<string, KeptTable>()
  tables.set(db, known)
  return known
}

/** Thousands of rows come out of the database much faster as one text. */
function readRecords(db: Database, worksheetId: string): StoredRecord[] {
  const found = db.get<{ contents: string | null }>(
    `SELECT group_concat(content) AS contents
     FROM (SELECT content FROM records WHERE worksheetId = ? ORDER BY rowid DESC)`,
    [worksheetId],
  )
  return JSON.parse(`[${found?.contents ?? ''}]`)
}

/** Changes of records that belong together: all of them or none. */
export function changeRecords(db: Database, change: () => void): void {
  try {
    db.transaction(change)
  } catch (error) {
    tablesOf(db).clear()
    throw error
  }
}

/** The last one is the newest. */
export function addRecords(db: Database, worksheetId: string, records: readonly StoredRecord[]): void {
  db.insertAll(
    'records',
    records.map((record) => ({ id: record.id, worksheetId, content: JSON.stringify(record) })),
  )
  const table = tablesOf(db).get(worksheetId)
  if (!table) return
  for (const record of records) {
    table.newestFirst.unshift(record)
    name(table, record)
  }
}

export function replaceRecord(db: Database, worksheetId: string, record: StoredRecord): void {
  db.update('records', record.id, { content: JSON.stringify(record) })
  const table = tablesOf(db).get(worksheetId)
  const place = table?.newestFirst.indexOf(table.byId.get(record.id)!) ?? -1
  if (!table || place < 0) return
  table.newestFirst[place] = record
  name(table, record)
}

export function removeRecords(db: Database, worksheetId: string, records: readonly StoredRecord[]): void {
  const ids = new Set(records.map(({ id }) => id))
  for (const id of ids) db.run('DELETE FROM records WHERE id = ?', [id])
  const table = tablesOf(db).get(worksheetId)
  if (table && ids.size)
    keep(
      db,
      worksheetId,
      table.newestFirst.filter(({ id }) => !ids.has(id)),
    )
}

function name({ byId, byRowId }: KeptTable, record: StoredRecord): void {
  byId.set(record.id, record)
  byRowId.set(record.rowId, record)
}
