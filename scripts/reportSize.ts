import { readFileSync } from 'node:fs'
import { gzipSync } from 'node:zlib'

/** What a phone may fetch before it can sign in. */
const budget = 130 * 1024

interface Chunk {
  name?: string
  file: string
  imports?: string[]
}

const manifest: Record<string, Chunk> = JSON.parse(readFileSync('dist/.vite/manifest.json', 'utf8'))

/** The app, the sign-in page and one language, each with all that it imports. */
const first = [
  'index.html',
  pieceOf('sign-in'),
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

/** The piece that `scriptGroups.ts` calls by this name. */
function pieceOf(wanted: string) {
  const found = Object.keys(manifest).find((key) => manifest[key]!.name === wanted)
  if (!found) throw new Error(`There is no piece called ${wanted}`)
  return found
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
