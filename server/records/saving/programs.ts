import type { ProgramRunner } from '../../../src/core/formulas/index.ts'
import type { ClockPlace } from '../../../src/core/time/index.ts'
import { onThread } from '../../base/threads.ts'

const interpret = onThread<typeof import('./programThread.ts').interpret>(
  new URL('./programThread.ts', import.meta.url),
  'interpret',
  { milliseconds: 2000, megabytes: 128, atOnce: 1 },
)

/** In milliseconds. Other saves wait for this one. */
const longestSave = 5000

/** Runs the programs of one save, where a phone isn't to be trusted with the result. */
export function createProgramRunner({ timeZone }: ClockPlace): ProgramRunner {
  const end = Date.now() + longestSave
  return async (code, values) => {
    if (Date.now() > end) throw new Error('The programs of this save took too long')
    return interpret({ code, values }, timeZone)
  }
}
