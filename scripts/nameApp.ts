import { readFile, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { escape } from 'es-toolkit'
import type { Plugin } from 'vite'
import { readSettings } from '../src/config/buildSettings.ts'

/** Writes the app's name where it is read before the app runs: in the page's title, and under its icon on a home screen. */
export function nameApp(): Plugin {
  let name = ''
  return {
    name: 'name-app',
    configResolved({ env }) {
      name = readSettings(env).VITE_APP_NAME
    },
    transformIndexHtml: { order: 'pre', handler: (html) => html.replace('%APP_NAME%', () => escape(name)) },
    async writeBundle({ dir = '' }) {
      const file = join(dir, 'static/manifest.webmanifest')
      const manifest = JSON.parse(await readFile(file, 'utf8'))
      await writeFile(file, JSON.stringify({ ...manifest, name }))
    },
  }
}
