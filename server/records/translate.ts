import { readFileSync } from 'node:fs'
import { memoize } from 'es-toolkit'
import type { AppLocale, Translate } from '../../src/core/context.ts'

type Texts = { [name: string]: string | Texts }

const tableOf = memoize((locale: AppLocale): Texts => {
  const file = new URL(`../../src/locales/${locale}.json`, import.meta.url)
  return JSON.parse(readFileSync(file, 'utf8'))
})

/** The client's words, where they become part of a value: "4 stars" in a title. */
export function translateFor(locale: AppLocale): Translate {
  return (key) => {
    let found: string | Texts | undefined = tableOf(locale)
    for (const name of key.split('.')) found = typeof found === 'object' ? found[name] : undefined
    return typeof found === 'string' ? found : ''
  }
}
