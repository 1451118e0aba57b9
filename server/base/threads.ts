import { once } from 'node:events'
import { Worker } from 'node:worker_threads'
import { Semaphore } from 'es-toolkit'

interface Limits {
  milliseconds: number
  megabytes: number
  /** How much of the same is done side by side; the rest waits. */
  atOnce: number
}

/** In milliseconds. The time of the work itself begins afterwards. */
const longestStart = 30_000

/**
 * Has work that can take seconds done on a thread of its own: others are answered meanwhile, and it is ended when it takes
 * too much. `module` exports it under `name`.
 */
export function onThread<Work extends (...input: never[]) => unknown>(
  module: URL,
  name: string,
  { milliseconds, megabytes, atOnce }: Limits,
) {
  const free = new Semaphore(atOnce)
  /** Kept for the next piece of work, as starting one takes half a second. */
  let idle: Worker | undefined

  return async (...input: Parameters<Work>): Promise<Awaited<ReturnType<Work>>> => {
    await free.acquire()
    try {
      const ready = idle
      idle = undefined
      const worker = ready ?? (await start())
      worker.postMessage(input)
      const { result, error } = await nextAnswer(worker, milliseconds)
      if (idle) void worker.terminate()
      else idle = worker
      if (error) throw error
      return result
    } finally {
      free.release()
    }
  }

  async function start() {
    const worker = new Worker(new URL('./thread.js', import.meta.url), {
      workerData: { module: module.href, name },
      resourceLimits: { maxOldGenerationSizeMb: megabytes },
      execArgv: [],
    })
    worker.unref()
    // `nextAnswer` fails with it. Without a listener, it would end the server.
    worker.on('error', () => {})
    worker.on('exit', () => {
      if (idle === worker) idle = undefined
    })
    await nextAnswer(worker, longestStart)
    return worker
  }
}

async function nextAnswer(worker: Worker, milliseconds: number) {
  try {
    const [answer] = await once(worker, 'message', { signal: AbortSignal.timeout(milliseconds) })
    return answer
  } catch (error) {
    void worker.terminate()
    throw error
  }
}
