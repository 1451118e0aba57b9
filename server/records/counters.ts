import type { Database } from '../base/database.ts'

interface Counter {
  worksheetId: string
  componentId: string
  /** The day, month or year after which it starts anew; empty when it never does. */
  period: string
}

/** Serial numbers. They count on in memory, and are written together with the records that got them. */
export class Counters {
  readonly #db: Database
  readonly #given = new Map<string, Counter & { last: number }>()

  constructor(db: Database) {
    this.#db = db
  }

  /** A number that was given once isn't given again, not even after its record has gone. */
  next(counter: Counter, start: number): number {
    const { worksheetId, componentId, period } = counter
    const key = JSON.stringify([worksheetId, componentId, period])
    const known =
      this.#given.get(key) ??
      this.#db.get<{ last: number }>(
        'SELECT last FROM serialNumbers WHERE worksheetId = ? AND componentId = ? AND period = ?',
        [worksheetId, componentId, period],
      )
    const last = known ? known.last + 1 : start
    this.#given.set(key, { worksheetId, componentId, period, last })
    return last
  }

  write(): void {
    for (const { worksheetId, componentId, period, last } of this.#given.values()) {
      this.#db.run(
        `INSERT INTO serialNumbers (worksheetId, componentId, period, last) VALUES (?, ?, ?, ?)
         ON CONFLICT DO UPDATE SET last = excluded.last`,
        [worksheetId, componentId, period, last],
      )
    }
  }
}
