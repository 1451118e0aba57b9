/*
 * Answers with the site's configuration and its logo. Both endpoints and the logo's address are
 * built from the origin of each request, so one server can be reached under several addresses.
 */
import { Hono } from 'hono'
import { inEveryLanguage, type SiteConfiguration } from '../../src/config/siteConfigurationType.ts'
import type { Platform } from '../platform.ts'
import { logo } from './logo.ts'
import { siteAddress } from './siteAddress.ts'

/**
 * The two Chinese titles come after the spread, or it would overwrite them. A platform with a name
 * uses none of these.
 */
const titles = { ...inEveryLanguage('Tavly VIRU'), 'zh-HK': 'Orvel', 'zh-CN': 'Orvel' }
const company = 'Tavly'

/** The site tells its clients where its endpoints are: at the address under which they found it. */
export function siteRoutes({ name }: Platform) {
  const routes = new Hono()

  routes.get('/site-config.json', (c) => {
    const { origin } = siteAddress(c)
    return c.json<SiteConfiguration>({
      endpoint: { default: origin, auth: origin },
      deployment: { private: false },
      theme: { appLogo: `${origin}/site-logo.svg` },
      siteTitle: name ? inEveryLanguage(name) : titles,
      corporateName: inEveryLanguage(company),
    })
  })

  // This path has to match the one given as appLogo above.
  routes.get('/site-logo.svg', (c) => c.body(logo, 200, { 'content-type': 'image/svg+xml' }))

  return routes
}
