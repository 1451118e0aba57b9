import { join, resolve } from 'node:path'
import { fileURLToPath } from 'node:url'

const checkout = fileURLToPath(new URL('..', import.meta.url))

/** Where a start with `npm start` finds the app. */
export const builtApp = join(checkout, 'dist')

export const dataFile = resolve(checkout, process.env.DATA_FILE || 'data/platform.sqlite')

/** A wrong port ends the program with a sentence, not with a server that nobody finds. */
export function readPort(setting = process.env.PORT ?? '4100'): number {
  const port = Number(setting)
  if (Number.isInteger(port) && port > 0 && port < 65536) return port
  return endWith(`PORT must be a number from 1 to 65535. It is "${setting}".`)
}

export function endWith(reason: string): never {
  console.error(reason)
  process.exit(1)
}
