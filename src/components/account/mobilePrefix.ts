import { getAppLocale } from '@/locales'

/** The dial code, without a plus sign, that most people who use the app's language have. */
export function defaultMobilePrefix(): string {
  return { 'en-us': '852', 'zh-hk': '852', 'zh-cn': '86', id: '62' }[getAppLocale()]
}
