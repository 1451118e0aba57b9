interface TextByLanguage {
  'en-US': string
  id: string
  'zh-HK': string
  'zh-CN': string
  default: string
}

/** What a site tells its clients about itself. */
export interface SiteConfiguration {
  endpoint: { default: string; auth: string }
  deployment: { private: boolean }
  theme: { appLogo: string }
  siteTitle: TextByLanguage
  corporateName: TextByLanguage
}
