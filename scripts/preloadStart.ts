/*
 * Puts a small script into the built page that is handed a list of the build's files and of which
 * ones the app, each language and each page need. The script comes from a separate build in
 * memory, and the list from walking the imports of the finished chunks. The page's style sheet
 * link and its picture are rearranged in the same pass. All of this needs the resolved
 * configuration, which is kept from an earlier hook.
 */
import { readFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import { build, type Plugin, type ResolvedConfig, type Rolldown } from 'vite'
import type { Start } from '../src/ahead/script.ts'

type Bundle = Rolldown.OutputBundle

const source = (path: string) => fileURLToPath(new URL(`../src/${path}`, import.meta.url))

/** Writes `src/ahead` into the page, and tells it what the build has made. */
export function preloadStart(): Plugin {
  let config: ResolvedConfig
  return {
    name: 'preload-start',
    apply: 'build',
    configResolved: (resolved) => void (config = resolved),
    transformIndexHtml: {
      order: 'post',
      async handler(html, { bundle }) {
        const start = JSON.stringify(describeStart(config.base, bundle!))
        const script = `<script>${await bundleAhead(config)};askAhead(${start})</script>\n    `
        // Without such a link this is an empty string, and taking it out below changes nothing.
        const [styles = ''] = html.match(/<link rel="stylesheet".*/) ?? []
        // The script goes in by a function, because a replacement string would give a meaning to
        // every $& or $1 within the code.
        return (
          html
            // After the character set, which belongs to the top.
            .replace('<link', () => script + '<link')
            // What stands before the style sheet is seen while that is on its way.
            .replace(styles, '')
            .replace('<div id="app">', (app) => `${styles}\n    ${app}`)
            // The picture that one waits with needn't be waited for.
            .replace(/<img [^>]*>/, readLogo)
        )
      },
    },
  }
}

const readLogo = () =>
  readFileSync(source('../public/static/icon/app-logo.svg'), 'utf8').replace(
    '<svg',
    '<svg aria-hidden="true"',
  )

async function bundleAhead({ base, envDir }: ResolvedConfig): Promise<string> {
  // No configuration file is read, so this plugin doesn't start itself again; what the script
  // needs of it, such as the "@" alias, is repeated here. The name is the global variable that the
  // page's script then calls.
  const result = await build({
    configFile: false,
    logLevel: 'error',
    base,
    envDir,
    resolve: { alias: { '@': source('') } },
    build: {
      write: false,
      target: 'es2022',
      lib: { entry: source('ahead/index.ts'), formats: ['iife'], name: 'askAhead' },
    },
  })
  // A library build gives one result for each format, and there is only one format.
  return (result as Rolldown.RolldownOutput[])[0]!.output[0].code
}

function describeStart(base: string, bundle: Bundle): Start {
  const files: string[] = []
  // A file's number is its place in the list: the first gets 0, the next 1, and a file that is
  // asked for again keeps its number. push returns the new length, hence the - 1.
  const numberOf = (file: string) => (files.includes(file) ? files.indexOf(file) : files.push(file) - 1)

  const chunks = Object.values(bundle).filter((output) => output.type === 'chunk')
  const filesFor = (isWanted: (chunk: Rolldown.OutputChunk) => boolean) =>
    [...filesOf(chunks.find(isWanted)!, bundle)].map(numberOf)
  // Has to be known before the pages and languages, which leave out what the app brings along
  // anyway.
  const app = filesFor(({ isEntry }) => isEntry)
  const first = numberOf(chunks.find(({ isEntry }) => isEntry)!.fileName)

  const filesOfModules = (pattern: RegExp): Record<string, number[]> =>
    Object.fromEntries(
      chunks
        .flatMap(({ moduleIds }) => moduleIds)
        .flatMap((id) => {
          // A page at src/pages/launch/index.vue gets the key "pages/launch/index". Ids with a
          // query after .vue, as for the parts of a component, don't match.
          const name = pattern.exec(id)?.[1]
          if (!name) return []
          const wanted = filesFor(({ moduleIds }) => moduleIds.includes(id))
          return [[name, wanted.filter((file) => !app.includes(file))]]
        }),
    )
  const pages = filesOfModules(/src\/(pages\/.+)\.vue$/)
  const languages = filesOfModules(/src\/locales\/languages\/(.+)\.ts$/)
  // The list of files is complete only now, after all lookups above have added to it. Whoever
  // moves one of the pages named below has to change its key here too: without the launch or home
  // page, the spread throws and the build stops.
  return {
    base,
    files,
    app: app.filter((file) => file !== first),
    languages: languages as Start['languages'],
    pages: {
      ...pages,
      guest: pages['pages/auth/login/password/index']!,
      member: [...pages['pages/launch/index']!, ...pages['pages/workbench/home/index']!],
    },
  }
}

/** A chunk's own file, and those of all that it needs. */
function filesOf(chunk: Rolldown.OutputChunk, bundle: Bundle, found = new Set<string>()) {
  // The set is both the result and the guard that ends the walk where chunks import each other.
  // Late imports are not followed, since they stand in a list of their own.
  if (found.has(chunk.fileName)) return found
  found.add(chunk.fileName)
  for (const name of chunk.imports) filesOf(bundle[name] as Rolldown.OutputChunk, bundle, found)
  return found
}
