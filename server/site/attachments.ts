import { extname } from 'node:path'
import { Hono, type Context } from 'hono'
import type { Attachment } from '../../src/core/fields/types.ts'
import type { PictureSizes } from '../../src/api/types/replies.ts'
import type { SignedIn } from '../access/caller.ts'
import type { Database } from '../base/database.ts'
import type { Fields } from '../base/fields.ts'
import { newId } from '../base/ids.ts'
import { Refusal } from '../base/refusal.ts'
import { reply } from '../base/reply.ts'
import type { Platform } from '../platform.ts'

const largest = 20 * 1024 * 1024

interface StoredFile {
  type: string
  content: Uint8Array
}

/** Where a stored picture can be fetched. The local server keeps one size and serves it for all. */
function addressesOf({ req }: Context, id: string): PictureSizes {
  const address = `${new URL(req.url).origin}/files/${id}`
  return { 400: address, original: address }
}

/** The documents that a browser draws by itself. They carry no scripts, so they can be shown as they are. */
const previewTypes = new Map([
  ['pdf', 'application/pdf'],
  ['txt', 'text/plain; charset=utf-8'],
])

/** A stored file as records show it. */
export function describeFile(c: Context, file: Pick<Attachment, 'id' | 'name' | 'size'>): Attachment {
  const extension = extname(file.name).slice(1).toLowerCase()
  const url = addressesOf(c, file.id)
  const preview = previewTypes.has(extension) && { previewUrl: `${url.original}/preview/${extension}` }
  return { ...file, extension, url: { ...url, ...preview } }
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

export function uploadRoutes({ db }: Platform) {
  const routes = new Hono<SignedIn>()

  routes.post('/attachments', async (c) => {
    const { file, functionName } = await c.req.parseBody()
    if (!(file instanceof File)) throw new Refusal(400, 'fillIn', { field: 'file' })
    if (file.size > largest) throw new Refusal(400, 'fileTooLarge', { field: 'file' })
    const id = newId()
    db.insert('attachments', {
      id,
      ownerId: c.var.userId,
      functionName: typeof functionName === 'string' ? functionName : '',
      name: file.name,
      type: file.type,
      content: new Uint8Array(await file.arrayBuffer()),
    })
    const { name, size } = file
    return reply(c, describeFile(c, { id, name, size }))
  })

  return routes
}

/** Files are fetched by pictures, which carry no token: the id is the secret. */
export function fileRoutes({ db }: Platform) {
  const routes = new Hono()

  routes.get('/files/:id', (c) => {
    const file = db.get<StoredFile>('SELECT type, content FROM attachments WHERE id = ?', [c.req.param('id')])
    if (!file) return c.notFound()
    return c.body(Uint8Array.from(file.content), 200, {
      'content-type': file.type || 'application/octet-stream',
      'cache-control': 'private, max-age=31536000, immutable',
      // An uploaded page or drawing must not run scripts at this address.
      'content-security-policy': "default-src 'none'; style-src 'unsafe-inline'; sandbox",
      'x-content-type-options': 'nosniff',
    })
  })

  /** Stands in for the platform's service that turns documents into pages. */
  routes.get('/files/:id/preview/:extension', (c) => {
    const { id, extension } = c.req.param()
    const file = db.get<StoredFile>('SELECT type, content FROM attachments WHERE id = ?', [id])
    const type = previewTypes.get(extension)
    if (!file || !type) return c.notFound()
    return c.body(Uint8Array.from(file.content), 200, {
      'content-type': type,
      'x-content-type-options': 'nosniff',
    })
  })

  return routes
}
