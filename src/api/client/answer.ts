import type { HttpAnswer } from '@/platform'
import type { ApiErrorBody } from '../types/replies'

/**
 * What an answer comes to. Without a status (no connection, time-out) it counts as 500, and so does a page of text
 * where data should be: something between us and the server sent it. Its record then stands for the body.
 */
export function readAnswer(answer: HttpAnswer): { succeeded: boolean; status: number; body: ApiErrorBody } {
  const { statusCode: status = 0, data } = answer
  const body = typeof data === 'object' && data ? data : answer
  if ([200, 301, 302].includes(status)) {
    const succeeded = body === data || !data
    return { succeeded, status: succeeded ? status : 500, body }
  }
  return { succeeded: false, status: status || 500, body }
}
