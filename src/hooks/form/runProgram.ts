import type { ProgramRunner } from '@/core/formulas'
import { fetchSandbox, runInSandbox } from '@/platform/sandbox'
import { fetchPart } from '@/utils/latePart'

/** Without the sandbox, a field would stay empty and be saved so. */
export const runProgram: ProgramRunner = async (code, values) => {
  await fetchPart(fetchSandbox)
  return runInSandbox(code, values)
}
