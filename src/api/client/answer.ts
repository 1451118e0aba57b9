import type { HttpAnswer } from '@/platform'
import type { ApiErrorBody } from '../types/replies'

export interface Answer {
  succeeded: boolean
  status: number
  body: ApiErrorBody
}

/**
 * What an answer comes to. Without a status (no connection, time-out) it counts as 500, and so does a page of text
 * where data should be: something between us and the server sent it. Its record then stands for the body.
 */
export function readAnswer(answer: HttpAnswer): Answer {
  const { statusCode: status = 0, data } = answer
  const body = typeof data === 'object' && data ? data : answer
  if (![200, 301, 302].includes(status)) return { succeeded: false, status: status || 500, body }
  if (body !== data && data) return { succeeded: false, status: 500, body }
  const refusal = findRefusal(body)
  return { succeeded: !refusal, status: refusal ?? status, body }
}

/** Longer than any refusal. */
const refusalSize = 10_000

/** Where a file was asked for, a refusal comes as a file, too. With `isStored`, a 200 is always the file, whatever it holds. */
export async function unpackRefusal(answer: HttpAnswer, isStored = false): Promise<HttpAnswer> {
  const { statusCode, data } = answer
  if (!(data instanceof Blob) || data.size > refusalSize || (isStored && statusCode === 200)) return answer
  try {
    const body: ApiErrorBody = JSON.parse(await data.text())
    // A file that holds data is the answer itself.
    const isAnswer = statusCode === 200 && !(body.message && findRefusal(body))
    return isAnswer ? answer : { ...answer, data: body }
  } catch {
    return answer
  }
}

/** The server may refuse inside an answer that arrived well. Its code is then a status, or one of its own. */
function findRefusal({ code }: ApiErrorBody): number | undefined {
  if (code === undefined || code === null || String(code) === '200') return undefined
  const isStatus = Number(code) > 401 && Number(code) < 600
  return isStatus ? Number(code) : 400
}
