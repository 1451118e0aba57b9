/*
 * Creates, changes and pages through records in a real browser, and compares what the page shows
 * with what it sends. Some checks read the bodies of write requests, others reload the page so
 * that the values must come from the server. Broken connections are staged by aborting a request
 * after the server has had it, or by taking the browser offline. The tests share one app, so each
 * picks its own customer or creates one, and positions are counted from the end of the list, where
 * new records don't disturb them.
 */
import type { Page, Request } from 'playwright-core'
import { describe, expect, test } from 'vitest'
import type { PersonId } from '../server/demo/people.ts'
import { top, useApp } from './support.ts'

const app = useApp()
const worksheet = 'appId=orders&worksheetId=customers'
const list = `/m/pages/worksheets/worksheet-table/index?${worksheet}`
const record = `/m/pages/worksheets/worksheet-form/index?${worksheet}&viewId=customers-view-1`

/** The list of customers, on the phone of somebody at Harbour Trading. */
function openCustomers(person: PersonId = 'grace', options = {}): Promise<Page> {
  return app.enter(person, { path: list, ...options })
}

/**
 * Returns once the heading has the name, so later lookups on the top page find the record and not
 * the list.
 */
async function openCustomer(page: Page, name: string) {
  await top(page).getByRole('button', { name }).click()
  await top(page).getByRole('heading', { name, exact: true }).waitFor()
}

const field = (page: Page, name: string) => top(page).getByLabel(name, { exact: true })
const save = (page: Page) => top(page).getByRole('button', { name: 'Save' }).click()
/**
 * Both the form and the drawers have a button called Sure. Searching in the main part here, and in
 * the dialog for drawerButton, keeps them apart.
 */
const submitButton = (page: Page) => top(page).getByRole('main').getByRole('button', { name: 'Sure' })
const drawerButton = (page: Page, name: string) => page.getByRole('dialog').getByRole('button', { name })
/**
 * Matches POST and PUT to the records themselves or to a single one. Reading a list is a GET with
 * a query after the path, so it doesn't count.
 */
const writes = (request: Request) =>
  ['POST', 'PUT'].includes(request.method()) && /\/records(\/[^/]+)?$/.test(request.url())
const fieldsOf = (request: Request) => request.postDataJSON().fields

describe('a new record', () => {
  test('stands in its list, and holds what was entered after a reload', async () => {
    const page = await openCustomers()
    await top(page).getByRole('button', { name: 'Create' }).click()
    // The form is still empty, so it must name the missing field instead of sending anything.
    await submitButton(page).click()
    await top(page).getByText('must be fill Customer').waitFor()

    // The accent, quotes, ampersand, equals and percent signs would each show a mistake in
    // encoding or escaping on the way to the server and back.
    await field(page, 'Customer').fill('Zoë & "Sons" = 100%')
    await top(page).getByRole('button', { name: /^Kind/ }).click()
    await page.getByRole('button', { name: 'Restaurant' }).click()
    await field(page, 'Mobile').fill('61234567')
    await field(page, 'Email').fill('zoe@')
    await top(page).getByText('Email must be a valid email').waitFor()
    await field(page, 'Email').fill('zoe@sons.example')
    await top(page).getByRole('button', { name: /^4 / }).click()
    await top(page)
      .getByRole('button', { name: /^Customer since/ })
      .click()
    await drawerButton(page, 'Sure').click()
    await field(page, 'Credit limit').fill('12500')
    await submitButton(page).click()

    await openCustomer(page, 'Zoë & "Sons" = 100%')
    // The reload drops what the page remembers, so the values checked below are the stored ones.
    await page.reload()
    expect(await field(page, 'Email').inputValue()).toBe('zoe@sons.example')
    expect(await field(page, 'Mobile').inputValue()).toBe('61234567')
    expect(await field(page, 'Credit limit').inputValue()).toMatch(/12,?500/)
    await top(page).getByText('Restaurant').waitFor()
    expect(await top(page).getByRole('button', { name: /^4 / }).getAttribute('aria-pressed')).toBe('true')
  })

  test('is one record, also when the connection breaks after the server has taken it', async () => {
    const page = await openCustomers('grace', { atHome: true })
    await top(page).getByRole('button', { name: 'Create' }).click()
    await field(page, 'Customer').fill('Once Only')
    await page.route(
      /\/records$/,
      async (route) => {
        // The server handles the request completely before the browser is told that it failed. To
        // the page this looks the same as a request that never arrived.
        await route.fetch()
        await route.abort()
      },
      { times: 1 },
    )
    const submit = submitButton(page)
    await submit.click()
    await page.getByText(/error|network/i).waitFor()
    expect(await field(page, 'Customer').inputValue()).toBe('Once Only')
    // The list can't follow at once, either.
    await page.route(/\/records\?/, (route) => route.abort(), { times: 1 })
    // The form sends the same record again. The server has it already, so a second one with this
    // name must not come up in the list.
    await submit.click()
    await top(page).getByRole('alert').getByRole('button', { name: 'Retry' }).click()
    await top(page).getByRole('button', { name: 'Once Only' }).waitFor()
    expect(await top(page).getByRole('button', { name: 'Once Only' }).count()).toBe(1)
  })

  test('has the day that was picked, whatever the time zone of the phone', async () => {
    const days = ['Asia/Hong_Kong', 'America/New_York'].map(async (timezoneId) => {
      const page = await openCustomers('grace', { timezoneId })
      // Noon in UTC is 20:00 in Hong Kong and 08:00 in New York, so it is 10 May on both phones.
      // Midnight of that day in Hong Kong is still 16:00 on 9 May in UTC: a day converted through
      // UTC would be sent as the 9th.
      await page.clock.setFixedTime('2024-05-10T12:00:00Z')
      await openCustomer(page, 'Studio Nine')
      await top(page)
        .getByRole('button', { name: /^Customer since/ })
        .click()
      // The stored day is cleared first, so that the drawer, opened again, offers today and not
      // the old value.
      await drawerButton(page, 'Clear').click()
      await top(page)
        .getByRole('button', { name: /^Customer since/ })
        .click()
      await drawerButton(page, 'Sure').click()
      const sent = page.waitForRequest(writes)
      await save(page)
      return fieldsOf(await sent)
    })
    expect(await Promise.all(days)).toEqual(Array(2).fill({ 'customers-since': '2024-05-10' }))
  })
})

describe('a saved record', () => {
  test('gets the changed fields only, so two people lose nothing to each other', async () => {
    // Both have the customer open before either saves, so Priya's page doesn't know of Grace's
    // change when it sends its own.
    const [grace, priya] = await Promise.all([openCustomers('grace'), openCustomers('priya')])
    for (const page of [grace, priya]) await openCustomer(page, 'Zephyr Sailing')
    await field(grace, 'Contact').fill('Grace was here')
    await field(priya, 'Email').fill('priya@was.example')
    const sent = [grace, priya].map((page) => page.waitForRequest(writes))
    await save(grace)
    await grace.getByText('Update Successful').waitFor()
    await save(priya)
    await priya.getByText('Update Successful').waitFor()
    // A body with the whole record would carry the old Contact from Priya's page and overwrite
    // what Grace has just saved.
    expect((await Promise.all(sent)).map(fieldsOf)).toEqual([
      { 'customers-contact': 'Grace was here' },
      { 'customers-email': 'priya@was.example' },
    ])
    // The page shows the record as the server has it now, and so does the list below it.
    await expect.poll(() => field(priya, 'Contact').inputValue()).toBe('Grace was here')
    await top(priya).getByRole('button', { name: 'Back' }).click()
    await top(priya).getByText('Grace was here').waitFor()
  })

  test('keeps what was typed through a broken connection, and saves it once', async () => {
    const page = await openCustomers()
    await openCustomer(page, 'Kwun Tong Print House')
    await field(page, 'Contact').fill('Typed on the ferry')
    await page.context().setOffline(true)
    await save(page)
    await page.getByText(/error|network/i).waitFor()
    expect(await field(page, 'Contact').inputValue()).toBe('Typed on the ferry')

    await page.context().setOffline(false)
    const requests: Request[] = []
    // Listening starts after the failed attempt, so the list holds just what the double click
    // sends: one request, not two.
    page.on('request', (request) => writes(request) && requests.push(request))
    await top(page).getByRole('button', { name: 'Save' }).dblclick()
    await page.getByText('Update Successful').waitFor()
    expect(requests.map(fieldsOf)).toEqual([{ 'customers-contact': 'Typed on the ferry' }])
  })

  test('asks before it drops changes, and takes all of them back', async () => {
    // Two customers at the end of the list serve here: next leads from Peak Outdoor Supplies to
    // Blue Anchor Café, and after that there is none.
    const page = await openCustomers()
    // New records stand before the others, so the end of the list is the same for every test.
    await page.goto(`${app.address}${record}&recordId=customers-2`)
    const [last, other] = ['Blue Anchor Café', 'Peak Outdoor Supplies']
    await top(page).getByRole('heading', { name: other }).waitFor()
    const contact = await field(page, 'Contact').inputValue()
    const question = page.getByText('Do you need to close it?')
    // Waits until the question is gone, or the next call could take the old one for a new one.
    async function answer(name: string) {
      await question.waitFor()
      await page.getByRole('alertdialog').getByRole('button', { name }).click()
      await question.waitFor({ state: 'detached' })
    }

    await field(page, 'Contact').fill('Nobody')
    await top(page).getByRole('button', { name: /^Kind/ }).click()
    await page.getByRole('button', { name: 'Hotel' }).click()
    await top(page).getByRole('button', { name: 'next' }).click()
    await answer('Cancel')
    // The browser's way back must ask just as the button does, and Cancel must keep the page with
    // its input.
    await page.goBack()
    await answer('Cancel')
    expect(await field(page, 'Contact').inputValue()).toBe('Nobody')

    // This Cancel belongs to the form: it puts back both the typed text and the chosen kind, after
    // which next asks nothing.
    await top(page).getByRole('button', { name: 'Cancel' }).click()
    expect(await field(page, 'Contact').inputValue()).toBe(contact)
    await expect.poll(() => top(page).getByText('Hotel').count()).toBe(0)
    await top(page).getByRole('button', { name: 'next' }).click()
    await top(page).getByRole('heading', { name: last }).waitFor()
    await top(page).getByRole('button', { name: 'next' }).press('Enter')
    await page.getByText('No next').waitFor()
    // The test came in through the address of customers-2, but the reload must show the record
    // that next has led to.
    await page.reload()
    await top(page).getByRole('heading', { name: last }).waitFor()
    await top(page).getByRole('button', { name: 'Previous' }).click()
    await top(page).getByRole('heading', { name: other }).waitFor()
  })
})

test('whoever works through a filtered view comes to each record, whatever becomes of the others', async () => {
  const orders = 'appId=orders&worksheetId=orders&viewId=orders-view-2'
  const page = await app.enter('grace', { path: `/m/pages/worksheets/worksheet-table/index?${orders}` })
  // The reload makes the page ask for its list again, and the headers of that request let the test
  // call the server as the same person.
  const anyRecord = page.waitForRequest((request) => request.url().includes('/worksheets/orders/records?'))
  await page.reload()
  const headers = await (await anyRecord).allHeaders()
  const api = `${app.platformAddress}/worksheet/api/v1/t/worksheets/orders/records`
  const found = await fetch(`${api}?viewId=orders-view-2`, { headers })
  // The titles come in the order of the view, which is the order that next and Previous have to
  // follow.
  const [first, second, third, fourth] = (await found.json()).data.records
  const heading = ({ title }: { title: string }) => top(page).getByRole('heading', { name: title }).waitFor()
  const next = () => top(page).getByRole('button', { name: 'next' }).click()

  await top(page).getByRole('button', { name: first.title }).click()
  await heading(first)
  await top(page)
    .getByRole('button', { name: /^Status/ })
    .click()
  await page.getByRole('button', { name: 'Paid', exact: true }).click()
  await save(page)
  await page.getByText('Update Successful').waitFor()
  // The new status may take the first order out of the view. The way on must still lead to the
  // second, not skip it because the rest has moved up.
  await next()
  await heading(second)

  const removal = { method: 'DELETE', headers: { ...headers, 'content-type': 'application/json' } }
  // The third order is deleted past the page, which learns of it when it moves on. Next has to
  // pass over it to the fourth, and Previous has to come back to the second.
  await fetch(`${api}/batch_delete`, { ...removal, body: JSON.stringify({ recordIds: [third.id] }) })
  await next()
  await heading(fourth)
  await top(page).getByRole('button', { name: 'Previous' }).click()
  await heading(second)
})
