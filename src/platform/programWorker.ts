/*
 * Compiles the QuickJS engine once, then answers each posted program with a `result` or an
 * `error`; the first message, 'ready', tells `createWorker` that questions may follow.
 */
import engine from '@jitl/quickjs-wasmfile-release-sync/wasm?url'
import { createInterpreter, programMemory, type Program } from '../core/formulas/interpreter.ts'

const wasmModule = await WebAssembly.compile(await (await fetch(engine)).arrayBuffer())
const interpret = createInterpreter(() => ({ wasmModule, wasmMemory: new WebAssembly.Memory(programMemory) }))

onmessage = async ({ data }: MessageEvent<Program>) => {
  try {
    postMessage({ result: await interpret(data) })
  } catch (error) {
    postMessage({ error: String(error) })
  }
}

postMessage('ready')
