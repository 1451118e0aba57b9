/*
 * Narrows lists of records through the filter drawer and the quick filter, and reads the result
 * off the page: the total in the search box, the cards, the grid and a chart. Conditions are built
 * by tapping, in drawers that lie on top of each other, so the helpers look in the last dialog.
 * Lists answer with a delay, which is why most results are polled. The last test follows the
 * keyboard focus through the drawer instead.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { button, top, useApp } from './support.ts'

const app = useApp()

/**
 * View 3 of customers, for instance, becomes viewId=customers-view-3.
 */
const worksheetPath = (worksheetId: string, view = 1) =>
  `/m/pages/worksheets/worksheet-table/index?appId=orders&worksheetId=${worksheetId}&viewId=${worksheetId}-view-${view}`

const cards = (page: Page) => top(page).getByRole('article')
const rowOf = (page: Page, field: string) => page.getByRole('group', { name: field, exact: true })

/**
 * The list of options opens above the filter drawer, so the last dialog is the one to choose from.
 * Names are exact because 'Is' is also part of 'Is Not'.
 */
async function choose(page: Page, option: string) {
  await page.getByRole('dialog').last().getByRole('button', { name: option, exact: true }).click()
  await button(page, 'Sure').click()
}

/** Adds a condition. The first field of orders is their number. */
async function ask(page: Page, field: string, operator: string) {
  await button(page, 'Add Condition').click()
  // A new condition starts with the first field and the operator Is. Its row is found under 'Order
  // no.' at first, and under the chosen field once that has changed. Another condition on 'Order
  // no.' would make the row ambiguous.
  await rowOf(page, 'Order no.').getByRole('button', { name: 'Order no.', exact: true }).click()
  await choose(page, field)
  await rowOf(page, field).getByRole('button', { name: 'Is', exact: true }).click()
  await choose(page, operator)
}

test('conditions narrow the records down once they are confirmed, and agree with the charts', async () => {
  const page = await app.enter('grace', { path: worksheetPath('orders') })
  await top(page).getByPlaceholder('Search total 64 Rows').waitFor()
  await button(page, 'Filter').click()
  await ask(page, 'Status', 'Is Not')
  await rowOf(page, 'Status')
    .getByRole('button', { name: /Please Select/ })
    .click()
  await page.getByRole('dialog').last().getByText('Paid', { exact: true }).click()

  // Whoever leaves without Sure has changed nothing.
  await page.goBack()
  // The full total is back, so the condition that was left behind isn't in force.
  await top(page).getByPlaceholder('Search total 64 Rows').waitFor()

  await button(page, 'Filter').click()
  await ask(page, 'Status', 'Is Not')
  await rowOf(page, 'Status')
    .getByRole('button', { name: /Please Select/ })
    .click()
  await page.getByRole('dialog').last().getByText('Paid', { exact: true }).click()
  await button(page, 'Sure').click()
  // The pattern refuses 64, so it waits until the total has changed. A result whose digits begin
  // with 64 wouldn't be accepted either.
  const placeholder = await top(page)
    .getByPlaceholder(/total (?!64)\d+ Rows/)
    .getAttribute('placeholder')
  // Takes the first number of the text: 'Search total 41 Rows' would give '41'. It is kept as text
  // for the chart at the end.
  const open = /\d+/.exec(placeholder!)![0]

  // The button now counts the conditions in force.
  await button(page, 'Filter 1').click()
  await ask(page, 'Total', 'Greater Than')
  // The separator is typed as a person would, and has to be read as part of the number.
  await rowOf(page, 'Total').getByRole('textbox').fill('10,000')
  await button(page, 'AND').waitFor()
  await button(page, 'Sure').click()
  // Five digits are expected: 'HK$ 12,500' fits and 'HK$ 9,800' doesn't. Seeing this on the first
  // card also means that the new result has arrived before its total is read.
  await expect.poll(() => cards(page).first().innerText()).toMatch(/HK\$ \d\d,\d{3}/)

  // The grid shows what was found.
  const found = /\d+/.exec((await top(page).getByPlaceholder(/total/).getAttribute('placeholder'))!)![0]
  await top(page).locator('.floating-button').first().click()
  // The grid has a header row, so 12 records would make 13 rows.
  await expect.poll(() => top(page).getByRole('row').count()).toBe(Number(found) + 1)

  // The chart is compared with the total under the first condition alone, which was read before
  // the one on Total was added.
  await page.goto(`${app.address}/m/pages/worksheets/worksheet-chart/index?worksheetId=orders`)
  await top(page)
    .locator('.numerical-chart', { hasText: 'Orders' })
    .getByText(open, { exact: true })
    .waitFor()
})

test('a quick filter works along with the other conditions, and goes with its field', async () => {
  const page = await app.enter('grace', { path: worksheetPath('customers', 3) })
  await cards(page).first().waitFor()
  await button(page, 'Kind Please Select').click()
  await page.getByRole('dialog').last().getByText('Hotel', { exact: true }).click()
  await expect.poll(() => cards(page).count()).toBe(8)

  await button(page, 'Filter').click()
  // Customer is the first field here, so the new row already bears the right name. ask() can't be
  // used, as it looks for 'Order no.'.
  await button(page, 'Add Condition').click()
  await rowOf(page, 'Customer').getByRole('button', { name: 'Is', exact: true }).click()
  await choose(page, 'Begins With')
  await rowOf(page, 'Customer').getByRole('textbox').fill('T')
  await button(page, 'Sure').click()
  const titles = () => cards(page).locator('strong').allTextContents()
  // Hotel alone leaves eight cards; together with the first letter only one is left, so both must
  // hold at once.
  await expect.poll(titles).toEqual(['Toko Buku Pelangi'])

  // Moving the quick filter to another field drops Hotel with the old one. More names appear, yet
  // the condition from the drawer still holds for each of them.
  await button(page, 'Kind').click()
  await button(page, 'Reliability').click()
  await expect.poll(async () => (await titles()).length).toBeGreaterThan(1)
  // An empty list counts as true. That does no harm above, where more than one title is known to
  // be there, and below it keeps the poll waiting until the other view shows a name without T.
  const areChosen = async () => (await titles()).every((title) => title.startsWith('T'))
  expect(await areChosen()).toBe(true)

  // Another view has conditions of its own.
  await top(page).getByRole('tab', { selected: false }).first().click()
  await expect.poll(areChosen).toBe(false)
})

test('the start of a range stays while its end is turned, and what is no number is said', async () => {
  const page = await app.enter('grace', { path: worksheetPath('customers', 3) })
  const pick = (field: string) => page.getByRole('dialog').last().getByRole('button', { name: field }).click()
  await button(page, 'Kind').click()
  await pick('Customer since')
  await button(page, 'Customer since Please select a date').click()
  const wheel = page.getByRole('dialog').last()
  const turnYear = async (key: string, times: number) => {
    for (let time = 0; time < times; time++) await wheel.getByRole('spinbutton', { name: 'Year' }).press(key)
  }
  await turnYear('ArrowUp', 1)
  // The tab has its label on one line and the date on the last, so the last line is taken.
  const start = (await wheel.getByRole('tab', { name: 'Start Date' }).innerText()).split('\n').at(-1)!
  await wheel.getByRole('tab', { name: 'End Date' }).click()
  // Two turns one way and two back leave the end where it was, a year after the start. If the
  // start is in 2023, the text must go on with 2024 after the dash.
  await turnYear('ArrowUp', 2)
  await turnYear('ArrowDown', 2)
  await button(page, 'Sure').click()
  await top(page)
    .getByText(new RegExp(`^${start}-${Number(start.slice(0, 4)) + 1}`))
    .waitFor()

  await button(page, 'Customer since').click()
  await pick('Credit limit')
  const limit = top(page).getByRole('textbox', { name: 'Credit limit' })
  await limit.fill('1.2.3')
  await top(page).getByText('Credit limit must be a number').waitFor()
  // The currency sign and the separator are accepted, whereas two decimal points are refused with
  // a message.
  await limit.fill('HK$25,000')
  await expect.poll(() => cards(page).count()).toBe(1)
})

test('the keyboard stays in a drawer whose content gives way, and Escape closes it', async () => {
  const path = '/m/pages/worksheets/worksheet-table/index?appId=orders&worksheetId=orders'
  const page = await app.enter('grace', { path })
  // The locator is looked up afresh at each use, so it follows the focus wherever it goes.
  const focused = page.locator(':focus')
  await button(page, 'Filter').press('Enter')
  // The button goes with the hint that it stands in.
  await button(page, 'Add Condition').press('Enter')
  // The pressed button has vanished with the hint, so the focus has to be moved to the new
  // condition. Deleting that condition has to bring it back to the button.
  await expect.poll(() => focused.innerText()).toBe('Order no.')
  await button(page, 'Delete Order no.').press('Enter')
  await expect.poll(() => focused.innerText()).toBe('Add Condition')
  await page.keyboard.press('Tab')
  await expect.poll(() => focused.getAttribute('aria-label')).toBe('Close')
  // Nothing has the focus after a tap on a text.
  await page.evaluate(() => (document.activeElement as HTMLElement).blur())
  // Without a focused element the key goes to the body, so a listener inside the drawer wouldn't
  // hear it.
  await page.keyboard.press('Escape')
  await expect.poll(() => page.getByRole('dialog').count()).toBe(0)
})
