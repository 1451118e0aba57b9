/*
 * Finds a Chromium for the browser tests and installs one if need be. ensureChromium looks first,
 * then installs and looks again, and throws if there is still none.
 */
import { spawnSync } from 'node:child_process'
import { existsSync } from 'node:fs'
import { delimiter, join } from 'node:path'
import { chromium } from 'playwright-core'
import { hasDebianPackages, installPackages } from './debian.ts'

const names = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable', 'chrome']

/** The path of a Chromium. Where there is none, it is installed, or the error says in one line what to do. */
export function ensureChromium(): string {
  const path = findChromium() ?? installChromium()
  if (!path) throw new Error('Install Chromium and run again, or name one in the variable CHROMIUM_PATH.')
  return path
}

function findChromium(): string | undefined {
  const folders = (process.env.PATH ?? '').split(delimiter)
  // Goes name by name through all folders, so a chromium anywhere on the path comes before a
  // google-chrome. CHROMIUM_PATH precedes them, and playwright's own download comes last.
  const onPath = names.flatMap((name) => folders.map((folder) => join(folder, name)))
  return [process.env.CHROMIUM_PATH, ...onPath, chromium.executablePath()].find(
    (path) => path && existsSync(path),
  )
}

function installChromium(): string | undefined {
  console.log('The browser journeys need Chromium. Installing it.')
  if (hasDebianPackages()) {
    installPackages('chromium', 'fonts-noto-cjk')
  } else {
    spawnSync(process.execPath, ['node_modules/playwright-core/cli.js', 'install', 'chromium'], {
      stdio: 'inherit',
    })
  }
  // The result of the installation isn't read: whether a browser can now be found decides.
  return findChromium()
}
