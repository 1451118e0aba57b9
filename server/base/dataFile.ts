import { createHash } from 'node:crypto'
import { existsSync, renameSync, rmSync } from 'node:fs'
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

/** Copies a file that no server works with. The log beside it is read, too: a killed server may have left changes there. */
export function copyData(file: string, copy: string): void {
  unlock(file)
  const db = new Database(file)
  db.copyTo(copy)
  db.close()
}

/** The lock is left behind by a server that was killed while it wrote. */
const unlock = (file: string) => rmSync(`${file}.lock`, { recursive: true, force: true })

/** A file with tables of another version is put aside: the platform starts afresh and nothing is lost. */
function makeReady(file: string, version: number): void {
  unlock(file)
  if (!existsSync(file)) return

  const db = new Database(file)
  const isCurrent = db.version === version
  db.close()
  if (isCurrent) return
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
