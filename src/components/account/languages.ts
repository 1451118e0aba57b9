import type { RuntimeLocale } from '@/locales'

/** The languages that the user can choose, each under its own name. */
export const languages: readonly { label: string; code: RuntimeLocale }[] = [
  { label: '简体中文', code: 'zh-Hans' },
  { label: '繁體中文', code: 'zh-Hant' },
  { label: 'English', code: 'en' },
  { label: 'Bahasa Indonesia', code: 'id' },
]
