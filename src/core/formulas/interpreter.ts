import variant from '@jitl/quickjs-wasmfile-release-sync'
import {
  newQuickJSWASMModuleFromVariant,
  newVariant,
  type CustomizeVariantOptions,
  type QuickJSContext,
  type QuickJSWASMModule,
} from 'quickjs-emscripten-core'

type Engine = Required<Pick<CustomizeVariantOptions, 'wasmModule' | 'wasmMemory'>>

export interface Program {
  code: string
  values: Record<string, unknown>
}

/** In pages of 64 KB. The interpreter itself takes up the initial ones. */
export const programMemory = { initial: 256, maximum: 1024 }

/** In characters. A larger result could bring down the program that receives it. */
const longestResult = 1_000_000

/**
 * Runs programs in an interpreter that has nothing but the language: no page, no storage, no network, no files. Nothing
 * stops an endless program from within, so this belongs on a thread that can be ended. `open` gives the engine, with a
 * memory of its own.
 */
export function createInterpreter(open: () => Engine) {
  let tidy: QuickJSWASMModule | undefined

  return async (program: Program): Promise<unknown> => {
    const interpreter = tidy ?? (await newQuickJSWASMModuleFromVariant(newVariant(variant, open())))
    // After a failure it may be full or in disorder, and the next program gets a new one.
    tidy = undefined
    const context = interpreter.newContext()
    const result = run(context, program)
    try {
      context.dispose()
      tidy = interpreter
    } catch {
      // A large result can't be cleared away.
    }
    return result
  }
}

function run(context: QuickJSContext, { code, values }: Program): unknown {
  const call = `new Function('$fields', ${JSON.stringify(code)})(${JSON.stringify(values)})`
  const running = context.unwrapResult(context.evalCode(`(async () => JSON.stringify(await ${call}))()`))
  context.unwrapResult(context.runtime.executePendingJobs())
  const outcome = context.getPromiseState(running)
  if (outcome.type === 'pending') throw new Error('The program waits for something that never comes')
  if (outcome.type === 'rejected') throw new Error(describeError(context.dump(outcome.error)))

  const result: unknown = context.dump(outcome.value)
  outcome.value.dispose()
  running.dispose()
  if (typeof result !== 'string') return undefined
  if (result.length > longestResult) throw new Error('The result is too large')
  return JSON.parse(result)
}

/** A program may throw anything. */
function describeError(error: unknown): string {
  const { name = '', message = error } = Object(error)
  return `${name} ${message}`.trim().slice(0, 500)
}
