import { localeOfCode } from '@/core/languages'

/** What the app is going to speak: the language that was last chosen, else the phone's. */
export const findLocale = () =>
  localeOfCode(localStorage.locale ?? '') ?? localeOfCode(navigator.language) ?? 'zh-cn'
