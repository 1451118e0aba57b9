import { fileURLToPath } from 'node:url'
import type { Plugin } from 'vite'
import { scriptEnd } from '../src/platform/device/scriptEnd.ts'

const scripts = fileURLToPath(new URL('../src/platform/device/scripts.ts', import.meta.url))

/** Puts a loader of our own in place of the one that the build wraps around each late import, and marks where scripts end. */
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
    generateBundle: {
      order: 'post',
      handler(_, bundle) {
        for (const output of Object.values(bundle)) {
          if (output.type === 'chunk') output.code = nameLoneParts(output.code) + scriptEnd
          // Workers come in as finished files.
          else if (output.fileName.endsWith('.js')) output.source = `${output.source as string}${scriptEnd}`
        }
      },
    },
  }
}

/** The build names no files for a part that is a single one. */
function nameLoneParts(code: string) {
  return code.replace(/(import\([`'"]\.\/([^`'"]+)[`'"]\)),\[\]/g, '$1,["assets/$2"]')
}
