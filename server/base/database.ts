import { chunk } from 'es-toolkit'
import sqlite from 'node-sqlite3-wasm'
import type { BindValues } from 'node-sqlite3-wasm'
import type { PageResult } from '../../src/api/types/replies.ts'
import type { Paging } from './paging.ts'

/** Column names come from the code, never from outside. */
type Row = Record<string, string | number | boolean | null | Uint8Array>

/** SQLite with typed rows. Columns are named as the fields that callers read. */
export class Database {
  readonly #connection: sqlite.Database

  /** Without a file the data lives in memory. */
  constructor(file?: string) {
    this.#connection = new sqlite.Database(file)
    // Only one server works with a file, so it needn't be locked and unlocked for each query.
    this.#connection.exec(
      'PRAGMA locking_mode = EXCLUSIVE; PRAGMA foreign_keys = ON; PRAGMA synchronous = OFF',
    )
  }

  all<Result>(sql: string, values?: BindValues): Result[] {
    return this.#connection.all(sql, values) as Result[]
  }

  get<Result>(sql: string, values?: BindValues): Result | undefined {
    return (this.#connection.get(sql, values) ?? undefined) as Result | undefined
  }

  count(sql: string, values?: BindValues): number {
    return this.get<{ count: number }>(`SELECT COUNT(*) AS count FROM (${sql})`, values)?.count ?? 0
  }

  page<Result>(sql: string, values: (string | number | null)[], { page, size }: Paging): PageResult<Result> {
    return {
      records: this.all<Result>(`${sql} LIMIT ? OFFSET ?`, [...values, size, (page - 1) * size]),
      total: this.count(sql, values),
    }
  }

  /** Gives the number of rows that changed. */
  run(sql: string, values?: BindValues): number {
    return this.#connection.run(sql, values).changes
  }

  insert(table: string, row: Row): void {
    this.insertAll(table, [row])
  }

  /** Rows of the same columns, many at once. */
  insertAll(table: string, rows: Row[]): void {
    const columns = Object.keys(rows[0] ?? {})
    const places = `(${columns.map(() => '?').join(', ')})`
    for (const batch of chunk(rows, 50)) {
      this.#connection.run(
        `INSERT INTO ${table} (${columns.join(', ')}) VALUES ${batch.map(() => places).join(', ')}`,
        batch.flatMap((row) => Object.values(row)),
      )
    }
  }

  update(table: string, id: string, changes: Row): void {
    const columns = Object.keys(changes).map((column) => `${column} = ?`)
    if (!columns.length) return
    this.run(`UPDATE ${table} SET ${columns.join(', ')} WHERE id = ?`, [...Object.values(changes), id])
  }

  execute(script: string): void {
    this.#connection.exec(script)
  }

  /** A number that the file keeps for whoever opens it. */
  get version(): number {
    return this.get<{ user_version: number }>('PRAGMA user_version')?.user_version ?? 0
  }

  set version(version: number) {
    this.#connection.exec(`PRAGMA user_version = ${version}`)
  }

  /** All of it or nothing. Inside another transaction it belongs to that one. */
  transaction<Result>(work: () => Result): Result {
    if (this.#connection.inTransaction) return work()
    this.#connection.exec('BEGIN')
    try {
      const result = work()
      this.#connection.exec('COMMIT')
      return result
    } catch (error) {
      this.#connection.exec('ROLLBACK')
      throw error
    }
  }

  close(): void {
    this.#connection.close()
  }
}
