import type { Plugin } from 'vite'
import { pieceNames } from './scriptGroups.ts'

/**
 * Browsers compile a function when it is first called, which keeps a slow phone busy for half a second at the start. Where a
 * script says this on top, they do it while the script is still on its way, beside the main thread.
 */
export function compileHints(): Plugin {
  return {
    name: 'compile-hints',
    apply: 'build',
    generateBundle: {
      // On top of what the build itself puts there.
      order: 'post',
      handler(_, bundle) {
        for (const output of Object.values(bundle))
          if (output.type === 'chunk' && (output.isEntry || pieceNames.includes(output.name)))
            output.code = `//# allFunctionsCalledOnLoad\n${output.code}`
      },
    },
  }
}
