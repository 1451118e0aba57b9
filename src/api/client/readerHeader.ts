import { languages } from '@/core/languages'
import { getAppLocale } from '@/locales'
import { findTimeZone } from '@/platform/device/timeZone'

/** Whom the answer is for: in their language, and by their clock. */
export function readerHeader() {
  return { 'accept-language': languages[getAppLocale()].accepted, 'x-time-zone': findTimeZone() }
}
