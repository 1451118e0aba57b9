import variant from '@jitl/quickjs-wasmfile-release-sync'
import {
  newQuickJSWASMModuleFromVariant,
  shouldInterruptAfterDeadline,
  type QuickJSWASMModule,
} from 'quickjs-emscripten-core'
import type { ProgramRunner } from '../../../src/core/formulas/index.ts'

/** In milliseconds. Everybody waits for a program that runs here. */
const timeLimit = 300
const memoryLimit = 32 * 1024 * 1024
/** In characters, as on the phone. */
const longestResult = 1_000_000

let engine: Promise<QuickJSWASMModule> | undefined

/**
 * Runs the programs of worksheets where a phone isn't to be trusted with the result. They run in an interpreter of their
 * own, which has nothing but the language: no files, no network and nothing of this server.
 */
export const runProgram: ProgramRunner = async (code, values) => {
  engine ??= newQuickJSWASMModuleFromVariant(variant)
  const result = evaluate(
    await engine,
    `JSON.stringify(new Function('$fields', ${JSON.stringify(code)})(${JSON.stringify(values)}))`,
  )
  if (typeof result !== 'string') return undefined
  if (result.length > longestResult) throw new Error('The result is too large')
  return JSON.parse(result)
}

function evaluate(interpreter: QuickJSWASMModule, code: string): unknown {
  try {
    return interpreter.evalCode(code, {
      shouldInterrupt: shouldInterruptAfterDeadline(Date.now() + timeLimit),
      memoryLimitBytes: memoryLimit,
    })
  } catch (error) {
    // A program that used up everything can leave the interpreter unusable. The next one gets a new one.
    engine = undefined
    throw error
  }
}
