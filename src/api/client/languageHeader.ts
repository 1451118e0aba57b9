/*
 * Looks up the accept-language header for the app's current locale.
 */
import { getAppLocale } from '@/locales'
import { acceptLanguages } from './acceptLanguages'

export function languageHeader() {
  return { 'accept-language': acceptLanguages[getAppLocale()] }
}
