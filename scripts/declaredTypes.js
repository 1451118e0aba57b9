import { createHash } from 'node:crypto'
import { existsSync, readFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'

const checked = fileURLToPath(new URL('../.cache/node.tsbuildinfo', import.meta.url))

/**
 * One word for all that the project's files declare to each other, by the compiler's latest check. It stays the same when only the
 * inside of a function changes.
 */
export function declaredTypes() {
  if (!existsSync(checked)) return ''
  const { fileInfos } = JSON.parse(readFileSync(checked, 'utf8'))
  const declarations = fileInfos.map((file) => file.signature ?? file.version ?? file)
  return createHash('sha256').update(declarations.join()).digest('hex')
}
