/*
 * Starts a demo platform within the test process and speaks to it by requests handed straight to
 * the app, without a network port. startDemo creates the platform and returns helpers that build
 * on one another: signIn fetches a token through headersOf and token, then sends its requests
 * through call. The seeded database is made once for this module and copied for the demos that
 * bring neither a database nor a seed, so what one test changes doesn't reach the next. All copies
 * share a folder that goes away after the last test.
 */
import { copyFileSync, mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll } from 'vitest'
import type { Worksheet, WorksheetRecord } from '../src/api/types/worksheets.ts'
import type { Component } from '../src/core/fields/types.ts'
import { createPlatform, type PlatformOptions } from './app.ts'
import { emailOf, password } from './demo/people.ts'
import { seedDemo } from './demo/seed.ts'
import type { Platform } from './platform.ts'
import { readWorksheet } from './worksheets/stored.ts'

interface Answer {
  status: number
  // Tests look into answers of every shape.
  // eslint-disable-next-line @typescript-eslint/no-explicit-any
  body: any
}

type Headers = Record<string, string>

let folder = ''
let copies = 0

/** Filling a platform takes longer than most tests do, so each gets a copy of the first one's data. */
function copyDemoData(): string {
  // The first call seeds and closes the database before it is copied, so that the copy starts from
  // a finished file.
  if (!folder) {
    folder = mkdtempSync(join(tmpdir(), 'demo-'))
    createPlatform({ database: join(folder, 'first'), seed: seedDemo }).close()
  }
  // The counter rises before it is read: the first demo gets copy-1, the second copy-2.
  const copy = join(folder, `copy-${++copies}`)
  copyFileSync(join(folder, 'first'), copy)
  return copy
}

afterAll(() => {
  // The folder stays an empty string if no demo needed a copy, and then there is nothing to
  // remove.
  if (folder) rmSync(folder, { recursive: true, force: true })
})

/** The demo with one field defined in another way. */
export function seedWith(worksheetId: string, componentId: string, changes: Partial<Component>) {
  return (platform: Platform) => {
    seedDemo(platform)
    const fields = readWorksheet(platform.db, worksheetId)!.components
    // The other fields stay as they are. An unknown componentId therefore changes nothing and
    // raises no error.
    const components = fields.map((field) => (field.id === componentId ? { ...field, ...changes } : field))
    platform.db.update('worksheets', worksheetId, { components: JSON.stringify(components) })
  }
}

type Call = ReturnType<typeof startDemo>['call']

/** A saved record with the rows of its sub-forms, which clients ask for apart. */
export async function withRows(call: Call, worksheetId: string, record: WorksheetRecord) {
  const worksheet = `/worksheet/api/v1/t/worksheets/${worksheetId}`
  const { components }: Worksheet = (await call(`GET ${worksheet}`)).body.data
  // One page of 200 rows is asked for; a longer sub-form would come back cut off.
  const query = `relatedRecordFlag=true&recordId=${record.id}&page=1&size=200`
  for (const { id = '', type, readable } of components) {
    if (type !== 'SUBFORM' || !readable) continue
    const rows = await call(`GET ${worksheet}/components/${id}/get_reference_records?${query}`)
    // This changes the record that was passed in, which is also what gets returned.
    record.fields[id] = rows.body.data.records
  }
  return record
}

/** The demo, spoken to as the client does. */
export function startDemo(options?: PlatformOptions) {
  // Either option rules out the copy. With a database alone, seedDemo is still handed over to fill
  // it.
  const bringsData = options?.database ?? options?.seed
  const data = bringsData ? { seed: seedDemo } : { database: copyDemoData() }
  // The options come last, so a seed among them takes the place of seedDemo.
  const { app, control, close } = createPlatform({ ...data, ...options })

  async function call(route: string, body?: object, headers: Headers = {}): Promise<Answer> {
    // The route is method and path in one, such as "GET /users/me". A space within the path would
    // cut it off there, so queries have to be encoded.
    const [method = '', path = ''] = route.split(' ')
    const answer = await app.request(path, {
      method,
      body: body && JSON.stringify(body),
      headers: { 'content-type': 'application/json', ...headers },
    })
    // The body is read as JSON whatever the status, so an answer that isn't JSON makes the test
    // fail here.
    return { status: answer.status, body: await answer.json() }
  }

  async function token(form: Record<string, string>, headers: Headers = {}): Promise<Answer> {
    // The token route takes a form instead of JSON. URLSearchParams as the body sets the matching
    // content type by itself.
    const answer = await app.request('/oauth2/v1/token', {
      method: 'POST',
      body: new URLSearchParams(form),
      headers,
    })
    return { status: answer.status, body: await answer.json() }
  }

  async function headersOf(person: string, organization = '') {
    // The status isn't looked at: a refused sign-in shows up later, as a request with a useless
    // token.
    const { body } = await token({ grant_type: 'password', username: emailOf(person), password })
    return { authorization: `Bearer ${body.access_token}`, 'x-tenant-id': organization }
  }

  /** Calls with a person's token, inside one of their organizations. */
  async function signIn(person: string, organization?: string) {
    const headers = await headersOf(person, organization)
    // Headers given with a single call win over those of the sign-in, so a test can switch the
    // organization for one request.
    return (route: string, form?: object, more?: Headers) => call(route, form, { ...headers, ...more })
  }

  /** What a request for a one-time code carries, or a public form. */
  async function solveCaptcha(service: 'account' | 'form' = 'account') {
    const { id, summands } = (await call(`GET /captcha/task?app=${service}`)).body
    const { body } = await call('POST /captcha/answer', { id, answer: summands[0] + summands[1] })
    return { captchaToken: body.randstr, captchaAuthenticate: body.ticket }
  }

  /** Gives the id of the stored file. */
  async function upload(person: string, file: File): Promise<string> {
    const body = new FormData()
    body.append('file', file)
    body.append('functionName', 'AVATARS')
    const headers = await headersOf(person)
    // No content type is set here, because the request has to add the boundary of the form data to
    // it.
    const answer = await app.request('/tenant/api/v1/t/attachments', { method: 'POST', body, headers })
    return (await answer.json()).data.id
  }

  return { app, call, token, signIn, solveCaptcha, upload, control, close }
}
