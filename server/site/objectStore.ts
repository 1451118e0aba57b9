import { Readable } from 'node:stream'
import type { ReadableStream } from 'node:stream/web'
import { pipeline } from 'node:stream/promises'
import { Busboy, type BusboyFileStream } from '@fastify/busboy'
import { Hono, type Context } from 'hono'
import type { UploadKeys } from '../../src/api/types/uploads.ts'
import { newId } from '../base/ids.ts'
import { Refusal } from '../base/refusal.ts'
import { reply } from '../base/reply.ts'
import type { Platform } from '../platform.ts'
import { keepObject, removeObject } from './objects.ts'
import { siteAddress } from './siteAddress.ts'
import { createUploadSigner, largestObject } from './uploadKeys.ts'

const day = 24 * 60 * 60 * 1000

/** The name that a client wishes for: its organization, a number and the extension. */
const wishedKey = /^\/vq\/([\w-]*)\/\d+\.([^/]*)$/

/** Plays the outside service that takes files of any size. Clients send them as a form that the platform has signed. */
export function objectStoreRoutes({ db, now }: Platform) {
  const routes = new Hono()
  const signer = createUploadSigner(now)

  /** Two files may wish for the same name, so each gets one of its own. */
  routes.get('/tenant/api/v1/public/attachments/get_upload_keys', (c) => {
    const [, team, extension] = wishedKey.exec(c.req.query('key') ?? '') ?? []
    if (team === undefined) throw new Refusal(400, 'invalidValue', { field: 'key' })
    db.run(
      `DELETE FROM objects WHERE createdAt < ? AND key NOT IN (
         SELECT objectKey FROM attachments WHERE objectKey IS NOT NULL)`,
      [now().getTime() - day],
    )
    const key = `/vq/${team}/${newId()}.${extension}`
    return reply<UploadKeys>(c, { ...signer.sign(key), cosHost: siteAddress(c).host })
  })

  routes.post('/', async (c) => {
    await readUpload(c, async (fields, type, file) => {
      const { key = '' } = fields
      const isFree = !db.count('SELECT key FROM objects WHERE key = ?', [key])
      if (!signer.accepts(fields) || !isFree) throw new Refusal(403, 'notAllowed')
      await keepObject(db, { key, type, createdAt: now().getTime() }, file)
      if (!file.truncated) return
      removeObject(db, key)
      throw new Refusal(400, 'fileTooLarge')
    })
    return c.body(null)
  })

  return routes
}

type Take = (fields: Record<string, string>, type: string, file: BusboyFileStream) => Promise<void>

/** The file comes last, and is too large to wait for it. */
async function readUpload({ req }: Context, take: Take): Promise<void> {
  const contentType = req.header('content-type') ?? ''
  if (!/^multipart\/form-data;.*boundary=/.test(contentType) || !req.raw.body)
    throw new Refusal(400, 'unreadable')

  const fields: Record<string, string> = {}
  let upload: BusboyFileStream | undefined
  let taking: Promise<void> | undefined
  const form = new Busboy({
    headers: { 'content-type': contentType },
    limits: { fields: 20, files: 1, fileSize: largestObject },
  })
  form.on('field', (name, value) => void (fields[name] = value))
  form.on('file', (_name, file, _fileName, _encoding, type) => {
    upload = file
    taking = take(fields, type, file)
    // Whatever is wrong with the file is wrong with the whole form.
    taking.catch((error) => form.destroy(error))
  })
  try {
    await pipeline(Readable.fromWeb(req.raw.body as ReadableStream), form)
  } catch {
    // The line broke, or somebody has changed their mind: the file has no end to wait for.
    const unreadable = new Refusal(400, 'unreadable')
    upload?.on('error', () => {}).destroy(unreadable)
    await taking
    throw unreadable
  }
  if (!taking) throw new Refusal(400, 'fillIn', { field: 'file' })
  await taking
}
