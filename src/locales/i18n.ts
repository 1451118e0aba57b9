import { createI18n } from 'vue-i18n'

export const i18n = createI18n({ legacy: false, locale: 'en-us', fallbackLocale: false, messages: {} })

/**
 * The text of a key in the app's language, its places filled by name or from a list. Places without a value stay
 * empty, an unknown key gives itself. Texts in templates follow a change of language.
 */
export function t(key: string, values: Record<string, unknown> | readonly unknown[] = {}): string {
  return i18n.global.t(key, values as Record<string, unknown>)
}
