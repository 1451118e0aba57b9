import { existsSync, readdirSync } from 'node:fs'
import { join } from 'node:path'
import { hasDebianPackages, installPackages } from '../debian.ts'

/** Each kind of machine has its libraries in a folder of its own. */
const libraries = '/usr/lib'
const programs = ['/usr/bin/WebKitWebDriver', '/usr/bin/Xvfb']

/**
 * The path of a browser with WebKit, the engine of every iPhone. Debian has it as packages, which are installed where that is
 * allowed. Elsewhere there is none, and its journey is left out.
 */
export function ensureWebKit(): string | undefined {
  const path = findWebKit() ?? installWebKit()
  if (!path) console.log('The journey in WebKit is left out: it needs Debian’s webkit2gtk-driver and xvfb.')
  return path
}

function findWebKit(): string | undefined {
  if (!programs.every((path) => existsSync(path))) return undefined
  return readdirSync(libraries)
    .map((machine) => join(libraries, machine, 'webkit2gtk-4.1/MiniBrowser'))
    .find((path) => existsSync(path))
}

function installWebKit(): string | undefined {
  if (!hasDebianPackages()) return undefined
  console.log('The journey in WebKit needs webkit2gtk-driver and xvfb. Installing them.')
  installPackages('webkit2gtk-driver', 'xvfb')
  return findWebKit()
}
