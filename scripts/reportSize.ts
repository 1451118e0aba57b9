import { readFileSync } from 'node:fs'
import { gzipSync } from 'node:zlib'

/** What a phone may fetch before it can sign in. */
const budget = 160 * 1024

interface Chunk {
  file: string
  imports?: string[]
}

const manifest: Record<string, Chunk> = JSON.parse(readFileSync('dist/.vite/manifest.json', 'utf8'))

/** The entry, the first pages and one language, each with all that it imports. */
const first = [
  'index.html',
  'src/pages/launch/index.vue',
  'src/pages/auth/login/password/index.vue',
  largest(Object.keys(manifest).filter((name) => /^src\/locales\/languages\//.test(name))),
]

const files = new Set<string>()
first.forEach(collect)

const total = [...files].reduce((sum, file) => sum + compressed(file), 0)
console.log(
  `\nTo sign in, a phone fetches ${kilobytes(total)} of compressed script (at most ${kilobytes(budget)}).`,
)
if (total > budget) process.exitCode = 1

function collect(name: string) {
  const chunk = manifest[name]
  if (!chunk) throw new Error(`${name} is not in the build`)
  if (files.has(chunk.file)) return
  files.add(chunk.file)
  chunk.imports?.forEach(collect)
}

function largest(names: string[]) {
  return names.sort((a, b) => compressed(manifest[b]!.file) - compressed(manifest[a]!.file))[0]!
}

function compressed(file: string) {
  return gzipSync(readFileSync(`dist/${file}`)).length
}

function kilobytes(bytes: number) {
  return `${(bytes / 1024).toFixed(1)} KB`
}
