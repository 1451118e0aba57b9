import { getAppLocale } from '@/locales'

/** One line from several texts. Chinese is written without blanks between them. */
export function phrase(...texts: string[]): string {
  return texts.map((text) => text.trim()).join(getAppLocale().startsWith('zh') ? '' : ' ')
}

/** A label that its value follows on the same line. The wide colon of some languages brings its own blank. */
export function leadIn(label: string): string {
  return label.replace(/:$/, ': ')
}
