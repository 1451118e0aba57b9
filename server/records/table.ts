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
  newestFirst: StoredRecord[]
  readonly byId: Map<string, StoredRecord>
  readonly byRowId: Map<string, StoredRecord>
}

/** Searching and filtering read all records of a worksheet, so these stay in memory once they were read. */
const tables = new WeakMap<Database, Map<string, KeptTable>>()

export const openTable = (db: Database, worksheetId: string): RecordTable => keepTable(db, worksheetId)

/** What a link or a sub-form of a record names: the `rowId` of each. */
export const rowIdsIn = (record: StoredRecord | undefined, fieldId = ''): string[] =>
  (record?.fields[fieldId] ?? []) as string[]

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

function keepTable(db: Database, worksheetId: string): KeptTable {
  const known = tables.get(db) ?? new Map<string, KeptTable>()
  tables.set(db, known)
  let table = known.get(worksheetId)
  if (!table) {
    const newestFirst = readRecords(db, worksheetId)
    table = {
      newestFirst,
      byId: new Map(newestFirst.map((record) => [record.id, record])),
      byRowId: new Map(newestFirst.map((record) => [record.rowId, record])),
    }
    known.set(worksheetId, table)
  }
  return table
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

/** Adds records to the file, the newest last. */
export function addRecords(db: Database, worksheetId: string, records: readonly StoredRecord[]): void {
  db.insertAll(
    'records',
    records.map((record) => ({ id: record.id, worksheetId, content: JSON.stringify(record) })),
  )
  forgetTable(db, worksheetId)
}

/** It is read anew when somebody asks for it. */
export function forgetTable(db: Database, worksheetId: string): void {
  tables.get(db)?.delete(worksheetId)
}

/** Only in memory: a new record comes first, all others keep their place. */
export function keepRecord(db: Database, worksheetId: string, record: StoredRecord): void {
  const { newestFirst, byId, byRowId } = keepTable(db, worksheetId)
  const before = byId.get(record.id)
  if (before) newestFirst[newestFirst.indexOf(before)] = record
  else newestFirst.unshift(record)
  byId.set(record.id, record)
  byRowId.set(record.rowId, record)
}

export function dropRecords(db: Database, worksheetId: string, records: readonly StoredRecord[]): void {
  if (!records.length) return
  const table = keepTable(db, worksheetId)
  for (const { id, rowId } of records) {
    table.byId.delete(id)
    table.byRowId.delete(rowId)
  }
  table.newestFirst = table.newestFirst.filter(({ id }) => table.byId.has(id))
}
