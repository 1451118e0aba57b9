/*
 * Tries the server by its results: what the data file holds over several openings, and what the
 * app answers to requests for the captcha, the configuration and uploaded pictures. Requests go
 * straight to the app object, so no port is opened. The temporary folder is made anew for each
 * test, though only the first keeps a file in it. Within a test the order of steps matters, as
 * later expectations rest on what earlier steps stored.
 */
import { existsSync, mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, it } from 'vitest'
import { createPlatform } from './app.ts'
import { makeFile, openData } from './base/dataFile.ts'
import { Database } from './base/database.ts'
import { startDemo } from './testClient.ts'

let folder: string
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'platform-'))
})
afterEach(() => rmSync(folder, { recursive: true }))

it('keeps its data over a restart, and puts data of another version aside', () => {
  const file = makeFile(join(folder, 'data.sqlite'))
  const schema = 'CREATE TABLE notes (text TEXT);'
  // Closes the database after reading, so the file is released before the next opening and each
  // handle can be passed in only once.
  const texts = (db: Database) => {
    const rows = db.all<{ text: string }>('SELECT text FROM notes')
    db.close()
    return rows.map(({ text }) => text)
  }
  // Marks a new file: 'first' alone means that it was started afresh.
  const fill = (db: Database) => db.insert('notes', { text: 'first' })

  const db = openData(schema, file, fill)
  db.insert('notes', { text: 'second' })
  db.close()
  // A comment in the schema makes no other version: both rows remain, and 'first' isn't filled in
  // twice.
  expect(texts(openData(`-- What people note.\n${schema}`, file, fill))).toEqual(['first', 'second'])
  expect(texts(openData(`${schema} CREATE TABLE more (text TEXT);`, file, fill))).toEqual(['first'])
  // Going back to the earlier schema doesn't bring its rows back. The file is put aside again, as
  // .old2, because .old is taken and must keep both rows.
  expect(texts(openData(schema, file, fill))).toEqual(['first'])
  expect(texts(new Database(`${file}.old`))).toEqual(['first', 'second'])
  expect(existsSync(`${file}.old2`)).toBe(true)
})

it('refuses what it can’t read, and what is too much', async () => {
  const { app } = createPlatform()
  const send = async (body: string) => (await app.request('/captcha/answer', { method: 'POST', body })).status
  expect(await send('{"id": "1"')).toBe(400)
  // This is valid JSON, but a list has no named fields.
  expect(await send('[]')).toBe(400)
  expect(await send(`{"id": "${'x'.repeat(5_000_000)}"}`)).toBe(413)
})

it.each([
  [{}, 'http://phone.test:4100'],
  [{ 'x-forwarded-proto': 'https', 'x-forwarded-host': 'app.example' }, 'https://app.example'],
  [
    { 'x-forwarded-proto': 'https, http', 'x-forwarded-host': 'app.example:8443' },
    'https://app.example:8443',
  ],
  [{ 'x-forwarded-proto': 'javascript' }, 'http://phone.test:4100'],
])('names the address under which it was found as its endpoints (%o)', async (headers, address) => {
  const { app } = createPlatform()
  const reply = await app.request('http://phone.test:4100/site-config.json', { headers })
  const configuration = await reply.json()
  // Of 'https, http' the first counts, and a protocol such as 'javascript' leaves the request's
  // own address.
  expect(configuration.endpoint).toEqual({ default: address, auth: address })
  expect((await app.request(configuration.theme.appLogo)).headers.get('content-type')).toBe('image/svg+xml')
})

it('stores a picture and makes it the avatar of the one who sent it', async () => {
  const demo = startDemo()
  const call = await demo.signIn('noah')
  const me = 'GET /tenant/api/v1/t/users/me'
  expect((await call(me)).body.data.avatars).toBeUndefined()

  const id = await demo.upload('noah', new File(['<svg/>'], 'me.svg', { type: 'image/svg+xml' }))
  await call('PUT /tenant/api/v1/t/users/me', { nickname: 'Noah', avatar: id })
  const { avatars } = (await call(me)).body.data
  const picture = await demo.app.request(avatars['400'])
  expect(await picture.text()).toBe('<svg/>')
  // Opened as a page of its own, an uploaded drawing can't run scripts.
  expect(picture.headers.get('content-security-policy')).toContain('sandbox')

  // Being signed in isn't enough: the picture exists, but another member uploaded it.
  const other = await demo.signIn('ivy')
  expect((await other('PUT /tenant/api/v1/t/users/me', { avatar: id })).status).toBe(400)
})
