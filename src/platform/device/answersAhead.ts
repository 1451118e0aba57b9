import type { HttpAnswer, HttpRequest } from './http'

interface Ahead {
  answer: Promise<HttpAnswer>
  askedAt: number
}

declare global {
  interface Window {
    /** What was asked before the app's own script had arrived, by question. */
    answersAhead?: Map<string, Ahead>
  }
}

/** In milliseconds. An older answer is out of date. */
const freshness = 30_000

/** Keeps the answer to a GET request for the one who will send the same. */
export function keepAhead(request: HttpRequest, answer: Promise<HttpAnswer>) {
  window.answersAhead ??= new Map()
  window.answersAhead.set(questionOf(request), { answer, askedAt: Date.now() })
}

/** The answer that is already on its way, if there is one. It is given once, and not after a change. */
export function takeAhead(request: HttpRequest): Promise<HttpAnswer> | undefined {
  const answers = window.answersAhead
  if (!answers?.size) return undefined
  if ((request.method ?? 'GET') !== 'GET') {
    answers.clear()
    return undefined
  }
  const question = questionOf(request)
  const ahead = answers.get(question)
  answers.delete(question)
  return ahead && Date.now() - ahead.askedAt < freshness ? ahead.answer : undefined
}

/** All that tells one question from another, such as who asks, and in which language. */
function questionOf({ url, data, header }: HttpRequest): string {
  const fields = (record: object = {}) =>
    Object.entries(record)
      .filter(([, value]) => value !== undefined)
      .sort()
  return JSON.stringify([url, fields(data as object | undefined), fields(header)])
}
