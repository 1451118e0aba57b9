import { randomInt } from 'es-toolkit'
import { getRuntimeConfig } from '@/config/siteConfiguration'
import type { Attachment } from '@/core/fields/types'
import { sendRequest, toast } from '@/platform'
import { describeStatus } from './client/failures'
import { publicRequest } from './client/publicRequest'
import { RequestFailure } from './client/requestFailure'
import { tenantPublic } from './service'
import type { ApiReply } from './types/replies'
import type { UploadKeys } from './types/uploads'
import type { UploadOptions } from './UploadApi'

/** Files that are there already. When only their registration failed, they aren't sent again. */
const arrived = new WeakMap<File, string>()

interface StoredFile {
  path: string
  name: string
  functionName: string
}

/** Brings a file of any size into the object store, by a form that the platform has signed, and has it registered. */
export async function sendToObjectStore(
  file: File,
  teamId: string,
  options: UploadOptions,
  register: (file: StoredFile) => Promise<ApiReply<Attachment>>,
): Promise<Attachment> {
  const path = arrived.get(file) ?? (await send(file, teamId, options))
  arrived.set(file, path)
  try {
    return (await register({ path, name: file.name, functionName: 'WORKSHEET' })).data
  } catch (failure) {
    // The platform finds no such file there: the next try sends it again.
    if (failure instanceof RequestFailure && [400, 404].includes(failure.status)) arrived.delete(file)
    throw failure
  }
}

async function send(file: File, teamId: string, { onProgress, signal }: UploadOptions): Promise<string> {
  const server = getRuntimeConfig('endpoint.default')
  const [scheme] = server.split('//')
  const { data: keys } = await publicRequest.get<UploadKeys>(
    overTls(server) + tenantPublic`/attachments/get_upload_keys`,
    { key: wishKey(file.name, teamId) },
    { signal },
  )

  const form = new FormData()
  for (const [name, value] of Object.entries(keys)) if (signedFields.includes(name)) form.append(name, value)
  form.append('success_action_status', '200')
  // The store reads no further than the file.
  form.append('file', file)

  const { statusCode = 0 } = await sendRequest({
    // On this machine, the store speaks as the platform does.
    url: overTls(`${scheme}//${keys.cosHost}/`),
    method: 'POST',
    data: form,
    // However long the line takes.
    timeout: 0,
    onUploadProgress: onProgress,
    signal,
  })
  if (statusCode >= 200 && statusCode < 300) return keys.key
  // The store's own words are for programs.
  const words = describeStatus(statusCode || 500)
  if (!signal?.aborted) toast(words, { duration: 3000 })
  throw new RequestFailure(statusCode || 500, {}, words)
}

/** In the order in which they come. */
const signedFields = ['key', 'policy', 'q-sign-algorithm', 'q-ak', 'q-signature', 'q-key-time']

/** The platform makes it one that no other file has. */
function wishKey(name: string, teamId: string): string {
  const extension = name.includes('.') ? name.split('.').at(-1)!.toLowerCase() : ''
  return `/vq/${teamId}/${randomInt(100_000, 1_000_000)}.${extension}`
}

const isThisMachine = /^(https?:)?\/\/(localhost|127\.0\.0\.1)(?=[:/]|$)/i

/** Files only travel encrypted, except to a server on the same machine. */
function overTls(address: string): string {
  return isThisMachine.test(address) ? address : address.replace(/^(https?:)?\/\//i, 'https://')
}
