import type { RuntimeLocale } from '@/locales'

/** Each language under its own name. */
const names: Record<RuntimeLocale, string> = {
  'zh-Hans': '简体中文',
  'zh-Hant': '繁體中文',
  en: 'English',
  id: 'Bahasa Indonesia',
}

/** The languages that the user can choose. */
export const languages = Object.entries(names).map(([code, label]) => ({
  code: code as RuntimeLocale,
  label,
}))
