import { Mutex, withTimeout } from 'es-toolkit'

/** In milliseconds. What it works with comes over a slow line once, before the first answer. */
const longestStart = 20_000

/** What the worker says when it is ready, and after each question. */
interface Outcome {
  result?: unknown
  error?: string
}

/**
 * Has a script beside the page answer one question after the other. One that gives no answer in time is ended, and the next
 * question starts it anew.
 */
export function createWorker<Question, Answer>(script: string, timeLimit: number) {
  let worker: Worker | undefined
  const queue = new Mutex()

  async function start(): Promise<Worker> {
    const started = new Worker(script, { type: 'module' })
    await ask(started, longestStart)
    return started
  }

  async function ask(asked: Worker, limit: number, question?: Question): Promise<Outcome> {
    const answer = new Promise<Outcome>((resolve, reject) => {
      asked.onmessage = ({ data }) => resolve(data)
      asked.onerror = () => reject(new Error(`${script} could not be started`))
    })
    if (question) asked.postMessage(question)
    try {
      return await withTimeout(() => answer, limit)
    } catch (error) {
      asked.terminate()
      worker = undefined
      throw error
    }
  }

  return async (question: Question): Promise<Answer> => {
    await queue.acquire()
    try {
      worker ??= await start()
      const { result, error } = await ask(worker, timeLimit, question)
      if (error !== undefined) throw new Error(error)
      return result as Answer
    } finally {
      queue.release()
    }
  }
}
