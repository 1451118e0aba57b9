import type { Context } from 'hono'
import type { ApiReply } from '../../src/api/types/replies.ts'

/** Success always looks the same. */
export function reply<T>(c: Context, data: T) {
  return c.json<ApiReply<T>>({ code: 200, data, message: 'success' })
}

export function done(c: Context) {
  return reply(c, null)
}
