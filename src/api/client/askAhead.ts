import { quietly } from './requestFailure'

/** What was asked before anybody needed it, by question. Each answer is given once. */
const coming = new Map<string, Promise<unknown>>()

/** In milliseconds. After that, whoever asks wants to know how things are now. */
const freshness = 10_000

const questionOf = (url: string, data: object) =>
  url +
  JSON.stringify(
    Object.entries(data)
      .filter(([, value]) => value !== undefined)
      .sort(),
  )

/** Keeps an answer that is under way for the one who will ask for it. */
export function keepAhead(url: string, data: object, answer: Promise<unknown>) {
  const question = questionOf(url, data)
  coming.set(question, quietly(answer))
  setTimeout(() => coming.delete(question), freshness)
}

/** The answer that was asked for ahead, if there is one; nothing comes of it when that request failed. */
export function takeAhead<Body>(url: string, data: object): Promise<Body | undefined> | undefined {
  if (!coming.size) return undefined
  const question = questionOf(url, data)
  const answer = coming.get(question)
  coming.delete(question)
  return answer as Promise<Body | undefined> | undefined
}
