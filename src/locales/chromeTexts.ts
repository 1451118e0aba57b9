/*
 * Turns the marked-up titles of routes into words of the current language. Each key between
 * percent signs is looked up in the small table here first and in the app's loaded texts after
 * that. Both lookups read reactive state, so a computed title is worked out again when the
 * language changes.
 */
import type { AppLocale } from '@/core/context'
import { getAppLocale } from './appLocale'
import { translate } from './i18n'

/** The words of title bars and tabs. Routes name them between percent signs. */
const chromeTexts: Record<string, Record<AppLocale, string>> = {
  'tabbar.message': { 'en-us': 'Message', id: 'informasi', 'zh-cn': '消息', 'zh-hk': '消息' },
  'tabbar.workbench': { 'en-us': 'Workbench', id: 'meja kerja', 'zh-cn': '工作台', 'zh-hk': '工作台' },
  'tabbar.setting': { 'en-us': 'My', id: 'milikku', 'zh-cn': '我的', 'zh-hk': '我的' },
  'pages.message.title': { 'en-us': 'Message', id: 'informasi', 'zh-cn': '消息', 'zh-hk': '消息' },
  'pages.message.allRead': {
    'en-us': 'AllRead',
    id: 'Tandai Semua sebagai Sudah Dibaca',
    'zh-cn': '全部已读',
    'zh-hk': '全部已讀',
  },
  'pages.approval.title': { 'en-us': 'My Tasks', id: 'Tugas Saya', 'zh-cn': '我的流程', 'zh-hk': '我的流程' },
  'pages.settings.system': {
    'en-us': 'Settings',
    id: 'pengaturan sistem',
    'zh-cn': '系统设置',
    'zh-hk': '系統設置',
  },
  'pages.settings.language': {
    'en-us': 'Language',
    id: 'pengaturan bahasa',
    'zh-cn': '语言设置',
    'zh-hk': '語言設定',
  },
  'button.search': { 'en-us': 'Search', id: 'mencari', 'zh-cn': '搜索', 'zh-hk': '搜索' },
  'button.join': { 'en-us': 'Join', id: 'Gabung', 'zh-cn': '加入', 'zh-hk': '加入' },
  'button.cancel': { 'en-us': 'Cancel', id: 'Batal', 'zh-cn': '取消', 'zh-hk': '取消' },
  'button.save': { 'en-us': 'Save', id: 'Simpan', 'zh-cn': '保存', 'zh-hk': '保存' },
}

/** Puts words in place of every key between percent signs: the chrome's own, or those of the app's texts. */
export function chromeText(text: string): string {
  // A key consists of word characters and dots, so a lone percent sign or one followed by a space
  // stays as it is.
  return text.replace(/%([\w.]+)%/g, (whole, key: string) => {
    // `translate` gives back a key that it doesn't know. That is how a miss is noticed: "%no.key%"
    // yields "no.key", equal to the key, and the whole match stays with its percent signs.
    const words = chromeTexts[key]?.[getAppLocale()] ?? translate(key)
    return words === key ? whole : words
  })
}
