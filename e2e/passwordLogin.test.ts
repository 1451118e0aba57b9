/*
 * Checks signing in with a password against the demo app, from the form itself to what other
 * windows of the same browser do meanwhile. Tests open a page through useApp, fill the fields that
 * form() finds and either let requests through to the server or answer them in its place with
 * page.route. Several pages of one context share their storage, which is how the tests with more
 * than one window let one sign-in reach the others.
 */
import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import type { AxeResults } from 'axe-core'
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { emailOf, password } from '../server/demo/people.ts'
import { button, signInOn, useApp } from './support.ts'

const app = useApp()
/**
 * The source is read as text because it has to run inside the page, not in the test.
 */
const axe = readFileSync(createRequire(import.meta.url).resolve('axe-core/axe.min.js'), 'utf8')

const form = (page: Page) => ({
  name: page.getByPlaceholder('Email'),
  password: page.getByPlaceholder('Password'),
  login: page.getByRole('button', { name: 'Login', exact: true }),
})

test('a phone number signs in with its dial code, once the agreement is accepted', async () => {
  const page = await app.open()
  const { name, password: secret, login } = form(page)
  // Gathers the body of each request to an address with /oauth2/, so the test can tell both that
  // nothing was sent and what was sent.
  const sent: URLSearchParams[] = []
  page.on('request', (request) => {
    if (request.url().includes('/oauth2/')) sent.push(new URLSearchParams(request.postData() ?? ''))
  })

  await name.pressSequentially('612 34501')
  // The field drops the blank while it is typed in. The dial code stands on a button of its own
  // and joins the number only in the request: 852 and 61234501 become 85261234501.
  await expect.poll(() => name.inputValue()).toBe('61234501')
  await page.getByRole('button', { name: '+852' }).waitFor()
  expect(await login.isDisabled()).toBe(true)
  await secret.fill(password)

  // The first click asks for the agreement instead of signing in. Answering the dialog sends
  // nothing yet; it takes the second click.
  await login.click()
  await page.getByRole('alertdialog').getByRole('button').click()
  expect(sent).toEqual([])

  await login.click()
  await page.waitForURL(/organization\/list/)
  expect(sent.map((body) => body.get('username'))).toEqual(['85261234501'])
})

test.each([
  [
    'a wrong password',
    { status: 401, json: { message: 'Bad credentials' } },
    'The username or password is incorrect',
  ],
  ['a server in trouble', { status: 500, json: {} }, 'Service error'],
  [
    'a page in place of data',
    { status: 200, contentType: 'text/html', body: '<h1>Hello</h1>' },
    'Service error',
  ],
  ['no answer', undefined, 'Service error'],
])('%s leaves the form as it was', async (_, answer, text) => {
  const page = await app.open()
  const { name, password: secret, login } = form(page)
  // A row without an answer breaks the connection off, as if the server could not be reached.
  await page.route('**/oauth2/v1/token', (route) => (answer ? route.fulfill(answer) : route.abort()))
  await name.fill(emailOf('grace'))
  // The blanks at both ends have to survive: a password is not trimmed, neither while typing nor
  // after the failure.
  await secret.fill(' with a blank ')
  await page.getByText('I have read and agree to').click()
  await login.click()

  await page.getByRole('status').getByText(text).waitFor()
  expect([await name.inputValue(), await secret.inputValue()]).toEqual([emailOf('grace'), ' with a blank '])
  expect(await login.isEnabled()).toBe(true)
})

test('whom the platform knows only inside an organization gets there', async () => {
  const page = await app.open()
  // Refuses the question who the user is as long as it names no organization. Once the x-tenant-id
  // header is there, the request goes on to the demo server.
  await page.route('**/users/me', (route) =>
    route.request().headers()['x-tenant-id'] ? route.fallback() : route.fulfill({ status: 403, json: {} }),
  )
  await signInOn(page, 'grace')
  await page.getByRole('button', { name: 'Harbour Trading' }).click()
  await page.getByText('Starred applications').waitFor()
})

test('when somebody else signs in, no other window goes on in their name', async () => {
  const first = await app.enter('grace')
  await first.getByText('Starred applications').waitFor()
  const second = await first.context().newPage()
  await second.goto(`${app.address}/m/`)
  await second.getByText('Starred applications').waitFor()
  // The windows share localStorage, so this takes the entry from both. The first window isn't
  // touched by the test from here on.
  await second.evaluate(() => localStorage.removeItem('store.config'))
  await second.reload()

  // Waiting begins before the sign-in, since the first window may load anew while signInOn is
  // still at work, and a load that is over can't be waited for.
  const left = first.waitForEvent('load')
  await signInOn(second, 'priya')
  await left
})

test('whoever signs in or out leaves alone what belongs to nobody', async () => {
  const phone = await app.open()
  // One window stands at the sign-in form, the other at a shared form that needs no account. If
  // either were loaded anew by what happens on the phone, its half-written text would be gone.
  const [guest, visitor] = [await phone.context().newPage(), await phone.context().newPage()]
  await guest.goto(`${app.address}/m/`)
  await visitor.goto(`${app.address}/m/pages/share/form/index?shareId=a0d7f3e9c1b5280d6e4f1c9a7b3e5d20`)
  const [name, answer] = [guest.getByPlaceholder('Email'), visitor.getByRole('textbox').first()]
  await name.fill('half a name')
  await answer.fill('Half an answer')

  await phone.bringToFront()
  await signInOn(phone, 'grace')
  await phone.getByRole('button', { name: 'Harbour Trading' }).click()
  await phone.getByText('Starred applications').waitFor()
  await phone.goto(`${app.address}/m/pages/settings/system/index`)
  await button(phone, 'Log Out').click()
  await button(phone, 'Sure').click()
  await phone.getByPlaceholder('Password').waitFor()
  // The name has lost its blanks because its field takes none, as with the phone number above;
  // nothing else has changed.
  expect([await name.inputValue(), await answer.inputValue()]).toEqual(['halfaname', 'Half an answer'])
})

test('whom the server refuses reads why, and can sign out', async () => {
  const page = await app.enter('grace')
  const message = 'Your company has closed its account'
  await page.route('**/organizations*', (route) => route.fulfill({ status: 403, json: { message } }))
  await page.goto(`${app.address}/m/`)
  await page.getByRole('alert').getByText(message).waitFor()
  await button(page, 'Log Out').click()
  await page.getByPlaceholder('Password').waitFor()
})

test('everyone can use the page in both themes, and a change keeps what was typed', async () => {
  const page = await app.open('/m/', { colorScheme: 'light' })
  const { name } = form(page)
  await name.fill('61234501')
  // Once is enough: changing the theme doesn't reload the page, so axe stays there for both
  // rounds.
  await page.evaluate(axe)

  for (const colorScheme of ['light', 'dark'] as const) {
    await page.emulateMedia({ colorScheme })
    // The colours must have changed before axe measures contrast, or it would judge the theme from
    // before.
    await page.locator(`.phone.${colorScheme}`).waitFor()
    const { violations } = await page.evaluate('axe.run()').then((results) => results as AxeResults)
    const serious = violations.filter(({ impact }) => impact === 'serious' || impact === 'critical')
    // Reduced to rule and markup, so that a failure names the elements to look at.
    expect(serious.map(({ id, nodes }) => [id, nodes.map(({ html }) => html)])).toEqual([])
  }
  expect(await name.inputValue()).toBe('61234501')
})
