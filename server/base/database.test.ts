/*
 * Tries the database in memory where its two caches could go stale: prepared statements after an
 * error or past their limit, and kept values after a write, a rollback or a lack of room.
 */
import { expect, it } from 'vitest'
import { Database } from './database.ts'

it('asks again after a refusal, and after more questions than it remembers', () => {
  const db = new Database()
  db.execute('CREATE TABLE people (id TEXT PRIMARY KEY)')
  db.insert('people', { id: 'grace' })

  // The first failure drops the prepared statement, so the second run shows that a new one takes
  // its place.
  for (let time = 0; time < 2; time++) expect(() => db.insert('people', { id: 'grace' })).toThrow('UNIQUE')
  db.insert('people', { id: 'budi' })

  // With 1200 different texts, the limit of 500 statements is passed more than once. The count
  // query has to be prepared anew each time they are forgotten.
  for (let count = 0; count < 1200; count++) {
    expect(db.get(`SELECT ${count} AS count`)).toEqual({ count })
    expect(db.count('SELECT * FROM people WHERE id > ?', ['c'])).toBe(1)
  }
  db.close()
})

it('keeps what it read until something changes that it may follow from, or is undone', () => {
  const db = new Database()
  db.execute('CREATE TABLE roles (id TEXT); CREATE TABLE records (id TEXT)')
  const countRoles = () => db.keep('roles', () => db.count('SELECT * FROM roles'))
  const kept = db.keep('list', () => [])

  // `records` is an everyday table, so the very same array must come back. `roles` isn't one, so
  // its count is read anew.
  db.insert('records', { id: 'one' })
  expect(db.keep('list', () => [])).toBe(kept)

  db.insert('roles', { id: 'one' })
  expect(countRoles()).toBe(1)
  const undone = () =>
    db.transaction(() => {
      db.run('DELETE FROM roles')
      // This keeps a 0 that the rollback makes wrong. Unless it is forgotten, the last count would
      // not be 1.
      expect(countRoles()).toBe(0)
      throw new Error('undone')
    })
  expect(undone).toThrow('undone')
  expect(countRoles()).toBe(1)
  db.close()
})

it('says that no room is left, and goes on with what was stored', () => {
  const db = new Database()
  db.execute('CREATE TABLE roles (id TEXT); PRAGMA max_page_count = 10')
  const countRoles = () => db.keep('roles', () => db.count('SELECT * FROM roles'))
  const write = () =>
    db.transaction(() => {
      db.insert('roles', { id: 'one' })
      expect(countRoles()).toBe(1)
      // Too long for ten pages, so the whole transaction fails and the count of 1 kept inside it
      // must go too.
      db.insert('roles', { id: 'x'.repeat(100_000) })
    })
  expect(write).toThrow('full')
  expect(countRoles()).toBe(0)
  db.close()
})
