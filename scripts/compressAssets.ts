import { writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { promisify } from 'node:util'
import { brotliCompress } from 'node:zlib'
import type { Plugin } from 'vite'

const compress = promisify(brotliCompress)

/** Writes scripts and style sheets a second time, as small as they get. A server hands those to phones that can read them. */
export function compressAssets(): Plugin {
  return {
    name: 'compress-assets',
    apply: 'build',
    async writeBundle({ dir = '' }, bundle) {
      const assets = Object.values(bundle).filter(({ fileName }) => /\.(js|css|wasm)$/.test(fileName))
      await Promise.all(
        assets.map(async (asset) => {
          const content = asset.type === 'chunk' ? asset.code : asset.source
          await writeFile(join(dir, `${asset.fileName}.br`), await compress(content))
        }),
      )
    },
  }
}
