import type { AppLocale } from '@/core/context'
import { fetchScript } from '@/platform/device/scripts'
import { findLocale } from './language'

/** In milliseconds. */
export const pageDelay = 300

/** What the first steps of the app ask for. Files are numbers in `files`. */
export interface Start {
  base: string
  files: string[]
  /** What the app itself consists of, beside its first script. */
  app: number[]
  languages: Record<AppLocale, number[]>
  /** Also by what a phone opens that was told no page: "guest" and "member". */
  pages: Record<string, number[]>
}

/** The language and the page that the address names. */
export function askForScript({ base, files, app, languages, pages }: Start) {
  const { 'store.config': login = '' } = localStorage
  const page =
    pages[location.pathname.slice(base.length)] ?? pages[/accessToken/.test(login) ? 'member' : 'guest']!
  const askFor = (numbers: number[]) => {
    // What fails here is fetched again when it is needed.
    for (const number of numbers) fetchScript(base + files[number]).catch(() => {})
  }
  askFor([...app, ...languages[findLocale()]])
  // On a weak line the app itself arrives first, and gets going while its page is on the way.
  setTimeout(askFor, pageDelay, page)
}
