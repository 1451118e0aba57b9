import { ReadableStream } from 'node:stream/web'
import { Hono, type Context } from 'hono'
import { charsetOf, charsetSample } from '../../src/core/charset.ts'
import type { Database } from '../base/database.ts'
import type { Platform } from '../platform.ts'
import { drawPage, pdfPreview } from '../previews/previews.ts'
import { previewTypes, readFile } from './attachments.ts'
import { readObject } from './objects.ts'

const previewPolicy = "default-src 'none'; img-src 'self'; style-src 'unsafe-inline'"

/** An uploaded page or drawing must not run scripts at this address. A PDF can't, and in a sandbox Safari shows it blank. */
const filePolicy = "default-src 'none'; style-src 'unsafe-inline'"

interface StoredFile {
  name: string
  type: string
  content: Uint8Array
  /** Where the content lies instead, and how long it is. */
  objectKey: string | null
  size: number
}

/** Files are fetched by pictures, which carry no token: the id is the secret. */
export function fileRoutes({ db }: Platform) {
  const routes = new Hono()

  const find = (id: string) =>
    db.get<StoredFile>(
      `SELECT name, attachments.type, content, objectKey, coalesce(size, length(content)) AS size
       FROM attachments LEFT JOIN objects ON key = objectKey WHERE id = ?`,
      [id],
    )

  routes.get('/files/:id', (c) => {
    const file = find(c.req.param('id'))
    if (!file) return c.notFound()
    return send(c, db, file, {
      'content-type': file.type || 'application/octet-stream',
      // What a browser can't show itself, it saves under this name.
      'content-disposition': `inline; filename*=UTF-8''${encodeURIComponent(file.name).replace(/['()*]/g, '')}`,
      'content-security-policy': file.type === 'application/pdf' ? filePolicy : `${filePolicy}; sandbox`,
    })
  })

  /** These stand in for the platform's service that turns documents into pages. */
  routes.get('/files/:id/preview/pdf', async (c, next) => {
    const id = c.req.param('id')
    try {
      const page = await pdfPreview(readFile(db, id), find(id)?.name ?? '')
      return c.html(page, 200, { 'content-security-policy': previewPolicy })
    } catch {
      // One that is broken, locked or too large is left to the browser.
      return next()
    }
  })
  routes.get('/files/:id/preview/pdf/:page', async (c) => {
    const { id, page } = c.req.param()
    try {
      const picture = await drawPage(readFile(db, id), Number(page))
      return c.body(Uint8Array.from(picture), 200, { 'content-type': 'image/png' })
    } catch {
      return c.notFound()
    }
  })
  routes.get('/files/:id/preview/:extension', (c) => {
    const { id, extension } = c.req.param()
    const file = find(id)
    const type = previewTypes.get(extension)
    if (!file || !type) return c.notFound()
    const charset = extension === 'txt' ? `; charset=${findCharset(db, file)}` : ''
    return send(c, db, file, { 'content-type': type + charset })
  })

  return routes
}

/** The encoding of a text file is guessed from its beginning: nothing else tells it. */
function findCharset(db: Database, { content, objectKey, size }: StoredFile): string {
  const length = Math.min(size, charsetSample)
  return charsetOf(
    objectKey ? Buffer.concat([...readObject(db, objectKey, 0, length)]) : content.subarray(0, length),
  )
}

/** Players ask for a part of a film at a time. */
function send(
  c: Context,
  db: Database,
  { content, objectKey, size }: StoredFile,
  header: Record<string, string>,
) {
  const [, from, to] = /^bytes=(\d+)-(\d*)$/.exec(c.req.header('range') ?? '') ?? []
  const start = Number(from ?? 0)
  const end = Math.min(to ? Number(to) + 1 : size, size)
  const isPart = from !== undefined && start < end
  const [first, last] = isPart ? [start, end] : [0, size]

  const body = objectKey
    ? ReadableStream.from(readObject(db, objectKey, first, last))
    : Uint8Array.from(content.subarray(first, last))
  return c.body(body as BodyInit & Uint8Array<ArrayBuffer>, isPart ? 206 : 200, {
    ...header,
    ...(isPart && { 'content-range': `bytes ${first}-${last - 1}/${size}` }),
    'content-length': String(last - first),
    'accept-ranges': 'bytes',
    // `no-transform`: compressed, it would have no length, and the phone could show no progress.
    'cache-control': 'private, max-age=31536000, immutable, no-transform',
    'x-content-type-options': 'nosniff',
  })
}
