import { readFile } from 'node:fs/promises'
import { createRequire } from 'node:module'
import { createInterpreter, programMemory, type Program } from '../../../src/core/formulas/interpreter.ts'
import { readClock } from '../../../src/core/time/clock.ts'

const engine = createRequire(import.meta.url).resolve('@jitl/quickjs-wasmfile-release-sync/wasm')
const wasmModule = await WebAssembly.compile(await readFile(engine))

const run = createInterpreter(() => ({
  wasmModule,
  wasmMemory: new WebAssembly.Memory(programMemory),
}))

let timeZone = 'UTC'

/** The interpreter asks the machine how far its clock is from UTC. On this thread, that is the user's clock. */
Date.prototype.getTimezoneOffset = function () {
  return (Number(this) - Number(readClock(this, { timeZone }))) / 60_000
}

export function interpret(program: Program, usersTimeZone: string) {
  timeZone = usersTimeZone
  return run(program)
}
