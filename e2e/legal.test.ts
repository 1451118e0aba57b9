/*
 * Opens the privacy policy and the service agreement from the sign-in page in four languages, then
 * checks a failed download and a link with an unknown document name.
 */
import { expect, test } from 'vitest'
import { top, useApp } from './support.ts'

const app = useApp()

test.each([
  ['en-US', 'Tavly VIRU Privacy Policy', 'Tavly VIRU Service Agreement'],
  ['id-ID', 'Kebijakan Privasi Tavly VIRU', 'Perjanjian Layanan Tavly VIRU'],
  ['zh-CN', 'Orvel隐私政策', 'Orvel服务协议'],
  ['zh-HK', 'Orvel隱私政策', 'Orvel服務協議'],
])('both documents open from the sign-in page in %s', async (locale, ...titles) => {
  const page = await app.open('/m/', { locale })
  const links = page.getByRole('button', { name: '《' })
  // The index picks the button and the title alike, so each row above must name its titles in the
  // order of the buttons.
  for (const [at, title] of titles.entries()) {
    await links.nth(at).click()
    await page.getByRole('heading', { name: title, exact: true }).waitFor()
    await page.goBack()
  }
})

test('a document that did not arrive is fetched again', async () => {
  const page = await app.open()
  await page.getByRole('button', { name: 'Privacy Policy' }).waitFor()
  // Just the first download is aborted. The heading must then appear without another tap.
  await page.route('**/assets/en-us-*.js', (route) => route.abort(), { times: 1 })
  await page.getByRole('button', { name: 'Privacy Policy' }).click()
  await page.getByRole('heading', { name: 'Tavly VIRU Privacy Policy' }).waitFor()
})

test('a link can ask for the two documents and for nothing else', async () => {
  const page = await app.open('/m/pages/use-agreement/index?page=service-agreement')
  await page.getByRole('heading', { name: 'Tavly VIRU Service Agreement' }).waitFor()
  await page.goto(`${app.address}/m/pages/use-agreement/index?page=../elsewhere`)
  // Waiting for this text first gives the count of frames below a finished page to look at.
  await top(page).getByText('No Data').waitFor()
  expect(await page.locator('iframe').count()).toBe(0)
})
