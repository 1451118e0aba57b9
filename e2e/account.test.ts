/*
 * Drives the phone app in a browser through its account flows: registering, signing in and out,
 * binding a phone, resetting a password, cancelling, renewing tokens and moving to another site.
 * The tests share one `app`, which opens the pages and whose `control` reads the last one-time
 * code and expires access tokens. Steps that need a code go through confirmByCode, which tells a
 * new code from the former one. What a person leaves behind is judged by reading the browser's
 * storage as one string and searching it for names.
 */
import { setTimeout } from 'node:timers/promises'
import type { Locator, Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { emailOf, password, type PersonId } from '../server/demo/people.ts'
import { button, captchaTask, solveCaptcha, top, useApp } from './support.ts'

const app = useApp()

/**
 * Twice as wide as high, which gives the cropper room sideways only; the slanted drag in the first
 * test depends on that.
 */
const portrait = {
  name: 'portrait.svg',
  mimeType: 'image/svg+xml',
  buffer: Buffer.from(
    '<svg xmlns="http://www.w3.org/2000/svg" width="600" height="300"><rect width="600" height="300" fill="teal"/></svg>',
  ),
}

/** Goes through captcha and code, as after every "Next Step". */
async function confirmByCode(page: Page) {
  // Read before the tap: a new code is known only by differing from this one. Read later, it might
  // already be the new code, and the poll below would wait in vain.
  const former = app.control.lastOneTimeCode()
  await button(page, 'Next Step').click()
  await solveCaptcha(page)
  // The code may come in a little after the captcha is solved. Filling at once could type the code
  // of an earlier request.
  await expect.poll(() => app.control.lastOneTimeCode()).not.toBe(former)
  await top(page).getByLabel('Enter verification code').fill(app.control.lastOneTimeCode()!)
}

/**
 * A name given as a string matches any part of the accessible name. 'Name' therefore finds the row
 * whatever its value, while 'Name Lena Li' also checks the value shown in it.
 */
const row = (page: Page, name: string) => top(page).getByRole('button', { name })

/**
 * Fills in the form on the page as it stands, with whatever the storage still holds, which the
 * test of two people on one phone needs. It doesn't wait for the outcome, so callers wait for the
 * next screen themselves.
 */
async function signInHere(page: Page, person: PersonId) {
  await top(page).getByPlaceholder('Email').fill(emailOf(person))
  await top(page).getByPlaceholder('Password').fill(password)
  await top(page).getByText('I have read and agree to').click()
  await button(page, 'Login').click()
}

/** All that the phone keeps. */
const storage = (page: Page) => page.evaluate(() => JSON.stringify({ ...localStorage, ...sessionStorage }))

/**
 * Works only while somebody is signed in: without 'store.config', JSON.parse(null) gives null and
 * reading tokenRes throws.
 */
const token = (page: Page): Promise<string> =>
  page.evaluate(() => JSON.parse(localStorage.getItem('store.config')!).tokenRes.accessToken)

// One chain in which each part needs the one before: the password set here signs her in, the team
// created here later blocks the cancellation, and the phone bound here is the one she enters with.
test('an account’s whole life: registered, looked after, entered by phone, cancelled', async () => {
  const page = await app.open('/m/', { reducedMotion: 'reduce' })
  await button(page, 'Email registration').click()
  // The plus has to survive the way to the server and back, since she signs in with the same
  // address below. Left unescaped in form encoding, it would arrive as a space.
  await top(page).getByPlaceholder('Email').fill('lena+phone@home.example')
  await top(page).getByText('I have read and agree to').click()
  await confirmByCode(page)
  await top(page).getByPlaceholder('Please set a new login password').fill('Harbour#24')
  await top(page).getByPlaceholder('Please confirm the new login password').fill('Harbour#24')
  await button(page, 'Sure').click()

  // Registering doesn't sign her in. The flow ends at the password page, where the new password
  // has to prove itself.
  await page.waitForURL(/login\/password/)
  await top(page).getByPlaceholder('Email').fill('lena+phone@home.example')
  await top(page).getByPlaceholder('Password').fill('Harbour#24')
  await top(page).getByText('I have read and agree to').click()
  await button(page, 'Login').click()

  // The way back leaves her name as it was typed.
  const name = () => top(page).getByPlaceholder('Please fill in your name')
  await name().fill('Lena & Co')
  await button(page, 'Next Step').click()
  await button(page, 'Back').click()
  expect(await name().inputValue()).toBe('Lena & Co')
  await button(page, 'Next Step').click()
  await top(page).getByLabel('team name').fill('Home')
  await row(page, 'Industry').click()
  await button(page, 'Retail').click()
  await row(page, 'Size').click()
  await button(page, '20-99 people').click()
  await button(page, 'Create and switch to a new team').click()
  await page.waitForURL(/workbench\/home/)
  await button(page, 'My').click()

  // A new picture and a new name show everywhere at once.
  await button(page, 'Edit').click()
  // Listening starts before the taps that open the chooser, or the event could be missed. It is
  // awaited only after them, because awaiting it here would block for good.
  const chooser = page.waitForEvent('filechooser')
  await row(page, 'Avatar').click()
  await button(page, 'Select from album').click()
  await (await chooser).setFiles(portrait)
  // A finger never moves quite straight, and this picture has room on two sides only.
  const drawn = page.locator('cropper-image[style*=matrix]')
  // The style carries the picture's matrix, so a changed text means that the picture has moved.
  // The locator matches only once a matrix is set, so this line also waits for the first drawing.
  const before = await drawn.getAttribute('style')
  await page.mouse.move(200, 400)
  await page.mouse.down()
  // Goes 40 pixels across and 10 down in four moves. The part without room must not hold up the
  // part that has some.
  await page.mouse.move(240, 410, { steps: 4 })
  await page.mouse.up()
  expect(await drawn.getAttribute('style')).not.toBe(before)
  // Meanwhile she has changed her name on another phone.
  await fetch(`${app.platformAddress}/tenant/api/v1/t/users/me`, {
    method: 'PUT',
    headers: { authorization: `Bearer ${await token(page)}`, 'content-type': 'application/json' },
    body: JSON.stringify({ nickname: 'Lena Li' }),
  })
  // The new name was sent from the test's own process, so this page still knows the old one.
  // Saving the picture must not write that back: the row has to read 'Lena Li' next.
  await button(page, 'Sure').click()
  await top(page).locator('.vq-avatar img').waitFor()
  await row(page, 'Name Lena Li').waitFor()
  await row(page, 'Name').click()
  await top(page).getByRole('textbox', { name: 'Name' }).fill('Lena + Li')
  await button(page, 'Sure').click()
  await row(page, 'Name Lena + Li').waitFor()
  await button(page, 'Back').click()
  await top(page).getByRole('heading', { name: 'Lena + Li' }).waitFor()
  await top(page).locator('.vq-avatar img').waitFor()

  // So does another language.
  await row(page, 'Settings').click()
  await row(page, 'Language').click()
  await row(page, '简体中文').click()
  await button(page, 'Finish').click()
  await top(page).getByRole('heading', { name: '语言设置' }).waitFor()
  await row(page, 'English').click()
  // Tapping a language only selects it; the labels change with this button, which is therefore
  // still found by its Chinese text.
  await button(page, '完成').click()
  await button(page, 'Back').click()
  await button(page, 'Back').click()

  // Whoever binds a phone signs in anew.
  await row(page, 'Account Security').click()
  await row(page, 'Phone Number Not Bound').click()
  await button(page, 'Bind Phone Number').click()
  await row(page, '+86').click()
  await row(page, 'China Hong Kong').click()
  // Typed with a blank here and without one at the sign-in below. Both have to mean the same
  // number.
  await top(page).getByPlaceholder('Please enter phone number').fill('9123 4567')
  await confirmByCode(page)
  await page.waitForURL(/login\/password/)
  await button(page, 'Quick login with phone number').click()
  await top(page).getByPlaceholder('Phone Number').fill('91234567')
  await top(page).getByText('I have read and agree to').click()
  // The code for signing in has to differ from the one for binding, or the poll in confirmByCode
  // would not end.
  await confirmByCode(page)
  await page.waitForURL(/workbench\/home/)

  // The owner of a team can't leave it behind.
  await button(page, 'My').click()
  await row(page, 'Account Security').click()
  await row(page, 'Account cancellation').click()
  await button(page, 'Sure').click()
  // The one team is 'Home', created above.
  await page.getByText('responsible for 1 teams').waitFor()
})

test('a cancelled account leaves nothing on the phone, and its token is refused', async () => {
  const page = await app.signIn('oscar')
  await page.waitForURL(/workbench\/home/)
  // Kept from before the cancellation, because afterwards the storage no longer holds the token.
  const headers = { authorization: `Bearer ${await token(page)}` }
  await button(page, 'My').click()
  await row(page, 'Account Security').click()
  await row(page, 'Account cancellation').click()
  await button(page, 'Sure').click()
  await top(page).getByRole('radio', { name: 'Email' }).click()
  await confirmByCode(page)

  await page.waitForURL(/login\/password/)
  expect(await storage(page)).not.toMatch(/oscar|harbour/i)
  // The old token is sent by hand. A 401 shows that the server itself refuses it, not merely that
  // the phone has forgotten it.
  const answer = await page.request.get(`${app.platformAddress}/tenant/api/v1/t/users/me`, { headers })
  expect(answer.status()).toBe(401)
})

test('two people share a phone: the second sees nothing of the first', async () => {
  const page = await app.enter('grace')
  // Waits until her data is on the page, so that there is something to leave behind when she signs
  // out.
  await top(page).getByText('Starred applications').waitFor()
  await button(page, 'My').click()
  await row(page, 'Settings').click()
  await button(page, 'Log Out').click()
  await button(page, 'Sure').click()
  await page.waitForURL(/login\/password/)
  expect(await storage(page)).not.toMatch(/grace|harbour/i)

  // Signed out by the server, everything stays for the same person, and goes when it is another one.
  await signInHere(page, 'grace')
  await button(page, 'Harbour Trading').click()
  await top(page).getByText('Starred applications').waitFor()
  // Takes away the entry with the token and leaves the others. The reload after it matters, as the
  // running page could still have the token in memory.
  await page.evaluate(() => localStorage.removeItem('store.config'))
  await page.reload()
  await signInHere(page, 'noah')
  await page.waitForURL(/set-name/)
  // Noah is signed in by now, so the storage may well hold something, but nothing of Grace or her
  // organization.
  expect(await storage(page)).not.toMatch(/grace|harbour trading/i)
})

test('two windows whose token has expired renew it at once, again and again', async () => {
  const first = await app.enter('grace')
  // Pages of one context share their localStorage, so both windows work with the same token, as
  // two tabs of one browser do.
  const second = await first.context().newPage()
  await second.goto(`${app.address}/m/`)
  const windows = [first, second]
  let renewals = 0
  // Set on the context, so the counter sees the renewals of both windows. The 400 milliseconds
  // keep a renewal open long enough for the other window to meet the expired token meanwhile.
  await first.context().route('**/oauth2/v1/token', async (route) => {
    renewals++
    await setTimeout(400)
    await route.continue()
  })

  // Without moving the mouse: a browser draws only the window in front.
  const tap = (target: (page: Page) => Locator) =>
    Promise.all(windows.map((page) => target(page).dispatchEvent('click')))

  await tap((page) => button(page, 'My'))
  for (let time = 0; time < 2; time++) {
    app.control.expireAccessTokens()
    await tap((page) => row(page, 'Account Security'))
    // Both windows must get their data, including the one that didn't renew the token itself.
    for (const page of windows) await row(page, emailOf('grace')).waitFor()
    await tap((page) => button(page, 'Back'))
  }
  // One renewal for each of the two rounds. If each window renewed for itself, there would be
  // four.
  expect(renewals).toBe(2)
})

test('every step of an account action has its way back, and goes on after a reload', async () => {
  const page = await app.open('/m/', { reducedMotion: 'reduce' })
  const email = () => top(page).getByPlaceholder('Email')
  const signInPage = () => top(page).getByRole('heading', { name: 'Password Login' })

  await button(page, 'Reset').click()
  await email().fill(emailOf('chikeung'))
  await button(page, 'Next Step').click()
  await captchaTask(page).getByRole('button', { name: 'Close' }).press('Enter')
  expect(await email().inputValue()).toBe(emailOf('chikeung'))

  // The class is never closed, so the script arrives with a good status and still fails to parse,
  // leaving no window.Captcha. It is served once only: the second 'Next Step' has to load the
  // script anew instead of keeping the failure.
  const cut = { contentType: 'text/javascript', body: 'window.Captcha = class {' }
  await page.route('**/captcha/service.js', (route) => route.fulfill(cut), { times: 1 })
  await button(page, 'Next Step').click()
  await page.getByText('Network error').waitFor()
  await button(page, 'Next Step').click()
  await solveCaptcha(page)
  await top(page).getByLabel('Enter verification code').fill('000000')
  await page.getByText('Please enter the correct verification code').waitFor()
  expect(page.url()).not.toContain('?')
  // A single step back leads from the code to the sign-in, not to the email form.
  await page.goBack()
  await signInPage().waitFor()

  // Who goes back while the code is being checked has changed their mind.
  const check = '**/otp/verify'
  let letGo = () => {}
  const isBack = new Promise<void>((resolve) => (letGo = resolve))
  // Holds the check until letGo is called, so that going back surely happens before the answer.
  // The Promise constructor runs its callback at once, so letGo is already the real resolver here.
  await page.route(check, async (route) => {
    await isBack
    await route.continue()
  })
  const answer = page.waitForResponse(check)
  await button(page, 'Reset').click()
  await email().fill(emailOf('chikeung'))
  await confirmByCode(page)
  await page.goBack()
  letGo()
  await answer
  // The right outcome is that nothing happens, and there is no event to wait for. The page gets
  // 200 milliseconds in which it could wrongly move on to the new password.
  await setTimeout(200)
  expect(await signInPage().count()).toBe(1)
  await page.unroute(check)

  await button(page, 'Reset').click()
  await email().fill(emailOf('chikeung'))
  await confirmByCode(page)
  await top(page).getByRole('heading', { name: 'Reset Password' }).waitFor()
  // The code is already spent at this point, so the form for the new password has to come back
  // from what the page has kept. Once the reset is done, the last check wants that gone again.
  await page.reload()
  await top(page).getByPlaceholder('Please set a new login password').fill('Harbour#24')
  await top(page).getByPlaceholder('Please confirm the new login password').fill('Harbour#24')
  await button(page, 'Sure').click()
  await signInPage().waitFor()
  expect(await storage(page)).not.toContain('chikeung')
})

// Without an organization the sign-in stops at the form for a name. Going back from there must
// lead to a page with a way on, and the reload must not break the way back either.
test('who belongs to no organization finds their account, also after a reload, and can sign out', async () => {
  const page = await app.signIn('noah')
  await top(page).getByPlaceholder('Please fill in your name').waitFor()
  await page.goBack()
  await row(page, 'Create/Join Organization').click()
  await page.reload()
  await top(page)
    .getByText(/any team yet/)
    .waitFor()
  await page.goBack()
  await row(page, 'Settings').click()
  await button(page, 'Log Out').click()
  await button(page, 'Sure').click()
  await page.waitForURL(/login\/password/)
})

test('a code serves until its answer arrives, though it is typed wrongly at first, filled in again and the phone closes the page', async () => {
  const page = await app.open('/m/pages/auth/login/phone/index', { atHome: true })
  await top(page).getByPlaceholder('Phone Number').fill('91234568')
  await top(page).getByText('I have read and agree to').click()
  await button(page, 'Next Step').click()
  await solveCaptcha(page)
  const code = () => top(page).getByLabel('Enter verification code')
  // The countdown shows that a code has been sent, so it is read only after this.
  await page.getByText('Get verification code again after').waitFor()
  const sent = app.control.lastOneTimeCode()!
  await page.reload()

  await code().fill('000000')
  await page.getByText('Please enter the correct verification code').waitFor()
  // A finger sets the cursor somewhere.
  await code().click({ position: { x: 20, y: 20 } })
  // One digit fewer than the '000000' above, so that no check starts. The digits have to stand in
  // order from the beginning, wherever the click has put the cursor.
  await page.keyboard.type(sent.slice(0, 5))
  expect(await code().inputValue()).toBe(sent.slice(0, 5))
  // Whoever was wrong has to wait a moment before the next try.
  await page.getByText('Please enter the correct verification code').waitFor({ state: 'hidden' })

  /** While a code is being checked, its boxes take no other. */
  async function fillIn() {
    await expect.poll(() => code().getAttribute('aria-readonly')).toBe('false')
    await code().fill(sent)
  }
  // The server has let them in, and the phone never hears of it; then not of who they are.
  for (const url of ['**/oauth2/v1/token', '**/users/me']) {
    // route.fetch lets the server finish before the page sees a broken connection. In the first
    // round the token gets lost, in the second the answer about the person; each time the same
    // code has to work again.
    await page.route(url, (route) => route.fetch().then(() => route.abort()), { times: 1 })
    await fillIn()
    await page.getByText('Service error').waitFor()
  }
  await fillIn()
  await page.waitForURL(/set-name/)
  // Still the first code, so none of the attempts has had a new one sent.
  expect(app.control.lastOneTimeCode()).toBe(sent)
})

test('a registered address leads to the sign-in, and a refused site address changes nothing', async () => {
  const page = await app.open('/m/pages/auth/register/index')
  await top(page).getByPlaceholder('Email').fill(emailOf('grace'))
  await top(page).getByText('I have read and agree to').click()
  await button(page, 'Next Step').click()
  await solveCaptcha(page)
  await page.getByText('Your email has been registered').waitFor()
  await button(page, 'Go to login').click()
  await top(page).getByRole('heading', { name: 'Password Login' }).waitFor()

  await page.goto(`${app.address}/m/pages/settings/system/site-setting`)
  // Taken with the settings page already open, so that the comparison below covers only what the
  // refused address might have changed.
  const before = await storage(page)
  await top(page).getByPlaceholder('address').fill(`${app.address}/nowhere`)
  await button(page, 'Save').click()
  await page.getByText('Site address error').waitFor()
  expect(await storage(page)).toBe(before)
})

test('whoever moves the app to a site at another address is a stranger there, and works there like anywhere', async () => {
  const page = await app.enter('grace', { path: '/m/pages/settings/system/site-setting' })
  await top(page)
    .getByPlaceholder('address')
    .fill(app.address.replace('http://127.0.0.1', 'Http://localhost'))
  await button(page, 'Save').click()
  await top(page).getByRole('heading', { name: 'Password Login' }).waitFor()
  expect(await storage(page)).not.toMatch(/grace|accessToken/)

  // The captcha, too, is that of the new site.
  await page.route(`${app.address}/captcha/**`, (route) => route.abort())
  await button(page, 'Quick login with phone number').click()
  await top(page).getByPlaceholder('Phone Number').fill('61234501')
  await top(page).getByText('I have read and agree to').click()
  // With the captcha of the first address cut off, this succeeds only if the captcha comes from
  // the new one.
  await confirmByCode(page)
  await button(page, 'Harbour Trading').click()
  await page.waitForURL(/workbench\/home/)
  // The page itself still comes from the first address. Loading it afresh shows that the chosen
  // site is remembered, and saving a department shows that writing works there, too.
  await page.goto(`${app.address}/m/pages/teams/add-department`)
  await top(page).getByRole('textbox').first().fill('Night shift')
  await button(page, 'Sure').click()
  await page.waitForURL(/teams\/contacts/)
})
