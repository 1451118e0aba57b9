import type { Plugin, Rolldown } from 'vite'
import { localesByCode } from '../src/locales/codes.ts'
import { formEditors } from './scriptGroups.ts'

type Bundle = Rolldown.OutputBundle

/** What the first steps of the app ask for. Files are numbers in `files`. */
interface Start {
  base: string
  files: string[]
  /** The app itself. */
  app: number[]
  languages: Record<string, number[]>
  /** Also by what a phone opens that was told no page: "guest" and "member". */
  pages: Record<string, number[]>
}

/**
 * Lets the browser ask at once for the language and the page that the address names. The app would only find out when it
 * runs, and each step costs a phone half a second. A wrong guess costs its bytes and nothing else.
 */
export function preloadStart(): Plugin {
  let base = ''
  return {
    name: 'preload-start',
    apply: 'build',
    configResolved: (config) => void (base = config.base),
    transformIndexHtml: {
      order: 'post',
      handler(html, { bundle }) {
        const script = `<script>(${preload})(${JSON.stringify(describeStart(base, bundle!))})</script>\n    `
        // After the character set, which belongs to the top, and before the style sheets, which it would have to wait for.
        return html.replace('<link', () => script + '<link')
      },
    },
  }
}

function describeStart(base: string, bundle: Bundle): Start {
  const files: string[] = []
  const numberOf = (file: string) => (files.includes(file) ? files.indexOf(file) : files.push(file) - 1)

  const chunks = Object.values(bundle).filter((output) => output.type === 'chunk')
  const filesFor = (isWanted: (chunk: Rolldown.OutputChunk) => boolean) =>
    [...filesOf(chunks.find(isWanted)!, bundle)].map(numberOf)
  const app = filesFor(({ isEntry }) => isEntry)

  const filesOfModules = (pattern: RegExp): Record<string, number[]> =>
    Object.fromEntries(
      chunks
        .flatMap(({ moduleIds }) => moduleIds)
        .flatMap((id) => {
          const name = pattern.exec(id)?.[1]
          if (!name) return []
          const wanted = filesFor(({ moduleIds }) => moduleIds.includes(id))
          return [[name, wanted.filter((file) => !app.includes(file))]]
        }),
    )
  const pages = filesOfModules(/src\/(pages\/.+)\.vue$/)
  const languages = filesOfModules(/src\/locales\/languages\/(.+)\.ts$/)
  return {
    base,
    files,
    app,
    languages: Object.fromEntries(
      Object.entries(localesByCode).map(([code, name]) => [code, languages[name]!]),
    ),
    pages: {
      ...pages,
      guest: pages['pages/auth/login/password/index']!,
      member: [...pages['pages/launch/index']!, ...pages['pages/workbench/home/index']!],
    },
  }
}

/** A chunk's own file, its styles, and those of all that it needs. */
function filesOf(chunk: Rolldown.OutputChunk, bundle: Bundle, found = new Set<string>()) {
  if (found.has(chunk.fileName)) return found
  found.add(chunk.fileName)
  for (const style of chunk.viteMetadata?.importedCss ?? []) found.add(style)
  const editors = chunk.dynamicImports.filter(
    (name) => (bundle[name] as Rolldown.OutputChunk).name === formEditors,
  )
  for (const name of [...chunk.imports, ...editors])
    filesOf(bundle[name] as Rolldown.OutputChunk, bundle, found)
  return found
}

/** Runs in the page before anything else, just as it stands here: it knows nothing but what it is given. */
function preload({ base, files, app, languages, pages }: Start) {
  const ask = (href: string, kind: object) =>
    document.head.append(Object.assign(document.createElement('link'), { crossOrigin: '', href, ...kind }))
  try {
    const { locale = '', siteConfiguration, siteUrl, 'store.config': login = '' } = localStorage
    const language =
      languages[locale.toLowerCase()] ?? languages[navigator.language.toLowerCase()] ?? languages['zh-cn']!
    const page =
      pages[location.pathname.slice(base.length)] ?? pages[/accessToken/.test(login) ? 'member' : 'guest']!
    // The app itself first: it gets going while the rest is on its way.
    for (const number of new Set([...app, ...language, ...page])) {
      const file = files[number]!
      ask(base + file, file.endsWith('.css') ? { rel: 'preload', as: 'style' } : { rel: 'modulepreload' })
    }
    // The first start of all waits for it.
    if (!siteConfiguration && !siteUrl) ask('/site-config.json', { rel: 'preload', as: 'fetch' })
  } catch {
    // The browser may keep the app from its storage. It then finds out by itself what it needs.
  }
}
