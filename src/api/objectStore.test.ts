// @vitest-environment happy-dom
import { expect, it, vi } from 'vitest'
import { setRuntimeConfig } from '@/config/siteConfiguration'
import type { HttpRequest } from '@/platform'
import { RequestFailure } from './client/requestFailure'
import { sendToObjectStore } from './objectStore'

/**
 * Hoisted because vi.mock moves above the imports, and its factory uses both. The tests change
 * them in place.
 */
const { asked, keys } = vi.hoisted(() => ({
  asked: [] as string[],
  keys: { key: '/vq/1/a.txt', cosHost: '' },
}))
// One answer serves both requests: asking for the keys reads the data, while the upload looks only
// at the status code.
vi.mock('@/platform/device/http', () => ({
  sendRequest: async ({ url }: HttpRequest) => {
    asked.push(new URL(url).origin)
    return { statusCode: 200, data: { code: 200, data: keys } }
  },
}))

const register = async () => ({
  code: 200,
  message: '',
  data: { id: 'a', name: 'a.txt', url: { original: '' } },
})

// Each row holds the server, the store, and the origins expected for the keys and then the upload.
// In the last row only the store lies elsewhere, so only its http: becomes https:.
it.each([
  ['http://main.example', 'store.example', ['https://main.example', 'https://store.example']],
  ['https://localhost', 'localhost', ['https://localhost', 'https://localhost']],
  ['http://127.0.0.1:4100', '127.0.0.1:4100', ['http://127.0.0.1:4100', 'http://127.0.0.1:4100']],
  ['http://localhost:4100', 'store.example', ['http://localhost:4100', 'https://store.example']],
])(
  'sends files encrypted, and on this machine as the platform speaks: %s, %s',
  async (server, store, ways) => {
    setRuntimeConfig({ endpoint: { default: server, auth: server } })
    keys.cosHost = store
    asked.length = 0
    await sendToObjectStore(new File(['a'], 'a.txt'), '1', {}, register)
    expect(asked).toEqual(ways)
  },
)

// It has to be the same File throughout, as that is what arrivals are remembered by. The first 500
// leaves it remembered, so the 404 comes without sending (still 2) but forgets it, and the third
// try sends it anew (4).
it('sends a file again only when the platform does not find it in the store', async () => {
  const file = new File(['a'], 'a.txt')
  asked.length = 0
  const counts = []
  for (const status of [500, 404, 500]) {
    const refuse = () => Promise.reject(new RequestFailure(status, {}))
    await expect(sendToObjectStore(file, '1', {}, refuse)).rejects.toThrow()
    counts.push(asked.length)
  }
  // Each time it is sent, its keys are asked for before.
  expect(counts).toEqual([2, 2, 4])
})
