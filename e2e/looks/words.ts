import { mapValues } from 'es-toolkit'
import type { AppLocale } from '../../src/core/context.ts'
import { messages, translate } from '../../src/locales/i18n.ts'
import * as english from '../../src/locales/languages/en-us.ts'
import * as indonesian from '../../src/locales/languages/id.ts'
import * as simplified from '../../src/locales/languages/zh-cn.ts'
import * as traditional from '../../src/locales/languages/zh-hk.ts'
import { completeMessages, type Messages } from '../../src/locales/messages.ts'

const languages = { 'en-us': english, 'zh-cn': simplified, 'zh-hk': traditional, id: indonesian }

const tables = mapValues(languages, ({ texts, ownTexts }) => completeMessages(texts, ownTexts))
const words = mapValues(tables, (table) => new Set(textsOf(table)))

function textsOf(table: Messages): string[] {
  return Object.values(table).flatMap((text) => {
    if (typeof text === 'string') return text.replace(/\{.*?\}/g, '').trim()
    return Array.isArray(text) ? text : textsOf(text)
  })
}

/** What a button that bears a key's text is called. Other names stay as they are. */
export function nameIn(locale: AppLocale, key: string): string {
  messages.value = tables[locale]
  return translate(key).trim()
}

/** Names in the demo that the app knows as words of its own, too. */
const demoNames = new Set(
  'About,Average,Days,Department,Email,Export,Hong Kong,Name,Number,Orvel,Permanent,Phone,Product,Signature,Total,北京市'.split(
    ',',
  ),
)

/** Texts that the app has in another language only. */
export function foreignTexts(locale: AppLocale, texts: string[]): string[] {
  const others = Object.values(words).filter((each) => each !== words[locale])
  const isForeign = (text: string) => !words[locale].has(text) && others.some((each) => each.has(text))
  return texts.filter((text) => isForeign(text) && !demoNames.has(text))
}

/** Keys that nobody turned into words, and values that nobody filled in. */
export function rawTexts(texts: string[]): string[] {
  return texts.filter((text) =>
    /^(%?[a-z]\w*(\.\w+){1,5}%?|undefined|null|NaN|\[object \w+\])$|\{\w*\}/.test(text),
  )
}
