import { groupBy, partition } from 'es-toolkit'
import type { Database } from '../base/database.ts'
import { Counters } from './counters.ts'
import { dropRecords, forgetTable, keepRecord, openTable, type StoredRecord } from './table.ts'

/** Without `before` the record is new, without `now` it has gone. */
export interface RecordChange {
  worksheetId: string
  before?: StoredRecord
  now?: StoredRecord
}

/**
 * Does work that changes records, and writes all that belongs to it at once or nothing. Meanwhile the changed records are
 * read like all others, so that one can follow from the other.
 */
export async function changeRecords(db: Database, work: (changes: Changes) => Promise<void>): Promise<void> {
  const changes = new Changes(db)
  try {
    await work(changes)
    changes.write()
  } catch (error) {
    changes.undo()
    throw error
  }
}

export class Changes {
  readonly counters: Counters
  readonly #db: Database
  readonly #steps: RecordChange[] = []
  readonly #others: (() => void)[] = []

  constructor(db: Database) {
    this.#db = db
    this.counters = new Counters(db)
  }

  /** A record that is new, or takes the place of what it was. */
  put(worksheetId: string, now: StoredRecord): void {
    const before = openTable(this.#db, worksheetId).byId.get(now.id)
    this.#steps.push({ worksheetId, before, now })
    keepRecord(this.#db, worksheetId, now)
  }

  remove(worksheetId: string, records: readonly StoredRecord[]): void {
    this.#steps.push(...records.map((before) => ({ worksheetId, before })))
    dropRecords(this.#db, worksheetId, records)
  }

  /** What else is written together with the records, after them. */
  also(write: () => void): void {
    this.#others.push(write)
  }

  /** What a piece of work changes. */
  during(work: () => void): RecordChange[] {
    const start = this.#steps.length
    work()
    return this.#steps.slice(start)
  }

  /** What has become of each record. */
  get all(): RecordChange[] {
    const changed = new Map<string, RecordChange>()
    for (const { worksheetId, before, now } of this.#steps) {
      const { id } = (now ?? before)!
      const earlier = changed.get(id)
      changed.set(id, { worksheetId, before: earlier ? earlier.before : before, now })
    }
    return [...changed.values()]
  }

  write(): void {
    this.#db.transaction(() => {
      const added: { id: string; worksheetId: string; content: string }[] = []
      for (const { worksheetId, before, now } of this.all) {
        const content = JSON.stringify(now)
        if (!now) this.#db.run('DELETE FROM records WHERE id = ?', [before?.id ?? ''])
        else if (before) this.#db.update('records', now.id, { content })
        else added.push({ id: now.id, worksheetId, content })
      }
      this.#db.insertAll('records', added)
      this.counters.write()
      for (const write of this.#others) write()
    })
  }

  /** Only in memory. Tens of thousands of records aren't read anew because one was refused. */
  undo(): void {
    const byWorksheet = groupBy(this.all, ({ worksheetId }) => worksheetId)
    for (const [worksheetId, changed] of Object.entries(byWorksheet)) {
      // The table doesn't know any more where a removed record stood, and is read anew.
      if (changed.some(({ now }) => !now)) {
        forgetTable(this.#db, worksheetId)
        continue
      }
      const [replaced, added] = partition(changed, ({ before }) => before !== undefined)
      for (const { before } of replaced) keepRecord(this.#db, worksheetId, before!)
      dropRecords(
        this.#db,
        worksheetId,
        added.map(({ now }) => now!),
      )
    }
  }
}
