/*
 * Tests the way of a file into the object store and out again. A client asks for upload keys,
 * posts them as a form together with the file, and then registers the stored object under a name,
 * which gives it an attachment with an address to read from. Each test starts a demo server of its
 * own.
 */
import { expect, it } from 'vitest'
import type { UploadKeys } from '../src/api/types/uploads.ts'
import type { Platform } from './platform.ts'
import { startDemo } from './testClient.ts'

const keysPath = 'GET /tenant/api/v1/public/attachments/get_upload_keys?key='

/** Sends a file to the object store as the client does. */
async function put(
  demo: ReturnType<typeof startDemo>,
  keys: Partial<UploadKeys>,
  file: Blob,
): Promise<number> {
  const form = new FormData()
  // A value of undefined is sent as the word "undefined", so a key set to it arrives with a wrong
  // value and isn't missing.
  for (const [name, value] of Object.entries(keys)) if (name !== 'cosHost') form.append(name, value)
  form.append('file', file, 'x')
  return (await demo.app.request('/', { method: 'POST', body: form })).status
}

it('takes a file of several pieces into the object store, once and only as it was signed', async () => {
  const demo = startDemo()
  const call = await demo.signIn('grace', 'harbour')
  // 251 shares no factor with a power of two, so pieces of such a size that were swapped or
  // repeated would give other bytes.
  const bytes = Uint8Array.from({ length: 2_500_000 }, (_, index) => index % 251)
  const film = new Blob([bytes], { type: 'video/mp4' })

  const { data: keys } = (await demo.call(`${keysPath}/vq/harbour/123456.mp4`)).body
  // Asking twice for the same name gives two keys, so one upload can't replace the other.
  const { data: others } = (await demo.call(`${keysPath}/vq/harbour/123456.mp4`)).body
  expect(keys.key).toMatch(/^\/vq\/harbour\/.*\.mp4$/)
  expect(others.key).not.toBe(keys.key)

  // The signature holds for the key that was given out, and for no other in the same folder.
  expect(await put(demo, { ...keys, key: '/vq/harbour/mine.mp4' }, film)).toBe(403)
  expect(await put(demo, { ...keys, policy: undefined }, film)).toBe(403)
  expect(await put(demo, keys, film)).toBe(200)
  // The same keys don't work a second time, even with the same file.
  expect(await put(demo, keys, film)).toBe(403)

  // Quotes, a slash, more than 300 signs and capitals in the extension: the name comes back
  // unchanged, the extension in small letters.
  const name = `a "quoted"/${'長'.repeat(300)}.MP4`
  const register = () =>
    call('POST /tenant/api/v1/t/attachments/append_files', {
      path: keys.key,
      name,
      functionName: 'WORKSHEET',
    })
  const { data } = (await register()).body
  expect(data).toMatchObject({ name, extension: 'mp4', size: bytes.length })
  // Registering the same path again returns the first attachment.
  expect((await register()).body.data.id).toBe(data.id)

  const whole = await demo.app.request(data.url.original)
  expect(Buffer.from(await whole.arrayBuffer()).equals(bytes)).toBe(true)
  // The range lies across the first mebibyte, 1,048,576. Both its ends count, which makes 11
  // bytes, while slice leaves out its end.
  const part = await demo.app.request(data.url.original, { headers: { range: 'bytes=1048570-1048580' } })
  expect(part.status).toBe(206)
  expect(new Uint8Array(await part.arrayBuffer())).toEqual(bytes.slice(1048570, 1048581))
})

it('keeps nothing of an upload that breaks off', async () => {
  const data: Platform[] = []
  // The seed serves to get hold of the platform, whose database is counted below.
  const demo = startDemo({ seed: (platform) => void data.push(platform) })
  const { data: keys } = (await demo.call(`${keysPath}/vq//1.mp4`)).body
  const form = new FormData()
  for (const [name, value] of Object.entries(keys)) form.append(name, String(value))
  form.append('file', new Blob([new Uint8Array(3_000_000)]), 'x')
  // A response encodes the form as a stream, and its content type names the boundary that the
  // server needs.
  const whole = new Response(form)
  const countObjects = () => data[0]!.db.count('SELECT key FROM objects')
  let sent = 0
  const body = whole.body!.pipeThrough(
    new TransformStream<Uint8Array, Uint8Array>({
      async transform(piece, stream) {
        stream.enqueue(piece)
        sent += piece.length
        if (sent < 2_000_000) return
        // Waits until the server has stored an object. If the line broke earlier, the count of 0
        // at the end would prove nothing.
        await expect.poll(countObjects).toBe(1)
        stream.error(new Error('The line broke'))
      },
    }),
  )
  const headers = { 'content-type': whole.headers.get('content-type')! }
  // A request whose body is a stream has to say that it is half duplex.
  const init = { method: 'POST', headers, body, duplex: 'half' }
  expect((await demo.app.request('/', init)).status).toBe(400)
  expect(countObjects()).toBe(0)
})

it('stores an empty file, and the files of people who have no account', async () => {
  const demo = startDemo()
  // Nothing follows the dot, so the extension is empty. None of these calls is signed in.
  const { data: keys } = (await demo.call(`${keysPath}/vq//654321.`)).body
  expect(await put(demo, keys, new Blob([]))).toBe(200)
  const register = 'POST /tenant/api/v1/public/attachments/append_files'
  const stored = await demo.call(register, { path: keys.key, name: 'README', functionName: 'WORKSHEET' })
  expect(stored.body.data).toMatchObject({ name: 'README', extension: '', size: 0 })
  // Nothing was uploaded to this path.
  expect((await demo.call(register, { path: '/vq//1.', name: 'x' })).status).toBe(404)
})
