import engine from '@jitl/quickjs-wasmfile-release-sync/wasm?url'
import type { ProgramRunner } from '@/core/formulas'
import { fetchScript } from './device/scripts'
import script from './programWorker.ts?worker&url'
import { createWorker } from './worker'

/** In milliseconds. A default value that takes longer is of no use to anybody. */
const timeLimit = 2000

/** Comes with the first form that has a program. */
export const fetchSandbox = () => Promise.all([script, engine].map(fetchScript))

const run = createWorker<object, unknown>(script, timeLimit)

/** Runs programs that the designers of worksheets wrote, where the page can end them. */
export const runInSandbox: ProgramRunner = async (code, values) => {
  try {
    return await run({ code, values })
  } catch (error) {
    console.warn('A program of a default value failed.', error)
    throw error
  }
}
