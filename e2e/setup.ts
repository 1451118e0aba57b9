import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { build } from 'vite'
import type { TestProject } from 'vitest/node'
import { ensureChromium } from './chromium.ts'
import { ensureWebKit } from './webkit/install.ts'

declare module 'vitest' {
  interface ProvidedContext {
    chromiumPath: string
    /** Empty where that engine can't be had. */
    webKitPath: string
    builtApp: string
  }
}

/** The journeys run in a real browser, against the app as it is delivered. */
export default async function setup(project: TestProject) {
  const builtApp = mkdtempSync(join(tmpdir(), 'journeys-'))
  project.provide('chromiumPath', ensureChromium())
  project.provide('webKitPath', ensureWebKit() ?? '')
  project.provide('builtApp', builtApp)
  await build({ logLevel: 'error', build: { outDir: builtApp, emptyOutDir: true } })
  return () => rmSync(builtApp, { recursive: true, force: true })
}
