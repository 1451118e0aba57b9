import engine from '@jitl/quickjs-wasmfile-release-sync/wasm?url'
import { Mutex, withTimeout } from 'es-toolkit'
import type { ProgramRunner } from '@/core/formulas'
import { fetchScript } from './device/scripts'
import script from './programWorker.ts?worker&url'

/** In milliseconds. A default value that takes longer is of no use to anybody. */
const timeLimit = 2000
/** The interpreter comes over a slow line once, with the first form that has a program. */
const longestStart = 20_000

/** What the worker says when it is ready, and after each program. */
interface Outcome {
  result?: unknown
  error?: string
}

let worker: Worker | undefined
const queue = new Mutex()

/** Comes with the first form that has a program. */
export const fetchSandbox = () => Promise.all([script, engine].map(fetchScript))

/** Runs programs that the designers of worksheets wrote, where the page can end them. */
export const runInSandbox: ProgramRunner = async (code, values) => {
  await queue.acquire()
  try {
    worker ??= await startWorker()
    const { result, error } = await ask(worker, timeLimit, { code, values })
    if (error !== undefined) throw new Error(error)
    return result
  } catch (error) {
    console.warn('A program of a default value failed.', error)
    throw error
  } finally {
    queue.release()
  }
}

async function startWorker(): Promise<Worker> {
  const started = new Worker(script, { type: 'module' })
  await ask(started, longestStart)
  return started
}

/** A worker that gives no answer in time is ended. */
async function ask(asked: Worker, limit: number, program?: object): Promise<Outcome> {
  const answer = new Promise<Outcome>((resolve, reject) => {
    asked.onmessage = ({ data }) => resolve(data)
    asked.onerror = () => reject(new Error('The interpreter could not be started'))
  })
  if (program) asked.postMessage(program)
  try {
    return await withTimeout(() => answer, limit)
  } catch (error) {
    asked.terminate()
    worker = undefined
    throw error
  }
}
