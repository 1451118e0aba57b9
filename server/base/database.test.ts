import { expect, it } from 'vitest'
import { Database } from './database.ts'

it('asks again after a refusal, and after more questions than it remembers', () => {
  const db = new Database()
  db.execute('CREATE TABLE people (id TEXT PRIMARY KEY)')
  db.insert('people', { id: 'grace' })

  for (let time = 0; time < 2; time++) expect(() => db.insert('people', { id: 'grace' })).toThrow('UNIQUE')
  db.insert('people', { id: 'budi' })

  for (let count = 0; count < 1200; count++) {
    expect(db.get(`SELECT ${count} AS count`)).toEqual({ count })
    expect(db.count('SELECT * FROM people WHERE id > ?', ['c'])).toBe(1)
  }
  db.close()
})
