import { execFileSync } from 'node:child_process'
import { existsSync } from 'node:fs'
import { delimiter, join } from 'node:path'
import { chromium } from 'playwright-core'

const names = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable', 'chrome']

/** The path of a Chromium. Where there is none, it is installed, or the error says in one line what to do. */
export function ensureChromium(): string {
  const found = findChromium()
  if (found) return found
  console.log('The browser journeys need Chromium. Installing it.')
  try {
    install()
  } catch {
    throw new Error('Install Chromium and run again, or name one in the variable CHROMIUM_PATH.')
  }
  const installed = findChromium()
  if (!installed)
    throw new Error('Install Chromium and run again, or name one in the variable CHROMIUM_PATH.')
  return installed
}

function findChromium(): string | undefined {
  const folders = (process.env.PATH ?? '').split(delimiter)
  const onPath = names.flatMap((name) => folders.map((folder) => join(folder, name)))
  return [process.env.CHROMIUM_PATH, ...onPath, chromium.executablePath()].find(
    (path) => path && existsSync(path),
  )
}

function install() {
  const isDebianRoot = existsSync('/usr/bin/apt-get') && process.getuid?.() === 0
  if (isDebianRoot) {
    execFileSync('apt-get', ['update', '-q'], { stdio: 'ignore' })
    execFileSync('apt-get', ['install', '-y', '-q', 'chromium', 'fonts-noto-cjk'], { stdio: 'ignore' })
  } else {
    execFileSync(process.execPath, ['node_modules/playwright-core/cli.js', 'install', 'chromium'], {
      stdio: 'inherit',
    })
  }
}
