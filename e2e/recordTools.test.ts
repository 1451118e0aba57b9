/*
 * Works through the custom actions and the menu of a record in a real browser, and checks how the
 * page treats taps that come close together. The tap tests stop the clock of the page, so that a
 * second tap falls at the same moment as the first or at a chosen distance from it. They tap
 * coordinates instead of elements, because what matters is whatever has moved under the finger by
 * then. The tests use one app and its data, so record names and row totals in the expectations
 * depend on that data.
 */
import type { Locator, Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { button, choices, takeFinger, top, useApp } from './support.ts'

const app = useApp()

const inquiry = (id: string) =>
  `/m/pages/worksheets/worksheet-form/index?appId=shipping&worksheetId=inquiries&viewId=inquiries-view-2&recordId=${id}`
const field = (page: Page, id: string) => top(page).locator(`[data-field="${id}"]`)

const openMenu = (page: Page) => top(page).getByRole('banner').getByRole('button', { name: 'More' }).click()

// Follows one inquiry through its actions, each of which relies on what the one before has left: a
// price makes it Quoted, then it becomes Won, and at last it gets a customer who can be linked.
test('custom actions ask for what they need, and follow the record on the page', async () => {
  const page = await app.enter('grace', { path: inquiry('inquiries-3') })
  const action = (name: string) =>
    top(page).getByRole('navigation').getByRole('button', { name, exact: true })
  await action('Send quote').click()
  await button(page, 'Save').click()
  await page.getByRole('dialog').getByRole('alert').waitFor()
  // The price can stand on the page and in the dialog of the action at once. The dialog comes
  // later in the document, so the last match is the one to fill.
  await field(page, 'inquiries-price').last().getByRole('textbox').fill('480')
  await button(page, 'Save').click()
  await page.getByText('Send quote，Operation Success！').waitFor()
  await field(page, 'inquiries-status').getByText('Quoted').waitFor()
  // The action has to notice the new status without a reload of the page.
  expect(await action('Send quote').isDisabled()).toBe(true)

  // The record as it was doesn't stay there when the one that the action has changed can't be had.
  await page.route(/records\/inquiries-3\?/, (route) => route.abort(), { times: 1 })
  await action('成交 Won').click()
  await button(page, 'Sure').click()
  await button(page, 'Retry').click()
  await field(page, 'inquiries-status').getByText('Won').waitFor()

  // A new customer is made once, though linking it fails at first.
  await action('Rate customer').click()
  await page.getByText('“Customer” It is empty').waitFor()
  await action('Add as customer').click()
  await field(page, 'customers-name').getByRole('textbox').fill('Pelangi Ltd.')
  // Creating the customer goes through, but the request that links it to the inquiry breaks once.
  // The second Sure then has to link the customer that already exists.
  await page.route('**/update_reference_records', (route) => route.abort(), { times: 1 })
  // The wait starts before the click, or a request that fails quickly would be missed.
  const failed = page.waitForEvent('requestfailed')
  await button(page, 'Sure').click()
  await failed
  // A click before the failure has been dealt with could be swallowed, so the button must be ready
  // again first.
  await expect.poll(() => button(page, 'Sure').isEnabled()).toBe(true)
  await button(page, 'Sure').click()
  await field(page, 'inquiries-customer').getByText('Pelangi Ltd.').waitFor()

  await page.goto(
    `${app.address}/m/pages/worksheets/worksheet-table/index?appId=orders&worksheetId=customers`,
  )
  // A customer created by both clicks on Sure would raise the total to 47.
  await page.getByPlaceholder('Search total 46 Rows').waitFor()
})

test('a finger scrolls on at once from where it has tapped, but taps nothing that has appeared there', async () => {
  const page = await app.enter('grace', { path: inquiry('inquiries-1') })
  const touch = await takeFinger(page)
  await page.clock.install()
  const first = button(page, 'Delete parcel-1.svg')
  await first.scrollIntoViewIfNeeded()
  const { x, y, width, height } = (await first.boundingBox())!
  // The middle of the first delete button is kept as a bare point. After the deletion the same
  // point may lie on the button of the next file.
  const place = { x: x + width / 2, y: y + height / 2 }
  const scrolled = () =>
    top(page)
      .getByRole('main')
      .evaluate(({ scrollTop }) => scrollTop)
  // Taken before the first touch, so the comparison at the end covers the whole gesture.
  const before = await scrolled()

  // From here on no time passes for the page, so the second tap counts as immediate however long
  // the test itself takes.
  await page.clock.pauseAt(Date.now() + 60_000)
  await touch('touchStart', place)
  await touch('touchEnd')
  await first.waitFor({ state: 'detached' })
  await touch('touchStart', place)
  await touch('touchEnd')
  // The second tap fell where the first file had been. Had it counted, parcel-2.svg would be gone
  // as well.
  expect(await button(page, 'Delete parcel-2.svg').count()).toBe(1)

  await touch('touchStart', place)
  // The finger moves up by 120 pixels in three steps, which scrolls the content down and makes
  // scrollTop grow. The clock still stands, so the guard against taps must not hold up scrolling.
  for (const up of [40, 80, 120]) await touch('touchMove', { ...place, y: place.y - up })
  await touch('touchEnd')
  await expect.poll(scrolled).toBeGreaterThan(before)
})

test('the second half of a double tap hits nothing that has come into the place of the first', async () => {
  const page = await app.enter('grace', { path: inquiry('inquiries-1') })
  await page.clock.install()

  /** `outcome` is what the first half brings about. No time passes until the second one. */
  async function tapTwice(place: Locator, outcome: () => Promise<unknown>) {
    await place.scrollIntoViewIfNeeded()
    const { x, y, width, height } = (await place.boundingBox())!
    // The point lies 12 pixels from the right edge, because the button that empties a field shows
    // up at that end. For the other targets it is simply a spot inside them.
    const end = [x + width - 12, y + height / 2] as const
    await page.clock.pauseAt(Date.now() + 60_000)
    // The mouse clicks a point and not a locator, which would look for its element again and miss
    // the newcomer that the second click is meant to hit.
    await page.mouse.click(...end)
    await outcome()
    await page.mouse.click(...end)
    await page.clock.resume()
  }

  const first = button(page, 'Delete parcel-1.svg')
  await tapTwice(first, () => first.waitFor({ state: 'detached' }))
  expect(await button(page, 'Delete parcel-2.svg').count()).toBe(1)

  // The button that empties a field appears with the focus.
  const mail = field(page, 'inquiries-mail').getByRole('textbox')
  await mail.fill('once@harbour.example')
  await mail.blur()
  // The field has lost the focus before, so the first half brings it back, and with it the button
  // under the second half. A click that got through would leave the field empty.
  await tapTwice(mail, () => mail.and(page.locator(':focus')).waitFor())
  expect(await mail.inputValue()).toBe('once@harbour.example')

  await tapTwice(button(page, 'Save'), () => page.getByText('Update Successful').waitFor())
  // After saving, More is on the page. If the second half had reached it, a dialog would be open
  // now.
  await button(page, 'More').waitFor()
  expect(await page.getByRole('dialog').count()).toBe(0)

  await page.goto(
    `${app.address}/m/pages/worksheets/worksheet-form/index?appId=orders&worksheetId=deliveries&recordId=deliveries-2`,
  )
  const linked = field(page, 'deliveries-goods').getByRole('button', { name: /^Delete: / })
  await linked.nth(1).waitFor()
  // The labels are read before the deletion, since positions shift once the first link is gone.
  const [gone, next] = await linked.evaluateAll((places) => places.map((place) => place.ariaLabel!))
  await tapTwice(button(page, gone!), () => button(page, gone!).waitFor({ state: 'detached' }))
  expect(await button(page, next!).count()).toBe(1)
})

test('steps may follow each other as fast as somebody means them, while a double tap is one', async () => {
  const page = await app.enter('grace', { path: '/m/pages/worksheets/index?appId=orders' })
  const tapOn = (name: string) => top(page).getByRole('main').getByRole('button', { name }).click()
  await tapOn('Customers')
  await tapOn('Yau Ma Tei Fruit Market')
  await top(page).getByRole('heading', { name: 'Yau Ma Tei Fruit Market' }).waitFor()
  await page.clock.install()

  // Taps three times on one spot: the second tap follows at once and must be ignored, the third
  // comes 300 ms later and must count. So three taps make two steps, and a second tap that counted
  // would lead one step too far.
  async function tapThrice(name: string, outcomes: (() => Promise<unknown>)[]) {
    const { x, y, width, height } = (await button(page, name).boundingBox())!
    const tap = () => page.mouse.click(x + width / 2, y + height / 2)
    // The time comes from the page, because the first call has already put its clock more than a
    // minute ahead. The clock can be paused at a later moment but not at an earlier one.
    await page.clock.pauseAt((await page.evaluate(() => Date.now())) + 60_000)
    await tap()
    await outcomes[0]!()
    await tap()
    await page.clock.runFor(300)
    await tap()
    await outcomes[1]!()
    await page.clock.resume()
  }
  const heading = (name: string) => () => top(page).getByRole('heading', { name }).waitFor()
  await tapThrice('next', [heading('Kwun Tong Print House'), heading('Sunny Side Hostel')])
  await tapThrice('Back', [
    () => page.getByPlaceholder(/^Search total/).waitFor(),
    () => top(page).getByRole('button', { name: 'Delivery rounds' }).waitFor(),
  ])
})

test('a slow double tap creates no empty record behind the first, though nothing has to be filled in', async () => {
  const page = await app.enter('grace')
  // The server's description of the worksheet is changed on its way so that no field is required.
  // Otherwise the check for required fields would stop an empty record, and the test would prove
  // nothing about the second tap.
  await page.route(/\/worksheets\/customers\?/, async (route) => {
    const response = await route.fetch()
    const body = (await response.text()).replaceAll('"required":true', '"required":false')
    await route.fulfill({ response, body })
  })
  const created: unknown[] = []
  page.on('request', (request) => {
    if (request.url().endsWith('/customers/records')) {
      created.push(request.postDataJSON().fields['customers-name'])
    }
  })
  await page.clock.install()
  await page.goto(
    `${app.address}/m/pages/worksheets/worksheet-form/create?appId=orders&worksheetId=customers`,
  )
  const name = field(page, 'customers-name').getByRole('textbox')
  const next = button(page, 'Submit and continue creating')
  await name.fill('Kopi Pagi')
  await page.clock.pauseAt(Date.now() + 60_000)
  await next.click()
  // An empty name shows that the first record is sent and the form stands ready for the next one,
  // which is when a late second tap could do harm.
  await expect.poll(() => name.inputValue()).toBe('')
  // The pause of 700 ms is longer than the 300 ms after which a tap on next or Back counts as a
  // new step.
  await page.clock.runFor(700)
  await next.click()
  await page.clock.resume()
  await name.fill('Kopi Sore')
  await next.click()
  // A record sent by the second tap would stand between the two names.
  await expect.poll(() => created).toEqual(['Kopi Pagi', 'Kopi Sore'])
})

test('the menu of a record offers what its reader may do', async () => {
  const page = await app.enter('chikeung', {
    path: '/m/pages/worksheets/worksheet-form/index?appId=orders&worksheetId=orders&recordId=orders-1',
  })
  await top(page).getByRole('banner').getByRole('button', { name: '更多' }).click()
  // Compared with the menu that grace gets in the next test, the entries for deleting and copying
  // are absent.
  expect(await choices(page)).toEqual(['查看日誌', '分享', '導出', '打印', '取消'])
})

test('the menu of a record copies, prints and deletes it, and tells its history', async () => {
  const page = await app.enter('grace', {
    path: '/m/pages/worksheets/worksheet-table/index?appId=shipping&worksheetId=inquiries&viewId=inquiries-view-2',
  })
  const list = page.getByPlaceholder(/^Search total/)
  await page.getByRole('button', { name: /^Northwind Bikes/ }).click()
  await openMenu(page)
  expect(await choices(page)).toEqual([
    'View logs',
    'delete record',
    'Copy',
    'share',
    'Export',
    'Print',
    'Cancel',
  ])
  await button(page, 'View logs').click()
  await page.getByText('Created this record').waitFor()
  await button(page, 'Close').click()

  await openMenu(page)
  await button(page, 'Copy').click()
  await button(page, 'Sure').click()
  await page.getByText('Copy Success').waitFor()

  await openMenu(page)
  await button(page, 'Print').click()
  await page.getByText('Collection slip').click()
  await page.getByText('word', { exact: true }).click()
  await button(page, 'Sure').click()
  // The wait for the download starts before the click that sets it off, so a quick one isn't
  // missed.
  const saving = page.waitForEvent('download')
  await page.getByRole('button', { name: /docx$/ }).click()
  expect((await saving).suggestedFilename()).toBe('Northwind Bikes.docx')
  await page.goBack()

  await openMenu(page)
  await button(page, 'delete record').click()
  await button(page, 'Sure').click()
  await page.getByText('Delete Successful').waitFor()
  // One was copied, one deleted.
  await expect.poll(() => list.getAttribute('placeholder')).toBe('Search total 3 Rows')
})
