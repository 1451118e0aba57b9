import { getAppLocale } from '@/locales'
import { findTimeZone } from '@/platform/device/timeZone'
import { acceptLanguages } from './acceptLanguages'

/** Whom the answer is for: in their language, and by their clock. */
export function readerHeader() {
  return { 'accept-language': acceptLanguages[getAppLocale()], 'x-time-zone': findTimeZone() }
}
