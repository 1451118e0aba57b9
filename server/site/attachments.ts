import { extname } from 'node:path'
import { Hono, type Context } from 'hono'
import type { Attachment } from '../../src/core/fields/types.ts'
import type { PictureSizes } from '../../src/api/types/replies.ts'
import type { SignedIn } from '../access/caller.ts'
import type { Database } from '../base/database.ts'
import { readJson, readParts, type Fields } from '../base/fields.ts'
import { newId } from '../base/ids.ts'
import { Refusal } from '../base/refusal.ts'
import { reply } from '../base/reply.ts'
import type { Platform } from '../platform.ts'
import { readObject } from './objects.ts'
import { siteAddress } from './siteAddress.ts'

const largest = 20 * 1024 * 1024

/** Systems allow names of 255 characters, and some count otherwise than others. */
const longestName = 1000

/** Where a stored picture can be fetched. The local server keeps one size and serves it for all. */
function addressesOf(c: Context, id: string): PictureSizes {
  const address = `${siteAddress(c).origin}/files/${id}`
  return { 400: address, original: address }
}

/** The documents that can be shown. They carry no scripts. */
export const previewTypes = new Map([
  ['pdf', 'application/pdf'],
  ['txt', 'text/plain'],
])

/** A stored file as records show it. */
export function describeFile(c: Context, file: Pick<Attachment, 'id' | 'name' | 'size'>): Attachment {
  const extension = extname(file.name).slice(1).toLowerCase()
  const { original } = addressesOf(c, file.id)
  const preview = previewTypes.has(extension) && { previewUrl: `${original}/preview/${extension}` }
  return { ...file, extension, url: { original, ...preview } }
}

/** The stored file with an id, as records show it. */
export function findFile(c: Context, db: Database, id: string): Attachment | undefined {
  const file = db.get<Pick<Attachment, 'id' | 'name' | 'size'>>(
    `SELECT id, name, coalesce(size, length(content)) AS size
     FROM attachments LEFT JOIN objects ON key = objectKey WHERE id = ?`,
    [id],
  )
  return file && describeFile(c, file)
}

/** What is in a stored file, for work that takes it in as a whole. Nothing of one that is too large for that. */
export function readFile(db: Database, id: string): Uint8Array {
  const file = db.get<{ content: Uint8Array; objectKey: string | null; size: number }>(
    `SELECT content, objectKey, coalesce(size, 0) AS size
     FROM attachments LEFT JOIN objects ON key = objectKey WHERE id = ?`,
    [id],
  )
  if (!file || file.size > largest) return new Uint8Array()
  return file.objectKey ? Buffer.concat([...readObject(db, file.objectKey, 0, file.size)]) : file.content
}

/** For people and organizations, which may have no picture. */
export function pictureSizes(c: Context, id: string | null): PictureSizes | undefined {
  return id ? addressesOf(c, id) : undefined
}

/** The id of a picture that the caller has uploaded. */
export function readOwnPicture(db: Database, userId: string, fields: Fields, name: string): string {
  const id = fields.required(name)
  if (!db.count('SELECT id FROM attachments WHERE id = ? AND ownerId = ?', [id, userId])) {
    throw new Refusal(400, 'invalidValue', { field: name })
  }
  return id
}

/** For members, whose pictures may become their own or their organization's. */
export function uploadRoutes({ db }: Platform) {
  const routes = new Hono<SignedIn>()
  routes.post('/attachments', (c) => storeFile(c, db, c.var.userId))
  routes.post('/attachments/append_files', (c) => registerObject(c, db, c.var.userId))
  return routes
}

/** For public forms. */
export function publicUploadRoutes({ db }: Platform) {
  const routes = new Hono()
  const base = '/tenant/api/v1/public/attachments'
  routes.post(base, (c) => storeFile(c, db, null))
  routes.post(`${base}/append_files`, (c) => registerObject(c, db, null))
  return routes
}

async function storeFile(c: Context, db: Database, ownerId: string | null) {
  const { file, functionName } = await readParts(c)
  if (!(file instanceof File)) throw new Refusal(400, 'fillIn', { field: 'file' })
  if (file.size > largest) throw new Refusal(400, 'fileTooLarge', { field: 'file' })
  if (file.name.length > longestName) throw new Refusal(400, 'tooLong', { field: 'file' })
  const { name, type, size } = file
  const id = newId()
  const purpose = typeof functionName === 'string' ? functionName : ''
  const content = new Uint8Array(await file.arrayBuffer())
  db.insert('attachments', { id, ownerId, functionName: purpose, name, type, content })
  return reply(c, describeFile(c, { id, name, size }))
}

/** Makes an attachment of what lies in the object store. Asked for again after a lost answer, it is the same one. */
async function registerObject(c: Context, db: Database, ownerId: string | null) {
  const fields = await readJson(c)
  const objectKey = fields.required('path')
  const object = db.get<{ type: string }>('SELECT type FROM objects WHERE key = ? AND size IS NOT NULL', [
    objectKey,
  ])
  if (!object) throw new Refusal(404, 'notFound')

  const known = db.get<{ id: string }>('SELECT id FROM attachments WHERE objectKey = ? AND ownerId IS ?', [
    objectKey,
    ownerId,
  ])
  const id = known?.id ?? newId()
  if (!known) {
    const name = fields.required('name', longestName)
    const functionName = fields.text('functionName')
    const content = new Uint8Array()
    db.insert('attachments', { id, ownerId, functionName, name, type: object.type, content, objectKey })
  }
  return reply(c, findFile(c, db, id))
}
