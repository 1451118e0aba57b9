import { createI18n } from 'vue-i18n'
import type { TextKey } from './textKeys'

export const i18n = createI18n({ legacy: false, locale: 'en-us', fallbackLocale: false, messages: {} })

type Places = Record<string, unknown> | readonly unknown[]

/**
 * The text of a key in the app's language, its places filled by name or from a list. Places without a value stay
 * empty. Texts in templates follow a change of language.
 */
export const t: (key: TextKey, values?: Places) => string = translate

/** The same for keys that come with data. An unknown one gives itself. */
export function translate(key: string, values: Places = {}): string {
  return i18n.global.t(key, values as Record<string, unknown>)
}
