/*
 * Puts a real browser through lost answers, late answers and missing scripts, and checks that
 * nothing is made twice, lost or shown wrongly. In the first half, loseAnswer lets the server
 * carry out a change and then breaks the connection, so that page and server disagree until the
 * next try or until the user gives up. The tests on a slow line hold requests back with
 * holdAnswers and act in the meantime. The rest deals with files that don't arrive, a browser that
 * is too old, and the focus. Routes have to be set before the action they disturb.
 */
import type { Page, Route } from 'playwright-core'
import { describe, expect, test } from 'vitest'
import { seedWith } from '../server/testClient.ts'
import { button, takeFinger, top, useApp } from './support.ts'

// Spreadsheet functions come late, with the first formula that calls one.
const defaultValue = { type: 'FORMULA' as const, formula: 'REPT(<customers-name>,2)' }
const app = useApp(seedWith('customers', 'customers-note', { defaultValue }))
const pages = '/m/pages'
const customers = `${pages}/worksheets/worksheet-table/index?appId=orders&worksheetId=customers`
const newCustomer = `${pages}/worksheets/worksheet-form/create?appId=orders&worksheetId=customers`
const inquiry = `${pages}/worksheets/worksheet-form/index?appId=shipping&worksheetId=inquiries&recordId=inquiries-`
const newVisit = `${pages}/worksheets/worksheet-form/create?appId=orders&worksheetId=visits`

/** The server takes the next change, but the connection breaks before it has answered. */
function loseAnswer(page: Page, address: string | RegExp) {
  // Each call has its own flag and registers a further route. The latest route is asked first, and
  // once it has lost its one answer it passes requests on, so the helper can be used repeatedly on
  // one page.
  let isLost = false
  return page.route(address, async (route) => {
    if (isLost || route.request().method() === 'GET') return route.fallback()
    // Set before the first await, so that a second request arriving in the meantime goes through
    // and isn't lost as well.
    isLost = true
    await route.fetch()
    await route.abort()
  })
}

const tellsFailure = (page: Page) => page.locator('.toast').getByText(/error/i).waitFor()

test('an application and an organization exist once when the first answer is lost, with what was typed last', async () => {
  const phone = await app.enter('grace', { atHome: true })
  await loseAnswer(phone, '**/t/applications')
  await button(phone, 'Add To').click()
  await button(phone, 'Create a blank application').click()
  await top(phone).getByLabel('Application name').fill('Ovens')
  await button(phone, 'Sure').click()
  await tellsFailure(phone)
  // The application exists as Ovens by now, though the page was told of an error. The second try
  // has to give it the new name and not create another beside it.
  await top(phone).getByLabel('Application name').fill('Big ovens')
  await button(phone, 'Sure').click()
  await top(phone).locator('.kt-app-grid .name', { hasText: 'Big ovens' }).waitFor()
  // The names are compared as a whole, so Big ovens doesn't count as Ovens.
  expect(await top(phone).locator('.kt-app-grid .name').allInnerTexts()).not.toContain('Ovens')

  await phone.goto(`${app.platformAddress}${pages}/organization/create/index`)
  await loseAnswer(phone, '**/t/organizations')
  await top(phone).getByRole('textbox').fill('Moonrise Bakery')
  // Industry and size have to be chosen before the organization can be created. Which choice it is
  // doesn't matter, so the first one in the dialog will do.
  for (const name of [/industry/i, /scale|size|number/i]) {
    await top(phone).getByRole('main').getByRole('button', { name }).first().click()
    await phone.getByRole('dialog').locator('li button, [role=radio], .vq-cell').first().click()
  }
  const create = top(phone).locator('footer').getByRole('button')
  await create.click()
  await tellsFailure(phone)
  await create.click()
  await phone.waitForURL(/workbench\/home/)
  await top(phone).getByRole('button', { name: 'Moonrise Bakery' }).click()
  await phone.getByRole('dialog').getByText('Moonrise Bakery').first().waitFor()
  // The switcher lists the organizations, and one created by each click would show up there twice.
  expect(await phone.getByRole('dialog').getByRole('button', { name: 'Moonrise Bakery' }).count()).toBe(1)
})

test('sections and views exist once when the first answer is lost, and a failure leaves the typed name', async () => {
  const phone = await app.enter('grace', { path: `${pages}/worksheets/index?appId=orders`, atHome: true })
  await button(phone, 'Products').waitFor()
  await loseAnswer(phone, '**/applications/orders/sections')
  await button(phone, 'Create').click()
  await phone.getByRole('button', { name: 'Create Section' }).click()
  await top(phone).getByPlaceholder('Please enter a group name').fill('Partners')
  await button(phone, 'Sure').click()
  await tellsFailure(phone)
  // The name hasn't been typed again: the second Sure works because the failure has left it in the
  // field.
  await button(phone, 'Sure').click()
  const section = top(phone).getByRole('button', { name: 'Partners' })
  await section.waitFor()
  expect(await section.count()).toBe(1)

  // Whoever gives up doesn't create it twice.
  await loseAnswer(phone, '**/t/worksheets')
  await button(phone, 'Create').click()
  await phone.getByRole('button', { name: 'Create Worksheets' }).click()
  await top(phone).getByRole('textbox', { name: 'Form name' }).fill('Brochures')
  await button(phone, 'Sure').click()
  await tellsFailure(phone)
  await button(phone, 'Cancel').click()
  // Leaving by Cancel must still show the worksheet, because the server has made it. The wait
  // accepts a single match, so a second Brochures in the list would fail it.
  await top(phone).getByRole('button', { name: 'Brochures' }).waitFor()

  await phone.goto(
    `${app.platformAddress}${pages}/worksheets/worksheet-table/settings?appId=orders&worksheetId=products`,
  )
  const views = top(phone).getByRole('button', { name: /^Group Sort: / })
  await views.first().waitFor()
  // The worksheet has views already, so the check counts from here: two attempts, one of them
  // without an answer, may add one view.
  const before = await views.count()
  await loseAnswer(phone, '**/products/views')
  const addView = async () => {
    await top(phone).getByRole('button', { name: /^Add/ }).click()
    await phone.getByRole('dialog').getByRole('button').first().click()
  }
  await addView()
  await tellsFailure(phone)
  await addView()
  await expect.poll(() => views.count()).toBe(before + 1)
})

test('whoever gives up after a save without an answer reads what the server has', async () => {
  const phone = await app.enter('grace', {
    path: `${pages}/worksheets/worksheet-form/index?appId=orders&worksheetId=customers&recordId=customers-9`,
  })
  const contact = top(phone).getByLabel('Contact', { exact: true })
  await contact.fill('Taken after all')
  await loseAnswer(phone, '**/records/customers-9')
  await button(phone, 'Save').click()
  await tellsFailure(phone)
  // Cancel normally brings back the old values. After a save whose outcome is unknown the old
  // values may be outdated, so the page has to ask the server, which has the new Contact.
  await button(phone, 'Cancel').click()
  await button(phone, 'Save').waitFor({ state: 'detached' })
  await expect.poll(() => contact.inputValue()).toBe('Taken after all')

  // Creates a customer, loses the answer and leaves through the question about unsaved input. Used
  // from a list and from a picker, both of which must then show the customer.
  const sendAndGiveUp = async (name: string) => {
    await top(phone).getByLabel('Customer', { exact: true }).fill(name)
    await loseAnswer(phone, /\/records$/)
    await button(phone, 'Sure').click()
    await tellsFailure(phone)
    // The form still counts as unsaved after the error, so going back brings up the question, and
    // Close confirms it.
    await phone.goBack()
    await phone.getByRole('alertdialog').getByRole('button', { name: 'Close' }).click()
  }
  await phone.goto(`${app.address}${customers}`)
  await top(phone).getByRole('button', { name: 'Create' }).click()
  await sendAndGiveUp('Sent once')
  await top(phone).getByRole('button', { name: 'Sent once' }).waitFor()

  await phone.goto(`${app.address}${newVisit}`)
  await top(phone).locator('[data-field="visits-customer"] button').first().click()
  await button(phone, 'Add Data').click()
  await sendAndGiveUp('To be visited')
  // The picker from which the form was opened must load its choices again, or the customer would
  // be missing although it exists.
  await phone.getByRole('dialog').getByRole('button', { name: 'To be visited' }).waitFor()

  await phone.goto(`${app.address}${inquiry}3`)
  const price = phone.locator('[data-field="inquiries-price"]').getByRole('textbox')
  await button(phone, 'Send quote').click()
  // The locator for the price is narrowed to the dialog here. At the end the first match is taken,
  // which is the field on the page behind.
  await phone.getByRole('dialog').locator(price).fill('480')
  await loseAnswer(phone, '**/records/inquiries-3')
  await button(phone, 'Save').click()
  await tellsFailure(phone)
  await button(phone, 'Cancel').click()
  await phone.getByRole('alertdialog').getByRole('button', { name: 'Close' }).click()
  // The action was given up, yet the server has saved the price, so the page must show 480.
  await expect.poll(() => price.first().inputValue()).toBe('480')
})

test('what an action has saved without an answer can be taken back', async () => {
  const phone = await app.enter('grace', { path: `${inquiry}1` })
  const rating = phone.getByRole('dialog').getByRole('button', { name: /^[1-5] / })
  const rate = async (stars: number) => {
    // The buttons are labelled from 1 to 5 but counted from 0: two stars are at position 1, five
    // at position 4.
    await rating.nth(stars - 1).click()
    await button(phone, 'Save').click()
  }
  await button(phone, 'Rate customer').click()
  // A first rating that surely succeeds gives the page a known value to come back to.
  await rate(2)
  await phone.getByText('Operation Success').waitFor()

  await button(phone, 'Rate customer').click()
  await loseAnswer(phone, '**/customers/records/*')
  await rate(5)
  await tellsFailure(phone)
  // The page last heard of two stars, while the server has five. Choosing two again looks like no
  // change, but it has to be sent, or the five would stay.
  await rate(2)
  await phone.getByText('Operation Success').waitFor()
  await button(phone, 'Rate customer').click()
  // The action is opened afresh to see the stored rating. If the fifth star were pressed, the
  // second choice of two stars would not have reached the server.
  await expect.poll(() => rating.nth(4).getAttribute('aria-pressed')).toBe('false')
})

test('what was deleted without an answer is gone at the next try', async () => {
  const phone = await app.enter('grace', { path: customers })
  await top(phone).getByRole('button', { name: 'Studio Nine' }).click()
  await loseAnswer(phone, '**/batch_delete')
  // Takes the page as a parameter, because a second phone deletes a record in the same way further
  // down.
  const remove = async (from: Page) => {
    await top(from).getByRole('banner').getByRole('button', { name: 'More' }).click()
    await button(from, 'delete record').click()
    await button(from, 'Sure').click()
  }
  await remove(phone)
  await tellsFailure(phone)
  // The record is gone since the first try, so this one can't delete anything. The page has to
  // take that for the end of the record and return to a list without it.
  await remove(phone)
  await phone.getByText('This no longer exists').waitFor()
  await top(phone).getByRole('button', { name: 'Create' }).waitFor()
  expect(await top(phone).getByRole('button', { name: 'Studio Nine' }).count()).toBe(0)

  // Nor does what was deleted on another phone stay in the list, once it was found to be gone.
  const gone = top(phone).getByRole('button', { name: 'Kwun Tong Print House' })
  const other = await app.enter('grace', { path: customers })
  await top(other).getByRole('button', { name: 'Kwun Tong Print House' }).click()
  await remove(other)
  await other.getByText('Delete Successful').waitFor()
  // The list on the first phone is older than the deletion on the other one, so the entry can
  // still be tapped. Opening it shows that the record is gone, and the list must have dropped it
  // on the way back.
  await gone.click()
  await button(phone, 'Back').click()
  await top(phone).getByRole('button', { name: 'Create' }).waitFor()
  expect(await gone.count()).toBe(0)
})

test('settings that were sent without an answer can be taken back', async () => {
  const phone = await app.enter('grace')
  await button(phone, 'Orders').click()
  const name = top(phone).getByLabel('Application name')
  await button(phone, 'Products').waitFor()
  await button(phone, 'More').click()
  await phone.getByRole('button', { name: 'Application Settings' }).click()
  const before = await name.inputValue()
  await loseAnswer(phone, '**/applications/orders')
  await name.fill('Sent by mistake')
  await button(phone, 'Sure').click()
  await tellsFailure(phone)
  // The Workbench has it, too.
  await phone.locator('.page-below').getByText('Sent by mistake').first().waitFor({ state: 'attached' })
  // The form was opened with this very name, so by its own memory nothing has changed. The server
  // has the mistaken one, however, and must be sent the old one again.
  await name.fill(before)
  await button(phone, 'Sure').click()
  await name.waitFor({ state: 'detached' })
  // The heading after the reload comes from the server, which proves that the old name was really
  // stored there.
  await phone.reload()
  await top(phone).getByRole('heading', { name: before }).waitFor()
})

test('a task that was left before it came stays closed', async () => {
  const phone = await app.enter('grace')
  await top(phone).getByRole('button', { name: 'My Backlog' }).click()
  let answer = () => {}
  const held = new Promise<void>((resolve) => (answer = resolve))
  // Matches the request for a single task. The lookahead leaves out the statistic, which has the
  // same form of address and must not be held back.
  const task = /t\/approval_processes\/(?!statistic)[^/?]+$/
  await phone.route(task, async (route) => {
    await held
    await route.continue()
  })
  const asked = phone.waitForRequest(task)
  await top(phone).getByRole('listitem').first().getByRole('button').first().click()
  // Going back before the request is under way would test nothing, as no answer could then come
  // late.
  await asked
  await phone.goBack()
  await top(phone).getByRole('tablist').waitFor()
  // The wait is set up before the answer is released, or the response could slip by unnoticed.
  const late = phone.waitForResponse(task)
  answer()
  await (await late).finished()
  // Once the answer is complete and the loading mark gone, the page has had its chance to open the
  // task. The address must still be that of the Workbench.
  await phone.locator('.loading').waitFor({ state: 'detached' })
  expect(phone.url()).toMatch(/workbench\/home/)
})

test('a window stays in its organization, whichever one another window enters', async () => {
  const harbour = await app.enter('grace')
  // A page in the same context shares cookies and local storage with the first, as two windows of
  // one browser do. What is remembered there about the organization could therefore leak from one
  // window into the other.
  const other = await harbour.context().newPage()
  await other.goto(`${app.address}${pages}/organization/list/index`)
  await other.getByRole('button', { name: '維港物流' }).click()
  await other.waitForURL(/workbench\/home/)

  await harbour.bringToFront()
  await button(harbour, 'Add To').click()
  await button(harbour, 'Create a blank application').click()
  await top(harbour).getByLabel('Application name').fill('Harbour only')
  const sent = harbour.waitForRequest(
    (request) => request.method() === 'POST' && /applications$/.test(request.url()),
  )
  await button(harbour, 'Sure').click()
  // The organization goes into the body and into a header. Both must name the one this window
  // shows, not the one entered last.
  expect((await sent).postDataJSON()).toMatchObject({ teamId: 'harbour' })
  expect((await sent).headers()['x-tenant-id']).toBe('harbour')

  // Until it is made, the browser asks before it drops what was typed.
  await top(harbour).getByLabel('Application name').waitFor({ state: 'detached' })
  await harbour.reload()
  await top(harbour).getByRole('button', { name: 'Harbour Trading' }).waitFor()
  // Both windows are loaded anew and must come up in different organizations, so the choice has to
  // be kept for each window and not for the browser as a whole.
  await other.reload()
  await top(other).getByRole('button', { name: '維港物流' }).waitFor()
})

test('a picture that was lost on the line comes by itself', async () => {
  const phone = await app.enter('grace')
  await phone.route('**/files/**', (route) => route.abort())
  await phone.goto(
    `${app.address}${pages}/worksheets/worksheet-form/index?appId=orders&worksheetId=products&recordId=products-1`,
  )
  const picture = top(phone).getByRole('main').locator('button img').first()
  // While the file can't be had, the page shows an embedded image in its place. Waiting for it
  // makes sure that the loss has been noticed before the line is mended.
  await expect.poll(() => picture.getAttribute('src')).toMatch(/^data:/)
  await phone.unroute('**/files/**')
  // Nothing is tapped or reloaded here: the page has to try again by itself, for which it gets ten
  // seconds.
  await expect.poll(() => picture.getAttribute('src'), { timeout: 10_000 }).toMatch(/files/)
})

test('a default value is there, though what calculates it was lost on its way', async () => {
  const phone = await app.enter('grace')
  // The part with the spreadsheet functions is lost twice. The formula calls REPT, so it can't be
  // calculated until that part has come.
  await phone.route(/assets\/spreadsheet/, (route) => route.abort(), { times: 2 })
  await phone.goto(app.address + newCustomer)
  await top(phone).getByLabel('Customer', { exact: true }).fill('Ha')
  // REPT repeats the name twice, so Ha becomes HaHa.
  await expect.poll(() => top(phone).getByLabel('Notes', { exact: true }).inputValue()).toBe('HaHa')
})

describe('on a slow line', () => {
  /** Answers that come when the test lets them. */
  async function holdAnswers(phone: Page, address: string, method: string, times?: number) {
    let answer = () => {}
    // The function given to a promise runs at once, so answer is already the real release when it
    // is returned. After the release the promise stays resolved, and later requests pass without a
    // stop.
    const isHeld = new Promise<void>((ready) => (answer = ready))
    const hold = async (route: Route) => {
      // Requests with another method go on at once. The held ones wait before they reach the
      // server, so a held change isn't stored yet, either.
      if (route.request().method() === method) await isHeld
      await route.continue()
    }
    await phone.route(address, hold, { times })
    return answer
  }

  async function pullDown(phone: Page) {
    // The gesture goes down from 150 to 450 pixels in steps of at most 40, as a finger would,
    // since a single jump might not count as a pull.
    const touch = await takeFinger(phone)
    await touch('touchStart', { x: 150, y: 150 })
    for (let y = 170; y <= 450; y += 40) await touch('touchMove', { x: 150, y })
    await touch('touchEnd')
  }

  const record = `${pages}/worksheets/worksheet-form/index?appId=orders&worksheetId=customers&recordId=customers-7`
  const records = '**/worksheets/customers/records/*'
  const question = (phone: Page) => phone.getByText('Do you need to close it?')

  test('what is typed while the record is loaded anew stays, with the keyboard on it', async () => {
    const phone = await app.enter('grace', { path: record })
    await top(phone).getByLabel('Contact', { exact: true }).waitFor()
    // The record has been loaded by now, so the request held back is the one that the pull sets
    // off.
    const answer = await holdAnswers(phone, records, 'GET')
    const loaded = phone.waitForResponse(records)
    await pullDown(phone)
    const contact = top(phone).getByLabel('Contact', { exact: true })
    await contact.fill('Typed')
    answer()
    await loaded
    await phone.locator('.pull-mark').waitFor({ state: 'detached' })
    // The keys go to whatever has the focus, without naming the field. They end up behind Typed if
    // the new data has replaced neither the text nor the element, and the cursor has stayed.
    await phone.keyboard.type(' on')
    expect(await contact.inputValue()).toBe('Typed on')
  })

  test('whoever types on after a save can save that, too, before the record is back', async () => {
    const phone = await app.enter('grace', { path: record })
    const contact = top(phone).getByLabel('Contact', { exact: true })
    await contact.fill('First')
    // What is held is the reading of the record that follows the save, while the save itself goes
    // through. In between, the page still works with the record as it was before.
    const answer = await holdAnswers(phone, records, 'GET')
    await button(phone, 'Save').click()
    await phone.getByText('Update Successful').waitFor()
    await contact.fill('Second')
    await button(phone, 'Save').click()
    await phone.locator('.loading').waitFor()
    // The record that arrives now was asked for after the first save. It must not replace Second
    // by First or make the second save vanish.
    answer()
    await button(phone, 'Save').waitFor({ state: 'detached' })
    await phone.reload()
    await expect.poll(() => contact.inputValue()).toBe('Second')
  })

  test('the chosen group of applications stays when the Workbench is pulled down', async () => {
    const phone = await app.enter('grace')
    const group = top(phone).getByRole('tab', { name: 'Sales' })
    await group.click()
    // The pull loads the Workbench again. Waiting for this response and for the end of the pull
    // mark makes sure that the tab is checked after the new data has come.
    const loaded = phone.waitForResponse('**/get_recently_accessed*')
    await pullDown(phone)
    await loaded
    await phone.locator('.pull-mark').waitFor({ state: 'detached' })
    expect(await group.getAttribute('aria-selected')).toBe('true')
  })

  test('the order that was made last holds, however late the first one arrives', async () => {
    const phone = await app.enter('grace', {
      path: `${pages}/worksheets/worksheet-table/settings?appId=orders&worksheetId=orders`,
    })
    const views = top(phone).getByRole('button', { name: /^Group Sort: / })
    const order = () => views.evaluateAll((handles) => handles.map((handle) => handle.ariaLabel))
    await views.nth(2).waitFor()
    const [first, second, third] = await order()
    // Just the first change of order is held back, and a second one may pass. Without care on the
    // page, the first could then reach the server last and win.
    const answer = await holdAnswers(phone, '**/batch_sort', 'PUT', 1)
    await views.first().press('ArrowDown')
    await expect.poll(order).toEqual([second, first, third])
    // The view that was first is now second, so the same one moves down again: from first, second,
    // third through second, first, third to second, third, first.
    await views.nth(1).press('ArrowDown')
    await expect.poll(order).toEqual([second, third, first])
    answer()
    await phone.getByText('Move Successful').waitFor()
    // The page showed the right order before the server had confirmed it, so the reload is what
    // tells whether it was stored.
    await phone.reload()
    await expect.poll(order).toEqual([second, third, first])
  })

  test('whoever goes back during a save leaves once it is saved, and no question stays', async () => {
    const phone = await app.enter('grace', { path: `${pages}/worksheets/index?appId=orders` })
    await button(phone, 'Customers').click()
    await top(phone)
      .getByRole('button', { name: /^Zephyr/ })
      .click()
    await top(phone).getByLabel('Contact', { exact: true }).fill('Saved on the way out')
    const answer = await holdAnswers(phone, records, 'PUT')
    await button(phone, 'Save').click()
    await phone.locator('.loading').waitFor()
    await phone.goBack()
    // Nothing is lost if the save succeeds, so the first step back waits for it and asks nothing.
    expect(await question(phone).count()).toBe(0)
    // Whoever doesn't want to wait is asked, until there is nothing left to lose.
    await phone.goBack()
    await question(phone).waitFor()
    answer()
    // The save has gone through, so the question has lost its point and must close by itself. The
    // page then leaves for the list, which shows the new Contact.
    await question(phone).waitFor({ state: 'detached' })
    await top(phone).getByText('Saved on the way out').waitFor()
    await phone.locator('.loading').waitFor({ state: 'detached' })
  })
})

test('an open window fetches a missing part again, and starts anew when the app was updated', async () => {
  const phone = await app.enter('grace', { path: customers })
  const filters = /assets\/VqUseFilter[^/]*\.js/
  await phone.route(filters, (route) => route.abort(), { times: 1 })
  // A script that breaks off in the middle of an array arrives with a good status but can't be
  // parsed, as after a transfer that was cut short.
  const cut = { contentType: 'text/javascript', body: 'export const half = [' }
  // The route registered last is asked first, so the first try gets the cut script, the second is
  // aborted, and the third reaches the server.
  await phone.route(filters, (route) => route.fulfill(cut), { times: 1 })
  await button(phone, 'Filter').click()
  await button(phone, 'Add Condition').waitFor()

  await phone.reload()
  // A 404 differs from a broken line: the server no longer has this file, as happens after an
  // update. Trying again would be useless, so the page has to load anew.
  await phone.route(filters, (route) => route.fulfill({ status: 404 }), { times: 1 })
  const renewed = phone.waitForEvent('load')
  await button(phone, 'Filter').click()
  await renewed
  // The new start doesn't carry out the tap on Filter, so it is made again.
  await button(phone, 'Filter').click()
  await button(phone, 'Add Condition').waitFor()

  await button(phone, 'Close').click()

  const other = await app.enter('grace', { path: customers })
  // Here the missing script belongs to a page that is about to open. The tap on the customer isn't
  // repeated, so the new start has to lead on to that record.
  await other.route(/assets\/records[^/]*\.js/, (route) => route.fulfill({ status: 404 }), { times: 1 })
  await top(other)
    .getByRole('button', { name: /^Zephyr/ })
    .click()
  await top(other).getByLabel('Contact', { exact: true }).waitFor()

  // The new start has brought the same app: what is missing now is lost, and the rest goes on.
  await phone.route(/assets\/RenderJsChart[^/]*\.js/, (route) => route.fulfill({ status: 404 }))
  // No limit is set on this route, so a new start can't help. Starting over each time would never
  // end, and the page has to show an error instead.
  await button(phone, 'Report').click()
  // A second message may already take the place of the first.
  await phone.getByText('Service error, please try again').last().waitFor()
})

test('a browser that is too old says so, without any script', async () => {
  const phone = await app.open('/m/', { javaScriptEnabled: false })
  // The bare HTML is fetched from the server, so that the test can alter it before the browser
  // sees it.
  const page = await (await fetch(`${app.address}/m/`)).text()
  const sentence = phone.getByText('This browser is too old')
  expect(await sentence.isVisible()).toBe(false)
  // The page tells old browsers by whether they know the selector :has. Putting an unknown one in
  // its place makes this browser look old, and with scripts switched off, the sentence must come
  // from HTML and CSS alone.
  await phone.setContent(page.replace(':has(a)', ':is-not-known(a)'))
  await sentence.waitFor()
  await phone.getByText('此浏览器版本过旧').waitFor()
})

test('the focus follows the pages, and finds the first mistake', async () => {
  const phone = await app.enter('grace', {
    path: `${customers}&viewId=customers-view-3`,
    permissions: ['geolocation'],
    geolocation: { latitude: 22.3, longitude: 114.2 },
  })
  // Gives the text of the focused element, or its id if there is no text, as with an input.
  const focused = () =>
    phone.evaluate(() => document.activeElement?.textContent || document.activeElement?.id)
  const create = top(phone).getByRole('button', { name: 'Create' })
  await create.focus()
  await phone.keyboard.press('Enter')
  await top(phone).getByLabel('Customer', { exact: true }).waitFor()
  // The button that had the focus lies on the page below. The focus must move to the new page, or
  // a keyboard or screen reader would stay behind.
  await expect.poll(focused).toMatch(/^Create/)

  const submit = top(phone).getByRole('main').getByRole('button', { name: 'Sure' })
  await submit.click()
  const name = top(phone).getByLabel('Customer', { exact: true })
  // The empty form can't be sent, and the focus goes to the first field that needs correcting,
  // which is the required name.
  await expect.poll(() => name.evaluate((input) => input === document.activeElement)).toBe(true)

  // The view shows the most reliable first: the new one is far below, so words confirm it.
  await name.fill('Out of sight')
  await submit.click()
  await phone.locator('.toast').getByText('Created Successfully').waitFor()
  // The focus returns to the button from which the form was opened, so whoever uses the keyboard
  // goes on where they left.
  await expect.poll(() => create.evaluate((element) => element === document.activeElement)).toBe(true)
})
