import type { AppLocale } from '@/core/context'
import { findLocale } from './language'

/** What the first steps of the app ask for. Files are numbers in `files`. */
export interface Start {
  base: string
  files: string[]
  languages: Record<AppLocale, number[]>
  /** Also by what a phone opens that was told no page: "guest" and "member". */
  pages: Record<string, number[]>
}

/** The language and the page that the address names. */
export function askForScript({ base, files, languages, pages }: Start) {
  const { siteConfiguration, siteUrl, 'store.config': login = '' } = localStorage
  const page =
    pages[location.pathname.slice(base.length)] ?? pages[/accessToken/.test(login) ? 'member' : 'guest']!
  const askFor = (numbers: number[]) => {
    for (const number of numbers) ask(base + files[number], { rel: 'modulepreload' })
  }
  askFor(languages[findLocale()])
  // On a weak line the app itself arrives first, and gets going while its page is on the way.
  setTimeout(askFor, 300, page)
  // The first start of all waits for it.
  if (!siteConfiguration && !siteUrl) ask('/site-config.json', { rel: 'preload', as: 'fetch' })
}

function ask(href: string, kind: object) {
  document.head.append(Object.assign(document.createElement('link'), { crossOrigin: '', href, ...kind }))
}
