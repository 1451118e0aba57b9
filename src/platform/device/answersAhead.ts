import type { HttpAnswer, HttpRequest } from './http'

declare global {
  interface Window {
    /** What was asked before the app's own script had arrived, by question. */
    answersAhead?: Map<string, Promise<HttpAnswer>>
  }
}

/** In milliseconds. After that, whoever asks wants to know how things are now. */
const freshness = 30_000

const answers = () => (window.answersAhead ??= new Map())

/** Keeps the answer to a GET request for the one who will send the same. */
export function keepAhead(request: HttpRequest, answer: Promise<HttpAnswer>) {
  const question = questionOf(request)
  answers().set(question, answer)
  setTimeout(() => answers().delete(question), freshness)
}

/** The answer that is already on its way, if there is one. It is given once. */
export function takeAhead(request: HttpRequest): Promise<HttpAnswer> | undefined {
  if (!window.answersAhead?.size || (request.method ?? 'GET') !== 'GET') return undefined
  const question = questionOf(request)
  const answer = answers().get(question)
  answers().delete(question)
  return answer
}

/** Also who asks, and in which language. */
function questionOf({ url, data, header }: HttpRequest): string {
  const fields = (record: object = {}) =>
    Object.entries(record)
      .filter(([, value]) => value !== undefined)
      .sort()
  return JSON.stringify([url, fields(data as object | undefined), fields(header)])
}
