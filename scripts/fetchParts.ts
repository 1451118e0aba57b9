import { fileURLToPath } from 'node:url'
import type { Plugin } from 'vite'

const scripts = fileURLToPath(new URL('../src/platform/device/scripts.ts', import.meta.url))

/** Puts a loader of our own in place of the one that the build wraps around each late import. */
export function fetchParts(): Plugin {
  return {
    name: 'fetch-parts',
    apply: 'build',
    enforce: 'pre',
    load: {
      order: 'pre',
      handler: (id) =>
        id === '\0vite/preload-helper.js'
          ? `export { loadPart as __vitePreload } from ${JSON.stringify(scripts)}`
          : undefined,
    },
  }
}
