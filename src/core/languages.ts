import type { AppLocale } from './context.ts'

/** The app's languages, in the order that users choose from: what else each is called, and what its speakers are used to. */
export const languages = {
  'zh-cn': {
    name: '简体中文',
    /** What phones and stored settings call it, in lower case. */
    codes: ['zh', 'zh-cn', 'zh-hans', 'zh-hans-cn'],
    /** In the page, and where somebody chooses it for their account. */
    runtimeLocale: 'zh-Hans',
    /** In the site's configuration. */
    siteKey: 'zh-CN',
    /** In the build settings. */
    settingKey: 'CN',
    /** In requests, followed by what its speakers would rather read than nothing. */
    accepted: 'zh-CN;q=0.9,zh-HK;q=0.8,en;q=0.7',
    mobilePrefix: '86',
    weekStartsOnMonday: true,
  },
  'zh-hk': {
    name: '繁體中文',
    codes: ['zh-hk', 'zh-tw', 'zh-hant', 'zh-hans-hk'],
    runtimeLocale: 'zh-Hant',
    siteKey: 'zh-HK',
    settingKey: 'HK',
    accepted: 'zh-HK;q=0.9,en;q=0.8,zh-CN;q=0.7',
    mobilePrefix: '852',
    weekStartsOnMonday: false,
  },
  'en-us': {
    name: 'English',
    codes: ['en', 'en-us', 'en-gb'],
    runtimeLocale: 'en',
    siteKey: 'en-US',
    settingKey: 'EN',
    accepted: 'en;q=0.9,zh-HK;q=0.8,zh-CN;q=0.7',
    mobilePrefix: '852',
    weekStartsOnMonday: false,
  },
  id: {
    name: 'Bahasa Indonesia',
    codes: ['id', 'id-id'],
    runtimeLocale: 'id',
    siteKey: 'id',
    settingKey: 'ID',
    accepted: 'id;q=0.9,zh-HK;q=0.8,zh-CN;q=0.7',
    mobilePrefix: '62',
    weekStartsOnMonday: true,
  },
} as const

/** The language that a code names, in any letter case. */
export function localeOfCode(code: string): AppLocale | undefined {
  const locales = Object.keys(languages) as AppLocale[]
  return locales.find((locale) => languages[locale].codes.some((known) => known === code.toLowerCase()))
}
