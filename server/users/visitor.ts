import type { AppLocale } from '../../src/core/context.ts'

/** What somebody is called who came by a link: nobody knows their name. */
export const visitorNames: Record<AppLocale, string> = {
  'en-us': 'A visitor',
  id: 'Pengunjung',
  'zh-hk': '訪客',
  'zh-cn': '访客',
}
