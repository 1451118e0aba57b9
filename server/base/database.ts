import { rmSync, writeFileSync } from 'node:fs'
import { chunk } from 'es-toolkit'
import sqlite from 'node-sqlite3-wasm'
import type { BindValues } from 'node-sqlite3-wasm'
import type { PageResult } from '../../src/api/types/replies.ts'
import { foldText } from '../../src/core/words.ts'
import type { Paging } from './paging.ts'

/** Column names come from the code, never from outside. */
type Row = Record<string, string | number | boolean | null | Uint8Array>

/** Far more than the server has. Those that hold a list of values are new each time. */
const mostStatements = 500
const mostKept = 100

/** What people write to as they work. It says nothing of what they may do, nor of what their records are made of. */
const everydayTables = new Set([
  'attachments',
  'captchas',
  'creations',
  'messages',
  'objectPieces',
  'objects',
  'oneTimeCodes',
  'openedApplications',
  'processRuns',
  'processTasks',
  'recordLogs',
  'records',
  'serialNumbers',
  'sessionTokens',
  'sessions',
  'tries',
])

const changedTable = /^\s*(?:UPDATE|DELETE FROM|(?:INSERT(?: OR \w+)?|REPLACE) INTO)\s+(\w+)/

/** SQLite with typed rows. Columns are named as the fields that callers read. */
export class Database {
  readonly #connection: sqlite.Database
  readonly #file?: string
  readonly #statements = new Map<string, sqlite.Statement>()
  readonly #kept = new Map<string, unknown>()

  /** Without a file the data lives in memory. */
  constructor(file?: string) {
    this.#connection = new sqlite.Database(file)
    this.#file = file
    // Only one server works with a file, so it needn't be locked and unlocked for each query. What was confirmed has
    // reached the disk: with a write-ahead log that takes half a millisecond, without one ten.
    this.#execute(
      'PRAGMA locking_mode = EXCLUSIVE; PRAGMA journal_mode = WAL; PRAGMA synchronous = FULL; PRAGMA foreign_keys = ON',
    )
    this.#connection.function('fold', (text) => foldText(String(text ?? '')), { deterministic: true })
  }

  /** Statements stay prepared: that takes longer than most of them run. */
  #use<Result>(sql: string, work: (statement: sqlite.Statement) => Result): Result {
    let statement = this.#statements.get(sql)
    if (!statement) {
      if (this.#statements.size === mostStatements) this.#forgetStatements()
      statement = this.#connection.prepare(sql)
      this.#statements.set(sql, statement)
    }
    try {
      return work(statement)
    } catch (error) {
      // It can't be used again.
      this.#statements.delete(sql)
      try {
        statement.finalize()
      } catch {
        // It only repeats what went wrong.
      }
      throw this.#explain(error)
    }
  }

  #execute(script: string): void {
    try {
      this.#connection.exec(script)
    } catch (error) {
      throw this.#explain(error)
    }
  }

  /** SQLite says no more than that it couldn't write. The system says why: the disk may be full. */
  #explain(error: unknown): unknown {
    if (!this.#file || !String(error).includes('disk I/O error')) return error
    const trial = `${this.#file}.trial`
    try {
      writeFileSync(trial, new Uint8Array(100_000))
      return error
    } catch (reason) {
      return reason
    } finally {
      rmSync(trial, { force: true })
    }
  }

  #forgetStatements(): void {
    for (const statement of this.#statements.values()) statement.finalize()
    this.#statements.clear()
  }

  all<Result>(sql: string, values?: BindValues): Result[] {
    return this.#use(sql, (statement) => statement.all(values)) as Result[]
  }

  get<Result>(sql: string, values?: BindValues): Result | undefined {
    return this.all<Result>(sql, values)[0]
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

  /** What nearly every request reads and few change. It is read anew after each change that isn't an everyday one. */
  keep<Value>(name: string, read: () => Value): Value {
    if (!this.#kept.has(name)) {
      const value = read()
      if (this.#kept.size === mostKept) this.#kept.clear()
      this.#kept.set(name, value)
    }
    return this.#kept.get(name) as Value
  }

  /** Gives the number of rows that changed. */
  run(sql: string, values?: BindValues): number {
    if (!everydayTables.has(changedTable.exec(sql)?.[1] ?? '')) this.#kept.clear()
    return this.#use(sql, (statement) => statement.run(values)).changes
  }

  insert(table: string, row: Row): void {
    this.insertAll(table, [row])
  }

  /** Rows of the same columns, many at once. */
  insertAll(table: string, rows: Row[]): void {
    const columns = Object.keys(rows[0] ?? {})
    const places = `(${columns.map(() => '?').join(', ')})`
    for (const batch of chunk(rows, 50)) {
      this.run(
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
    this.#kept.clear()
    this.#execute(script)
  }

  /** A number that the file keeps for whoever opens it. */
  get version(): number {
    return this.get<{ user_version: number }>('PRAGMA user_version')?.user_version ?? 0
  }

  set version(version: number) {
    this.#execute(`PRAGMA user_version = ${version}`)
  }

  /** All of it or nothing. Inside another transaction it belongs to that one. */
  transaction<Result>(work: () => Result): Result {
    if (this.#connection.inTransaction) return work()
    this.#execute('BEGIN')
    try {
      const result = work()
      this.#execute('COMMIT')
      return result
    } catch (error) {
      this.#kept.clear()
      // Where there was no room to write, SQLite has taken everything back already.
      if (this.#connection.inTransaction) this.#execute('ROLLBACK')
      throw error
    }
  }

  /** Leaves one file behind, which can be copied and opened by others. Without room for that, the log stays beside it. */
  close(): void {
    this.#forgetStatements()
    try {
      this.#execute('PRAGMA journal_mode = DELETE')
    } finally {
      this.#connection.close()
    }
  }
}
