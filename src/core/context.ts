import type { languages } from './languages.ts'
import type { DecimalSign } from './numbers.ts'
import type { Clock } from './time/index.ts'

/** The languages that the app's texts exist in. */
export type AppLocale = keyof typeof languages

/** Looks a text up by its dotted key and fills its named places. */
export type Translate = (key: string, named?: Record<string, unknown>) => string

/** What a calculation needs to know of the world around it. */
export interface CoreContext extends Clock {
  locale: AppLocale
  translate: Translate
  /** Tells how the user writes numbers; a point where it isn't known. */
  decimalSign?: DecimalSign
}
