import type { AppLocale } from '@/core/context'

/** What phones, the server and stored settings call our languages, in lower case. */
const localesByCode: Record<string, AppLocale> & Record<AppLocale, AppLocale> = {
  en: 'en-us',
  'en-us': 'en-us',
  'en-gb': 'en-us',
  id: 'id',
  'id-id': 'id',
  zh: 'zh-cn',
  'zh-cn': 'zh-cn',
  'zh-hans': 'zh-cn',
  'zh-hans-cn': 'zh-cn',
  'zh-hk': 'zh-hk',
  'zh-tw': 'zh-hk',
  'zh-hant': 'zh-hk',
  'zh-hans-hk': 'zh-hk',
}

/** The language that a code of any family names, in any letter case. */
export function localeOfCode(code: string): AppLocale | undefined {
  const name = code.toLowerCase()
  return Object.hasOwn(localesByCode, name) ? localesByCode[name] : undefined
}

export type RuntimeLocale = 'en' | 'zh-Hans' | 'zh-Hant' | 'id'

export const runtimeLocales: Readonly<Record<AppLocale, RuntimeLocale>> = {
  'en-us': 'en',
  'zh-cn': 'zh-Hans',
  'zh-hk': 'zh-Hant',
  id: 'id',
}
