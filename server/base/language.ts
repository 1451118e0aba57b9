import type { Context } from 'hono'
import type { AppLocale } from '../../src/core/context.ts'
import { localeOfCode } from '../../src/core/languages.ts'

/** Understands the codes of browsers, of phones and of the client's own settings, in any letter case. */
export function toLanguage(code: string): AppLocale | undefined {
  const [language = '', ...variants] = code.toLowerCase().split('-')
  const isTraditional = variants.some((variant) => ['hant', 'hk', 'tw', 'mo'].includes(variant))
  return language === 'zh' && isTraditional ? 'zh-hk' : localeOfCode(language)
}

/** The first language that the caller lists. */
export function languageOf({ req }: Context): AppLocale {
  const first = req.header('accept-language')?.split(/[,;]/)[0]?.trim()
  return toLanguage(first ?? '') ?? 'en-us'
}
