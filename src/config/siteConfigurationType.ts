/**
 * Gives the shape of what a site says about itself. Titles and names carry one text per language
 * plus `default`, and `inEveryLanguage` fills all five keys alike.
 */
interface TextByLanguage {
  'en-US': string
  id: string
  'zh-HK': string
  'zh-CN': string
  default: string
}

export const inEveryLanguage = (text: string): TextByLanguage => ({
  'en-US': text,
  id: text,
  'zh-HK': text,
  'zh-CN': text,
  default: text,
})

/** What a site tells its clients about itself. */
export interface SiteConfiguration {
  endpoint: { default: string; auth: string }
  deployment: { private: boolean }
  theme: { appLogo: string }
  siteTitle: TextByLanguage
  corporateName: TextByLanguage
}
