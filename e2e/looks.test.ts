/*
 * Walks through the whole app as several visitors and in several languages, collecting faults and
 * the pages seen. Phones are opened once and reused, so each round first switches the language on
 * all of them and then hands them to walk.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import type { AppLocale } from '../src/core/context.ts'
import { routes } from '../src/pages/routes.ts'
import { visitors, type Visitor } from './looks/places.ts'
import { walk } from './looks/walk.ts'
import { useApp } from './support.ts'

const app = useApp()

async function openPhone(owner: Visitor) {
  if (owner === 'nobody') return { owner, page: await app.open('/m/', { reducedMotion: 'reduce' }) }
  // The first page depends on the person, so any of three landing places will do.
  const page = await (owner === 'grace' ? app.enter(owner) : app.signIn(owner, { reducedMotion: 'reduce' }))
  await page.waitForURL(/set-name|invited|workbench/)
  return { owner, page }
}

/** Changes the language of the phone and of its owner's account. */
async function speak(page: Page, locale: AppLocale) {
  // Local storage holds the language of the phone, the request that of the account. Without a
  // token nobody is signed in and the phone's is enough.
  const token = await page.evaluate((code) => {
    localStorage.setItem('locale', code)
    return JSON.parse(localStorage.getItem('store.config') ?? '{}').tokenRes?.accessToken
  }, locale)
  if (!token) return
  await page.request.put(`${app.platformAddress}/tenant/api/v1/t/users/me`, {
    headers: { authorization: `Bearer ${token}` },
    data: { languageType: locale.toUpperCase() },
  })
}

/** Two lead on at once, and no page leads to the third. */
const unseen = ['pages/launch/index', 'pages/auth/set-password/index', 'pages/scan-code/redirect']

/** In this folder, pictures of everything are kept. They are taken in all four languages, which needs its time. */
const pictures = process.env.LOOKS
const locales = pictures ? (['en-us', 'zh-cn', 'zh-hk', 'id'] as const) : (['en-us', 'zh-cn'] as const)

test('everybody can read every page and drawer', { timeout: 600_000 }, async () => {
  const graces = Array<Visitor>(3).fill('grace')
  const phones = await Promise.all([...visitors, ...graces].map(openPhone))
  for (const locale of locales) {
    for (const { page } of phones) await speak(page, locale)
    // Without pictures, themes and sizes are tried in en-us alone; zh-cn gets empty lists.
    const { faults, seen } = await walk(phones, {
      locale,
      themes: locale === 'en-us' || pictures ? ['light', 'dark'] : [],
      sizes: locale === 'en-us' || pictures ? ['zoomed', 'sideways'] : [],
      lastCode: () => app.control.lastOneTimeCode()!,
      pictures: pictures && `${pictures}/${locale}`,
    })
    // A soft failure is noted without ending the test, so the other languages are still walked.
    expect.soft(faults, locale).toEqual([])
    // The comparison minds the order, so unseen must follow that of the routes.
    expect.soft(routes.map(({ path }) => path).filter((path) => !seen.has(path))).toEqual(unseen)
  }
})
