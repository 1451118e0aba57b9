import { existsSync, readFileSync } from 'node:fs'
import { join, resolve } from 'node:path'
import { fileURLToPath } from 'node:url'
import { parseEnv } from 'node:util'

const checkout = fileURLToPath(new URL('..', import.meta.url))
const envFile = join(checkout, '.env')

/** From the same places as the build's. */
const settings: NodeJS.ProcessEnv = {
  ...(existsSync(envFile) && parseEnv(readFileSync(envFile, 'utf8'))),
  ...process.env,
}

/** What the app was built to be called, if anything. */
export const appName = settings.VITE_APP_NAME

/** Where a start with `npm start` finds the app. */
export const builtApp = join(checkout, 'dist')

export const dataFile = resolve(checkout, settings.DATA_FILE || 'data/platform.sqlite')

/** A wrong port ends the program with a sentence, not with a server that nobody finds. */
export function readPort(setting = settings.PORT || '4100'): number {
  const port = Number(setting)
  if (Number.isInteger(port) && port > 0 && port < 65536) return port
  return endWith(`PORT must be a number from 1 to 65535. It is "${setting}".`)
}

export function endWith(reason: string): never {
  console.error(reason)
  process.exit(1)
}
