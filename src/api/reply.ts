import type { ApiReply } from './types/replies'

/** The server writes its code as a number or as text. */
export function isSuccess(reply: Pick<ApiReply<unknown>, 'code'>): boolean {
  return String(reply.code) === '200'
}
