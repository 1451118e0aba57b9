import { gzipSync } from 'node:zlib'
import type { Context } from 'hono'
import type { ApiReply } from '../../src/api/types/replies.ts'

/** Bytes that fit into one packet: to compress them saves no time. */
const onePacket = 1400

/**
 * Success always looks the same. An answer is whole when it leaves, and compressed at one go: as a stream that would take
 * longer than to find it.
 */
export function reply<T>(c: Context, data: T) {
  const text = Buffer.from(JSON.stringify({ code: 200, data, message: 'success' } satisfies ApiReply<T>))
  const isSmall = text.length <= onePacket || !/\bgzip\b/.test(c.req.header('accept-encoding') ?? '')
  const body = isSmall ? text : gzipSync(text, { level: 4 })
  if (!isSmall) c.header('content-encoding', 'gzip')
  c.header('vary', 'accept-encoding', { append: true })
  c.header('content-type', 'application/json')
  c.header('content-length', String(body.length))
  return c.body(body)
}

export function done(c: Context) {
  return reply(c, null)
}
