import { existsSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import type { Plugin } from 'vite'

const week = 7 * 24 * 60 * 60 * 1000

/**
 * Windows that are open during an update ask for the files of their own build when they need them. Those stay for a week
 * after another build has replaced them: nobody has to leave a half-filled form for a page that belongs to it.
 */
export function keepFormerFiles(): Plugin {
  return {
    name: 'keep-former-files',
    apply: 'build',
    config: () => ({ build: { emptyOutDir: false } }),
    writeBundle({ dir = '' }, bundle) {
      const list = join(dir, '.vite/replaced.json')
      const known: Record<string, number> = existsSync(list) ? JSON.parse(readFileSync(list, 'utf8')) : {}
      const replaced: typeof known = {}
      for (const name of readdirSync(join(dir, 'assets'))) {
        if (`assets/${name.replace(/\.br$/, '')}` in bundle) continue
        const since = known[name] ?? Date.now()
        if (Date.now() - since < week) replaced[name] = since
        else rmSync(join(dir, 'assets', name))
      }
      writeFileSync(list, JSON.stringify(replaced))
    },
  }
}
