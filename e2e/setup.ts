import { build } from 'vite'
import type { TestProject } from 'vitest/node'
import { ensureChromium } from './chromium.ts'

declare module 'vitest' {
  interface ProvidedContext {
    chromiumPath: string
  }
}

/** The journeys run in a real browser, against the app as it is delivered. */
export default async function setup(project: TestProject) {
  project.provide('chromiumPath', ensureChromium())
  await build({ logLevel: 'warn', mode: 'production' })
}
