import { languages } from '@/core/languages'
import { getAppLocale } from '@/locales'

/** The dial code, without a plus sign, that most people who use the app's language have. */
export function defaultMobilePrefix(): string {
  return languages[getAppLocale()].mobilePrefix
}
