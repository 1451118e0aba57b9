/*
 * Follows links out of the app to the people who open them: public forms, a view behind a code, a
 * scanned code, a shared record and links for members. Strangers come in through app.open and
 * members through app.enter, and several tests use both to check from one side what was done on
 * the other. Failures are staged with routes; where an answer is to get lost, the route lets the
 * server do its work and then aborts, so that server and page disagree about what happened.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { emailOf, password } from '../server/demo/people.ts'
import { button, solveCaptcha, top, useApp } from './support.ts'

const app = useApp()

/**
 * The source in the address must end up in the record, where it is checked as poster at the end of
 * the first test.
 */
const quote = '/m/pages/share/form/index?shareId=a0d7f3e9c1b5280d6e4f1c9a7b3e5d20&source=poster'
const field = (page: Page, id: string) => top(page).locator(`[data-field="inquiries-${id}"]`)
const inquiry = (id: string) =>
  `/m/pages/worksheets/worksheet-form/index?appId=shipping&worksheetId=inquiries&viewId=inquiries-view-2&recordId=${id}`

test('a stranger fills in a form with a picture and a row, and the record is there once', async () => {
  const page = await app.open(quote, { atHome: true })
  await field(page, 'name').getByRole('textbox').fill('Ad')
  await field(page, 'pictures').getByRole('button').first().click()
  const chooser = page.waitForEvent('filechooser')
  await button(page, 'Select from album').click()
  const png = Buffer.from(
    'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==',
    'base64',
  )
  await (await chooser).setFiles({ name: 'box.png', mimeType: 'image/png', buffer: png })
  await field(page, 'pictures').getByRole('button', { name: 'box.png', exact: true }).waitFor()

  await button(page, 'new data').click()
  await top(page).locator('[data-field="parcels-content"]').getByRole('textbox').fill('Books')
  await top(page).locator('[data-field="parcels-weight"]').getByRole('textbox').fill('12')
  await button(page, 'Save').click()
  // The row's weight of 12 has to show in the form's own weight field once the row is saved.
  await field(page, 'weight').getByText('12').waitFor()

  // The answer to the first try is lost.
  let tries = 0
  await page.route('**/public/records', async (route) => {
    // Only PUT requests count. The first finds tries at 0 and goes on to lose its answer, leaving
    // 1; the second finds 1 and passes normally, leaving 2.
    if (route.request().method() !== 'PUT' || tries++) return route.continue()
    await route.fetch()
    await route.abort()
  })
  await button(page, 'Sure').click()
  await expect.poll(() => tries).toBe(1)
  // The form can be corrected only once the failed try has finished loading.
  await page.waitForFunction(() => !document.querySelector('.loading'))
  // The server already holds a record named Ad from the first try. The second must change that
  // record instead of adding another.
  await field(page, 'name').getByRole('textbox').fill('Ada')
  await button(page, 'Sure').click()
  await page.getByText('Submit Success').waitFor()
  expect(tries).toBe(2)

  const grace = await app.enter('grace', {
    path: '/m/pages/share/view/index?appId=shipping&worksheetId=inquiries&viewId=inquiries-view-2',
  })
  // A duplicate from the second try would raise this total.
  await grace.getByPlaceholder('Search total 4 Rows').waitFor()
  // The pattern doesn't match Ad, so this also proves that the correction arrived.
  await grace.getByRole('button', { name: /^Ada/ }).click()
  await field(grace, 'parcels').getByText('Books').waitFor()
  expect(await field(grace, 'source').getByRole('textbox').inputValue()).toBe('poster')
  await field(grace, 'pictures').getByRole('button', { name: 'box.png', exact: true }).waitFor()
  // Opened through the view's link, the record has no More menu even for a member, unlike the
  // record opened inside the app further down.
  expect(await top(grace).getByRole('banner').getByRole('button', { name: 'More' }).count()).toBe(0)
})

test('a stranger whose phone reloads the page of a row is back at the form', async () => {
  const page = await app.open(quote)
  await button(page, 'new data').click()
  // The reload must happen on the row's page, so the test waits until that page is there.
  await top(page).locator('[data-field="parcels-content"]').waitFor()
  await page.reload()
  await field(page, 'name').getByRole('textbox').waitFor()
})

test('a form that may be sent once says so at the next visit; another one asks for a captcha first', async () => {
  // The captcha mustn't slide away under the tap.
  const page = await app.open('/m/pages/share/form/index?shareId=once-for-all', { reducedMotion: 'reduce' })
  // This window shares the browser's storage with the first one and has a half-filled form when
  // the other is sent. It must learn of that without a reload.
  const second = await page.context().newPage()
  await second.goto(page.url())
  await field(second, 'name').getByRole('textbox').fill('Ada again')
  await field(page, 'name').getByRole('textbox').fill('Ada')
  await button(page, 'Sure').click()
  await page.getByText('Submitted successfully!').waitFor()
  await second.getByText('Submitted successfully!').waitFor()
  await page.reload()
  await page.getByText('We answer within two working days').waitFor()
  expect(await page.getByRole('button', { name: 'Sure' }).count()).toBe(0)

  await page.goto(`${app.address}/m/pages/share/form/index?shareId=no-programs`)
  await field(page, 'name').getByRole('textbox').fill('Ada')
  // The form is loaded before the connection goes, so only the sending fails. The same button must
  // then work again and lead on to the captcha.
  await page.context().setOffline(true)
  await button(page, 'Sure').click()
  await page.getByText('Network error').waitFor()
  await page.context().setOffline(false)
  await button(page, 'Sure').click()
  await solveCaptcha(page)
  await page.getByText('Submit Success').waitFor()
})

test('a view with a code opens for whoever knows it, without an account', async () => {
  const page = await app.open('/m/pages/share/public/view/index?shareId=locked-customers')
  // These are addresses only: a code sent in a header or a body wouldn't be noticed here.
  const asked: string[] = []
  page.on('request', (request) => asked.push(request.url()))
  const code = page.getByPlaceholder('Please enter password')
  await code.fill('Pier')
  await button(page, 'Sure').click()
  await page.getByText('combination').waitFor()
  // Copied text can carry invisible direction marks and a trailing space. The code has to be
  // accepted in spite of them.
  await code.fill('\u2068Pier7\u2069 ')
  await button(page, 'Sure').click()
  const search = page.getByPlaceholder('Search total 45 Rows')
  await search.fill('Senja')
  await page.getByText('total 1 result').waitFor()
  // That line goes away with the focus, and what was tapped moves up.
  const found = page.getByRole('button', { name: /^Kopi Senja/ })
  // The tap lands 4 pixels above the lower edge, the part that would miss the row as soon as it
  // moved up. The height is measured before the tap, while the line is still there.
  const { height } = (await found.boundingBox())!
  await found.click({ position: { x: 20, y: height - 4 } })
  await top(page).getByRole('heading', { name: 'Kopi Senja' }).waitFor()
  // The text boxes are there, but a visitor can only read them.
  expect(await top(page).getByRole('textbox').first().isEditable()).toBe(false)
  // The phone has loaded the page anew meanwhile.
  await page.reload()
  await button(page, 'Back').click()
  await search.waitFor()
  // The code goes out once.
  expect(asked.filter((address) => address.includes('Pier7')).length).toBe(1)

  // The code needn't be typed again, until it is another one.
  await page.goto(`${app.address}/m/pages/share/public/view/index?shareId=locked-customers`)
  await page.getByPlaceholder('Search total 45 Rows').waitFor()
  expect(page.url()).not.toContain('auth')

  // It is another one: for whoever comes back, and for whoever is there.
  await page.evaluate(() => localStorage.setItem('unlockedPlace', '{"worksheetId":"customers"}'))
  await page.reload()
  await code.fill('Pier7')
  await button(page, 'Sure').click()
  // Just one search is refused with 403, while the view is open. The code has to be asked for on
  // the spot, and after it is typed the requests go through again.
  await page.route(/keywords=Senja/, (route) => route.fulfill({ status: 403, json: {} }), { times: 1 })
  await search.fill('Senja')
  await code.fill('Pier7')
  await button(page, 'Sure').click()
  await page.getByPlaceholder('Search total 45 Rows').waitFor()
})

test('a scanned code shows anybody the fields that were chosen for it', async () => {
  const code = 'recordId=inquiries-1&worksheetId=inquiries&componentId=inquiries-code'
  const page = await app.open(`/m/pages/scan-code/redirect?${code}`)
  // Reading all the fields at once doesn't wait for anything, so the first field has to be there
  // before.
  await field(page, 'name').waitFor()
  const shown = top(page).locator('[data-field]:visible')
  // The comparison covers the order as well, and a fifth visible field would make it fail.
  expect(await shown.evaluateAll((fields) => fields.map(({ dataset }) => dataset.field))).toEqual(
    ['name', 'route', 'day', 'status'].map((name) => `inquiries-${name}`),
  )
})

test('a record is shared by a link until it is switched off', async () => {
  const grace = await app.enter('grace', { path: inquiry('inquiries-2') })
  await button(grace, 'More').first().waitFor()
  await top(grace).getByRole('banner').getByRole('button', { name: 'More' }).click()
  await button(grace, 'share').click()
  const toggle = grace.getByRole('switch', { name: 'External sharing' })
  // It is open, though nobody hears of it.
  await grace.route(
    /record_shares\/\w+$/,
    async (route) => {
      // The server switches the sharing on, but the page sees a failure. The link must appear all
      // the same. The route works once, so switching off later isn't disturbed.
      await route.fetch()
      await route.abort()
    },
    { times: 1 },
  )
  await toggle.click()
  const link = await grace.getByText('/pages/share/public/record/').innerText()

  // The link is a full address on the platform, while app.open is given a path.
  const visitor = await app.open(link.replace(app.platformAddress, ''))
  await visitor.getByRole('heading', { name: '杭州西湖茶庄' }).waitFor()
  await field(visitor, 'parcels').getByText('茶具 12 箱').waitFor()

  await toggle.click()
  // The visitor reloads only after the switch shows off, or the reload might overtake the request.
  await expect.poll(() => toggle.getAttribute('aria-checked')).toBe('false')
  await visitor.reload()
  await visitor.getByText('This link is no longer valid').first().waitFor()
  expect(await visitor.getByRole('button').count()).toBe(0)
})

test('a link for members leads there, by way of the sign-in', async () => {
  // It was copied where the record stood in no view.
  const page = await app.open('/apps/shipping/worksheets/inquiries//row/inquiries-2')
  await page.getByPlaceholder('Email').fill(emailOf('priya'))
  await page.getByPlaceholder('Password').fill(password)
  await page.getByText('I have read and agree to').click()
  await button(page, 'Login').click()
  await page.getByRole('button', { name: 'Harbour Trading' }).click()
  await top(page).getByRole('heading', { name: '杭州西湖茶庄' }).waitFor()

  // The view of another link was deleted since.
  await page.goto(`${app.address}/share/view/shipping/inquiries/deleted`)
  await page.getByText('View has no permission or has been deleted').waitFor()
  // There is nothing to go back to within the app, so Back has to lead to the Workbench.
  await button(page, 'Back').click()
  await page.waitForURL(/workbench\/home/)
})
