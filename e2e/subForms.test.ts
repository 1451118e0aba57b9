/*
 * Drives the order form and the lines inside it in a real browser, against a platform that is
 * seeded once for these tests. The helpers from controls look at whichever page is on top, so the
 * same tap or fillInLine serves the order and a line opened from it. Saving a line only changes
 * the form; the order itself is sent by a further Save, or by Sure while it is new. What is sent
 * stays for later tests: several open SO-0064 and need it to keep at least one line.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import type { PersonId } from '../server/demo/people.ts'
import { top, useApp } from './support.ts'

const app = useApp()
const list = '/m/pages/worksheets/worksheet-table/index?appId=orders&worksheetId=orders'

const openOrders = (person: PersonId = 'grace') => app.enter(person, { path: list })

function controls(page: Page) {
  /** A field of the form with its name and its mistakes. */
  const field = (name: string) =>
    top(page)
      .locator('.form-item')
      .filter({ has: page.getByRole('heading', { name, exact: true }) })
  const tap = (name: string) => top(page).getByRole('button', { name, exact: true }).click()

  // Replaces what stands in each box but doesn't save, so the caller still has to tap Save.
  async function fillInLine(values: Record<string, string>) {
    for (const [name, value] of Object.entries(values))
      await top(page).getByLabel(name, { exact: true }).fill(value)
  }

  return {
    field,
    tap,
    fillInLine,
    // The heading row counts too: an order with two lines has three rows, and nth(1) is its first
    // line.
    lines: () => field('Lines').getByRole('row'),
    choose: async (name: string, option: string) => {
      await field(name).getByRole('button').click()
      // Options are sought in the whole document, because dialogs lie outside the page on top.
      // Part of an option's name is enough.
      await page.getByRole('button', { name: option }).click()
    },
    /** What the order comes to, once it has been worked out. */
    expectFigures: (...figures: string[]) =>
      expect
        .poll(async () => {
          // A field's text starts with its name, so only the last line is the figure. Polling also
          // makes this a wait for the order to be back on top after a line is saved.
          const texts = ['Subtotal', 'Tax (5%)', 'Total'].map((name) => field(name).innerText())
          return (await Promise.all(texts)).map((text) => text.split('\n').at(-1))
        })
        .toEqual(figures.map((figure) => `HK$ ${figure}`)),
  }
}

test('an order thinks along while it is filled in, and is saved as it was shown', async () => {
  const page = await openOrders()
  // Noon on 31 January in Hong Kong, the phone's time zone. The clock is set before Create because
  // the due date counts from today: 14 days give 14 February, and 30 give 1 March, as February
  // 2024 has 29 days.
  await page.clock.setFixedTime('2024-01-31T04:00:00Z')
  const { field, tap, fillInLine, lines, choose, expectFigures } = controls(page)
  await tap('Create')

  await field('Due on').getByText('2024-02-14').waitFor()
  await choose('Payment', 'Within 30 days')
  await field('Due on').getByText('2024-03-01').waitFor()

  await tap('new data')
  // 142.5 × 3 is 427.50, and 10% off leaves 384.75. Tax of 19.2375 is shown as 19.24, so the total
  // is 403.99.
  await fillInLine({ Price: '142.5', Quantity: '3', Discount: '10' })
  await field('Amount').getByText('HK$ 384.75').waitFor()
  await tap('Save')
  await expectFigures('384.75', '19.24', '403.99')

  await tap('new data')
  await tap('Save')
  await top(page).getByText('must be fill Price').waitFor()
  await fillInLine({ Price: '24.9', Quantity: '1000' })
  await tap('Save')
  // 24.9 × 1000 adds 24,900 to the first line's 384.75. The subtotal is expected without a
  // thousands separator, the other two with one.
  await expectFigures('25284.75', '1,264.24', '26,548.99')

  // Beyond 20,000 somebody has to say why.
  await tap('Sure')
  await top(page).getByText('must be fill Reason').waitFor()
  await lines().last().click()
  // At 100 pieces the total falls to 3,018.49, below the limit, so the order goes through without
  // a reason.
  await fillInLine({ Quantity: '100' })
  await tap('Save')
  await expectFigures('2874.75', '143.74', '3,018.49')

  await field('Delivery address').waitFor()
  await field('Delivery').getByLabel('Pick-up').check()
  await field('Delivery address').waitFor({ state: 'detached' })

  // Listening starts together with the tap, so that a quick answer isn't missed.
  const [answer] = await Promise.all([page.waitForResponse(/worksheets\/orders\/records$/), tap('Sure')])
  expect((await answer.json()).data.fields).toMatchObject({
    'orders-dueDate': '2024-03-01',
    'orders-subtotal': 2874.75,
    'orders-tax': 143.74,
    'orders-total': 3018.49,
  })
  await top(page).getByRole('button', { name: 'SO-0065' }).click()
  await expectFigures('2874.75', '143.74', '3,018.49')
  await expect.poll(() => lines().count()).toBe(3)

  // The last line has no discount.
  for (const [quantity, ...figures] of [
    ['200', '5364.75', '268.24', '5,632.99'],
    ['300', '7854.75', '392.74', '8,247.49'],
  ]) {
    await lines().last().click()
    // 200 × 24.9 is 4,980, which makes 5,364.75 with the first line's 384.75.
    await fillInLine({ Quantity: quantity! })
    await tap('Save')
    await expectFigures(...figures)
  }
})

test('lines of a saved order are added, changed and deleted with it', async () => {
  const page = await openOrders()
  const { tap, fillInLine, lines, expectFigures } = controls(page)
  await top(page).getByRole('button', { name: 'SO-0064' }).click()
  await lines().nth(1).waitFor()
  const saved = (await lines().count()) - 1
  const figures = await top(page).locator('.form-item').allInnerTexts()

  await tap('new data')
  await fillInLine({ Price: '10', Quantity: '2' })
  await tap('Save')
  // Finding the price in the last row first makes sure that the new line has arrived; otherwise
  // the click could open a saved one.
  await lines().last().getByText('HK$ 10.00').click()
  await fillInLine({ Quantity: '7' })
  await tap('Save')
  await lines().last().getByText('7', { exact: true }).click()
  await tap('Delete')
  await expect.poll(() => lines().count()).toBe(saved + 1)
  // The order is as it was, so there is nothing to save.
  await top(page).getByRole('button', { name: 'Save' }).waitFor({ state: 'detached' })
  expect(await top(page).locator('.form-item').allInnerTexts()).toEqual(figures)

  // Deletes from the end, so the rows still to go keep their places, and stops at one line. With
  // three saved lines, row 3 goes and three rows remain with the heading, then row 2 goes and two
  // remain.
  for (let row = saved; row > 1; row--) {
    await lines().nth(row).click()
    await tap('Delete')
    await expect.poll(() => lines().count()).toBe(row)
  }
  await lines().last().click()
  await fillInLine({ Price: '100', Quantity: '2', Discount: '5' })
  await tap('Save')
  await expectFigures('190.00', '9.50', '199.50')
  // The Save before closed the line with 100 × 2 less 5%, which is 190.00. This one sends the
  // order, and the reload shows that it was kept.
  await tap('Save')
  await page.getByText('Update Successful').waitFor()
  await page.reload()
  await expectFigures('190.00', '9.50', '199.50')
  await expect.poll(() => lines().count()).toBe(2)

  await lines().last().click()
  await fillInLine({ Quantity: '5' })
  await tap('Save')
  await expectFigures('475.00', '23.75', '498.75')
  // Saving the line had changed only the form, so Cancel brings back the figures of the saved
  // order.
  await tap('Cancel')
  await expectFigures('190.00', '9.50', '199.50')
})

test('nobody adds a line before the saved ones are there', async () => {
  const page = await app.enter('grace')
  // Both routes have to stand before the form is opened. This one hands over the record without
  // its lines, so that they have to come by the request held back below.
  await page.route('**/records/orders-55?*', async (route) => {
    const { data } = await (await route.fetch()).json()
    delete data.fields['orders-lines']
    await route.fulfill({ json: { code: 200, data } })
  })
  let bringLines!: () => void
  const awaited = new Promise<void>((arrive) => (bringLines = arrive))
  await page.route('**/orders-lines/get_reference_records*', async (route) => {
    await awaited
    await route.fallback()
  })
  const place = 'appId=orders&worksheetId=orders&viewId=orders-view-1&recordId=orders-55'
  await page.goto(`${app.address}/m/pages/worksheets/worksheet-form/index?${place}`)
  const { field, lines } = controls(page)
  const add = field('Lines').getByRole('button', { name: 'new data' })
  await field('Lines').waitFor()
  // This count doesn't wait, so the field has to be there first; else zero would prove nothing.
  expect(await add.count()).toBe(0)
  bringLines()
  await add.waitFor()
  expect(await lines().count()).toBeGreaterThan(1)
})

test('rules lock the lines of a paid order, and refuse a due date before the order', async () => {
  const page = await openOrders()
  const { field, tap, choose, lines } = controls(page)
  await top(page).getByRole('button', { name: 'SO-0064' }).click()
  const addLine = top(page).getByRole('button', { name: 'new data' })
  await addLine.waitFor()
  await choose('Status', 'Paid')
  await addLine.waitFor({ state: 'detached' })

  // Of a packed one, the price can still change.
  await choose('Status', '已打包')
  await lines().nth(1).click()
  await expect.poll(() => top(page).getByLabel('Quantity').isDisabled()).toBe(true)
  expect(await top(page).getByLabel('Price').isEnabled()).toBe(true)
  await page.goBack()

  // One year earlier lies before the order's own date as long as it was due within a year of being
  // placed.
  const [year] = (await field('Due on').innerText()).match(/\d{4}/)!
  await field('Due on').getByRole('button').click()
  await page
    .getByRole('dialog')
    .getByText(String(Number(year) - 1), { exact: true })
    .click()
  await page.getByRole('dialog').getByRole('button', { name: 'Sure' }).click()
  const refusal = field('Due on').getByText('can’t be due before it was placed')
  await refusal.waitFor()
  await tap('Save')
  await refusal.waitFor()
  // The refused change is still in the form, waiting to be saved.
  await top(page).getByText('already edited').waitFor()
})

test('a row of somebody else’s order can be read but not changed', async () => {
  // Priya's role changes her own orders.
  const page = await openOrders('priya')
  const { lines } = controls(page)
  await top(page).getByRole('button', { name: 'SO-0064' }).click()
  await lines().nth(1).click()
  // Once the box is there the line is open, and the missing buttons below mean something.
  await top(page).getByLabel('Quantity').waitFor()
  expect(
    await top(page)
      .getByRole('button', { name: /Save|Delete/ })
      .count(),
  ).toBe(0)
  await page.goBack()
  await lines().nth(1).waitFor()
})

test('what two phones change in the same line is kept', async () => {
  const pages = await Promise.all([openOrders(), openOrders()])
  // Both phones open the line before either saves, so the second one still holds the old quantity
  // when it sends its discount.
  for (const page of pages) {
    await top(page).getByRole('button', { name: 'SO-0063' }).click()
    await controls(page).lines().nth(1).click()
  }
  const changes: Record<string, string>[] = [{ Quantity: '7' }, { Discount: '15' }]
  for (const [index, page] of pages.entries()) {
    const { tap, fillInLine } = controls(page)
    await fillInLine(changes[index]!)
    await tap('Save')
    // Waits until the order is on top again, so that the next Save sends it rather than tapping
    // the line's button once more.
    await top(page).getByText('already edited').waitFor()
    await tap('Save')
    await page.getByText('Update Successful').waitFor()
  }
  const page = pages[1]!
  // The second phone never typed the 7, so seeing it there shows that its own save left the first
  // one's change alone.
  await controls(page).lines().nth(1).click()
  const valueOf = (name: string) => top(page).getByLabel(name, { exact: true }).inputValue()
  expect(await Promise.all([valueOf('Quantity'), valueOf('Discount')])).toEqual(['7', '15'])
})

test('a line keeps what was typed while its product is changed, also when the order can’t be loaded anew', async () => {
  const page = await openOrders()
  const { field, tap, fillInLine, lines } = controls(page)
  await top(page).getByRole('button', { name: 'SO-0062' }).click()
  await lines().nth(1).click()
  await fillInLine({ Price: '1.5' })
  await field('Product').getByRole('button').last().click()
  await fillInLine({ Price: '77' })
  // Set only now, when the order has been loaded, so just the later requests for it fail.
  await page.route(/orders\/records\/orders-62/, (route) => route.abort())
  await tap('Save')
  await page.getByText('Update Successful').waitFor()
  await page.goBack()
  await tap('Save')
  // The line shows the 1.50 typed before, not the 77 given to the product.
  await lines().nth(1).getByText('HK$ 1.50').waitFor()
  await top(page).getByText('already edited').waitFor()
})
