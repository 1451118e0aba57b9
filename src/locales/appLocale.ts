import dayjs from 'dayjs'
import { shallowRef } from 'vue'
import type { AppLocale } from '@/core/context'
import { languages, localeOfCode } from '@/core/languages'
import { storage, systemInformation, toast } from '@/platform'
import { messages, t } from './i18n'
import { completeMessages, type Messages } from './messages'
import type { OwnTexts } from './own/en-us'

/** Texts and the date library's words, fetched when their language is first used. */
const load: Record<AppLocale, () => Promise<Language>> = {
  'en-us': () => import('./languages/en-us'),
  'zh-cn': () => import('./languages/zh-cn'),
  'zh-hk': () => import('./languages/zh-hk'),
  id: () => import('./languages/id'),
}

interface Language {
  texts: object
  ownTexts: OwnTexts
  /** The date library's own words. */
  dates: ILocale
}

const current = shallowRef<AppLocale>('en-us')
let wanted: AppLocale

const tables: Partial<Record<AppLocale, Messages>> = {}

/** The app's language. What reads it in a template or a computed value follows a change. */
export function getAppLocale(): AppLocale {
  return current.value
}

/** What the page and the user's account call the app's language: "en", "zh-Hans", "zh-Hant" or "id". */
export function getRuntimeLocale() {
  return languages[getAppLocale()].runtimeLocale
}

/** The phone's language, or simplified Chinese when the app does not speak it. */
export function getSystemLocale(): AppLocale {
  return localeOfCode(systemInformation().osLanguage) ?? 'zh-cn'
}

/** Shows the language that was last chosen, else the phone's. The app waits for it before it draws anything. */
export function restoreAppLocale(): Promise<void> {
  return show(localeOfCode(storage.get('locale')) ?? getSystemLocale())
}

/**
 * Switches texts and dates, and remembers the choice. Takes a code of any family; unknown ones change nothing.
 * It never rejects: without a network the texts stay as they are.
 */
export async function setAppLocale(code: string): Promise<void> {
  const locale = localeOfCode(code)
  if (!locale) return
  storage.set('locale', locale)
  try {
    await show(locale)
  } catch {
    toast(t('uniApp.networkDisconnectedTip'), { duration: 3000 })
  }
}

/** The last wish counts: a table that arrives after a newer wish is kept, but not shown. */
async function show(locale: AppLocale) {
  wanted = locale
  const { texts, ownTexts, dates } = await load[locale]()
  tables[locale] ??= completeMessages(texts, ownTexts)
  if (wanted !== locale) return
  dayjs.locale(dates)
  messages.value = tables[locale]
  current.value = locale
}
