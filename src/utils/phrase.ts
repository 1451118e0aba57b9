import { getAppLocale } from '@/locales'

/** One line from several texts. Chinese is written without blanks between them. */
export function phrase(...texts: string[]): string {
  return texts.map((text) => text.trim()).join(getAppLocale().startsWith('zh') ? '' : ' ')
}
