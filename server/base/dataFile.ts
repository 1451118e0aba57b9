import { createHash } from 'node:crypto'
import { closeSync, existsSync, mkdirSync, openSync, realpathSync, renameSync, rmSync } from 'node:fs'
import { dirname } from 'node:path'
import { Database } from './database.ts'

/** Opens the platform's data. When there is none yet, `fill` gets a database with empty tables, and all of it or nothing stays. */
export function openData(schema: string, file: string | undefined, fill: (db: Database) => void): Database {
  const version = createHash('sha256').update(withoutRemarks(schema)).digest().readInt32BE()
  if (file) makeReady(file, version)

  const db = new Database(file)
  if (db.version !== version) {
    db.transaction(() => {
      db.execute(schema)
      fill(db)
      db.version = version
    })
  }
  return db
}

/** Only what defines the tables tells one version from another. */
const withoutRemarks = (schema: string) => schema.replace(/--.*/g, '').replace(/\s+/g, ' ').trim()

/**
 * Gives the file's own path, whatever links lead to it, and makes it where there is none yet. SQLite writes further files
 * beside it, which have to be found again by every path.
 */
export function makeFile(path: string): string {
  mkdirSync(dirname(path), { recursive: true })
  closeSync(openSync(path, 'a'))
  return realpathSync(path)
}

/** A file with tables of another version is put aside: the platform starts afresh and nothing is lost. */
function makeReady(file: string, version: number): void {
  // The lock is left behind by a server that was killed while it wrote.
  rmSync(`${file}.lock`, { recursive: true, force: true })
  if (!existsSync(file)) return

  const db = new Database(file)
  const isFree = db.version === version || !db.count('SELECT name FROM sqlite_schema')
  db.close()
  if (isFree) return
  const kept = findFreeName(`${file}.old`)
  renameSync(file, kept)
  console.log(`The data file was made by another version. It is kept as ${kept}.`)
}

/** An older copy is never written over. */
function findFreeName(name: string): string {
  let free = name
  for (let count = 2; existsSync(free); count++) free = `${name}${count}`
  return free
}
