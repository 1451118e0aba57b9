// @vitest-environment happy-dom
import dayjs from 'dayjs'
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { computed } from 'vue'
import { storage } from '@/platform'
import { chromeText, getAppLocale, getRuntimeLocale, restoreAppLocale, setAppLocale, t, translate } from '.'

/**
 * Decides what language the phone reports. Calling it again replaces the earlier answer, so each
 * case sets its own.
 */
const phoneSpeaks = (language: string) => vi.spyOn(navigator, 'language', 'get').mockReturnValue(language)

// Only the stored choice is cleared. The language shown lives in the module and carries over from
// test to test, so a test has to set the one it needs.
beforeEach(() => storage.clear())

describe('the language of the app', () => {
  // In order: the stored code, the phone's language, the app's language and its runtime name.
  // "constructor" is there because every plain object inherits that name; only the check for own
  // keys keeps it from passing as a language, and the phone's is taken instead.
  it.each([
    ['', 'zh-TW', 'zh-hk', 'zh-Hant'],
    ['', 'zh-Hans-HK', 'zh-hk', 'zh-Hant'],
    ['', 'en-GB', 'en-us', 'en'],
    ['', 'id-ID', 'id', 'id'],
    ['', 'fr-FR', 'zh-cn', 'zh-Hans'],
    ['', '', 'zh-cn', 'zh-Hans'],
    ['zh-Hans', 'en-US', 'zh-cn', 'zh-Hans'],
    ['ZH-HK', 'en-US', 'zh-hk', 'zh-Hant'],
    ['EN-US', 'id', 'en-us', 'en'],
    ['constructor', 'id', 'id', 'id'],
  ])('stored %j on a phone that speaks %j is %s', async (stored, phone, locale, runtimeLocale) => {
    storage.set('locale', stored)
    phoneSpeaks(phone)
    await restoreAppLocale()
    // The stored value is compared as well, since restoring must not rewrite it: "ZH-HK" shows
    // zh-hk but stays in capitals in the storage.
    expect([getAppLocale(), getRuntimeLocale(), storage.get('locale')]).toEqual([
      locale,
      runtimeLocale,
      stored,
    ])
  })

  it('switches texts, chrome and dates at once and stays chosen; the last of two quick choices wins', async () => {
    await setAppLocale('en')
    // Created once and read again after the switch, so a new value proves that it follows the
    // language.
    const drawn = computed(
      () => `${t('button.sure')} ${chromeText('\ue6bc %pages.message.allRead% %no.key%')}`,
    )
    expect(drawn.value).toBe('Sure \ue6bc AllRead %no.key%')
    // Both calls start before either table has arrived. The second replaces the wish, so the
    // Indonesian table is kept but not shown, in whichever order the two load.
    await Promise.all([setAppLocale('id'), setAppLocale('zh-Hant')])
    expect(drawn.value).toBe('確定 \ue6bc 全部已讀 %no.key%')
    expect(dayjs('2024-03-15').format('dddd')).toBe('星期五')
    // An unknown code returns before anything is stored, so both the language and the remembered
    // choice remain.
    await setAppLocale('klingon')
    expect([getAppLocale(), storage.get('locale')]).toEqual(['zh-hk', 'zh-hk'])
  })
})

describe('texts', () => {
  // A place without a value leaves its two spaces side by side, a list fills places by index, and
  // a value that is itself a key, such as "e.user.fields.name", can be replaced by its text.
  it.each([
    ['en-us', 'var.validate.input', { field: 'Email' }, 'Please enter the correct Email'],
    ['zh-cn', 'appToTal', undefined, '共  个应用'],
    ['en-us', 'auth.welcomeMessage', ['Acme'], 'Welcome to Acme zero code cloud development platform'],
    ['en-us', 'validations.messages.required', { field: 'e.user.fields.name' }, 'Name cannot be empty'],
    ['en-us', 'no.such.key', undefined, 'no.such.key'],
    ['zh-cn', 'common.time.LAST_YEAR', undefined, '去年'],
    // Labels made of two texts.
    ['zh-cn', 'e.user.fill__name', undefined, '请输入姓名'],
    ['zh-hk', 'e.auth.fill__phone', undefined, '請輸入手機號碼'],
    ['en-us', 'e.auth.fill__phone', undefined, 'Please Fill InPhone Number'],
    ['en-us', 'e.department.delete', undefined, 'DeleteDepartment'],
    ['id', 'e.organInfo.fillSelect__industry', undefined, 'Harap Pilih Industri'],
  ])('%s %s', async (locale, key, values, text) => {
    await setAppLocale(locale)
    expect(translate(key, values)).toBe(text)
  })
})
