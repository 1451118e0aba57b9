import type { Language } from '../base/language.ts'

/** What somebody is called who came by a link: nobody knows their name. */
export const visitorNames: Record<Language, string> = {
  'en-US': 'A visitor',
  id: 'Pengunjung',
  'zh-HK': '訪客',
  'zh-CN': '访客',
}
