import type { Context } from 'hono'

export type Language = 'en-US' | 'id' | 'zh-HK' | 'zh-CN'

/** Understands the codes of browsers, of phones and of the client's own settings, in any letter case. */
export function toLanguage(code: string): Language | undefined {
  const [language, ...variants] = code.toLowerCase().split('-')
  if (language === 'en') return 'en-US'
  if (language === 'id') return 'id'
  if (language !== 'zh') return undefined
  return variants.some((variant) => ['hant', 'hk', 'tw', 'mo'].includes(variant)) ? 'zh-HK' : 'zh-CN'
}

/** The first language that the caller lists. */
export function languageOf({ req }: Context): Language {
  const first = req.header('accept-language')?.split(/[,;]/)[0]?.trim()
  return toLanguage(first ?? '') ?? 'en-US'
}
