import { readFile } from 'node:fs/promises'
import { createRequire } from 'node:module'
import { createInterpreter, programMemory } from '../../../src/core/formulas/interpreter.ts'

const engine = createRequire(import.meta.url).resolve('@jitl/quickjs-wasmfile-release-sync/wasm')
const wasmModule = await WebAssembly.compile(await readFile(engine))

export const interpret = createInterpreter(() => ({
  wasmModule,
  wasmMemory: new WebAssembly.Memory(programMemory),
}))
