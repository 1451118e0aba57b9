import type { AppLocale } from '@/core/context'

/** What requests call the app's languages. */
export const acceptLanguages: Record<AppLocale, string> = {
  'en-us': 'en;q=0.9,zh-HK;q=0.8,zh-CN;q=0.7',
  'zh-cn': 'zh-CN;q=0.9,zh-HK;q=0.8,en;q=0.7',
  'zh-hk': 'zh-HK;q=0.9,en;q=0.8,zh-CN;q=0.7',
  id: 'id;q=0.9,zh-HK;q=0.8,zh-CN;q=0.7',
}
