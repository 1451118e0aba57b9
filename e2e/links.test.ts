/*
 * Follows links between records through forms, pickers and tabs, and checks that both sides, the
 * pages beneath and the sums agree afterwards. Tests open a record or a list, change a link or a
 * linked record, and walk back through the stacked pages to see that each has caught up. The
 * helpers work on the topmost page or on the open picker, so they act on whatever lies in front at
 * that moment. Where the content of a save matters, the request itself is caught and its fields
 * are compared.
 */
import type { Page, Request } from 'playwright-core'
import { describe, expect, test } from 'vitest'
import { button, top, useApp } from './support.ts'

const app = useApp()
const form = '/m/pages/worksheets/worksheet-form'

/**
 * Record ids begin with their worksheet, so openRecord('deliveries', '2') opens deliveries-2. Each
 * call enters as Grace anew, which lets a test play a colleague with a second page.
 */
const openRecord = (worksheet: string, record: string) =>
  app.enter('grace', {
    path: `${form}/index?appId=orders&worksheetId=${worksheet}&recordId=${worksheet}-${record}`,
  })

const field = (page: Page, id: string) => top(page).locator(`[data-field="${id}"]`)
/**
 * Counts visible cards alone, so that those in a part of the page that isn't shown can't satisfy a
 * wait.
 */
const cards = (page: Page) => top(page).getByRole('main').locator('.record-card:visible')
const picker = (page: Page) => page.getByRole('dialog')
const titles = (page: Page) => picker(page).locator('.record-card strong').allInnerTexts()
const tick = (page: Page, title: string | RegExp) => picker(page).getByRole('button', { name: title }).click()
const sure = (page: Page) => picker(page).getByRole('button', { name: 'Sure' }).click()

/**
 * Matches creating and changing records, not reading them. The address must end in /records or in
 * one id after it, so longer paths are left out.
 */
const written = (request: Request) =>
  ['POST', 'PUT'].includes(request.method()) && /\/records(\/[^/]+)?$/.test(request.url())

/**
 * Waits for exactly one result, so the text must fit a single record. The wait also keeps the next
 * tap from hitting the list as it was before the search.
 */
async function search(page: Page, text: string) {
  await picker(page).getByRole('button', { name: 'Search', exact: true }).click()
  await picker(page).getByRole('searchbox').fill(text)
  await picker(page).getByRole('status').getByText('total 1 result').waitFor()
}

test('a record with 250 links has 251 after one was added, whatever was searched meanwhile', async () => {
  const page = await openRecord('deliveries', '2')
  const goods = field(page, 'deliveries-goods')
  await goods.getByRole('button', { name: 'Adding Record' }).click()
  await picker(page).locator('.record-card').first().waitFor()
  const [first = ''] = await titles(page)
  // Ticked before the search, which replaces the list by another record. The choice has to hold
  // although its card is no longer shown.
  await tick(page, first)
  await search(page, '#4321')
  await sure(page)
  await picker(page).waitFor({ state: 'detached' })

  // Waiting starts together with the click. Begun afterwards, it could miss a request that is sent
  // at once.
  const [request] = await Promise.all([page.waitForRequest(written), button(page, 'Save').click()])
  // The save carries the whole list of links, 250 old ones and the new one, though the form draws
  // just a part of them.
  expect(request.postDataJSON().fields['deliveries-goods']).toHaveLength(251)
  // It stands behind the others, which are drawn as one scrolls.
  await expect
    .poll(async () => {
      // Each try scrolls to the last item drawn so far, which brings in more, until the new one
      // turns up.
      await goods.locator('.record-card, li').last().scrollIntoViewIfNeeded()
      return goods.getByText(first, { exact: true }).count()
    })
    .toBe(1)
})

test('a new record asks for the link that it needs, and offers what belongs to it', async () => {
  const page = await app.enter('grace', { path: `${form}/create?appId=orders&worksheetId=deliveries` })
  await top(page).getByLabel('Round', { exact: true }).fill('Night round')
  // The customer is still empty, so this Sure must end in a message at the field instead of a
  // save.
  await button(page, 'Sure').click()
  await field(page, 'deliveries-customer').getByText('must be fill First stop').waitFor()

  await field(page, 'deliveries-customer').getByRole('button', { name: 'First stop' }).click()
  await tick(page, /^Studio Nine/)
  await sure(page)
  await field(page, 'deliveries-orders').getByRole('button', { name: 'Adding Record' }).click()
  await picker(page).locator('.record-card').first().waitFor()
  // Read after the customer was chosen: the picker should offer that customer's orders, which is
  // why fewer than ten are expected below.
  const orders = await titles(page)
  await tick(page, orders[0]!)
  await sure(page)

  const [request] = await Promise.all([page.waitForRequest(written), button(page, 'Sure').click()])
  expect(request.postDataJSON().fields).toMatchObject({
    'deliveries-customer': ['row-customers-44'],
    'deliveries-orders': [expect.stringMatching(/^row-orders-/)],
  })
  expect(orders.length).toBeLessThan(10)
})

test('a record shows what it takes over from one that was created for it, also before a save', async () => {
  const page = await openRecord('orders', '5')
  await field(page, 'orders-customer')
    .getByRole('button', { name: /^Customer/ })
    .click()
  await button(page, 'Add Data').click()
  await top(page).getByLabel('Customer', { exact: true }).fill('Lantau Kayaks')
  await top(page).getByLabel('Mobile', { exact: true }).fill('69990000')
  await button(page, 'Sure').click()
  // Cancel closes the picker, but the customer created from it stays linked.
  await button(page, 'Cancel').click()
  await field(page, 'orders-customer').getByText('Lantau Kayaks').waitFor()
  // The phone number comes from the new customer while the order itself is still unsaved. The
  // pattern allows for a space after four digits.
  await field(page, 'orders-customerPhone')
    .getByText(/6999 ?0000/)
    .waitFor()
})

describe('a tab of linked records', () => {
  test('gives way to the form when that can’t be saved', async () => {
    const page = await openRecord('customers', '2')
    // Emptying a required field makes the form invalid while its own tab is out of sight. Save has
    // to bring it back, or nobody would see the message.
    await top(page).getByLabel('Customer', { exact: true }).fill('')
    await top(page).getByRole('tab', { name: 'Orders' }).click()
    await button(page, 'Save').click()
    await top(page).getByText('must be fill Customer').waitFor()
  })

  test('adds and removes links at once; the other side follows', async () => {
    const page = await openRecord('customers', '2')
    await top(page).getByRole('tab', { name: 'Orders' }).click()
    await cards(page).getByText('SO-0015').waitFor()
    await button(page, 'Create').click()
    await search(page, 'SO-0064')
    await tick(page, /^SO-0064/)
    await sure(page)
    // No Save was pressed: the link counts as soon as the picker is confirmed.
    await cards(page).getByText('SO-0064').waitFor()

    await top(page).getByRole('button', { name: 'Delete: SO-0015' }).click()
    // The first Delete belongs to the card and names its order; this one confirms it.
    await page.getByRole('button', { name: 'Delete', exact: true }).click()
    await cards(page).getByText('SO-0015').waitFor({ state: 'detached' })

    await cards(page).getByText('SO-0064').click()
    // The order is now opened from the other side and must already name the customer that it was
    // linked from.
    await field(page, 'orders-customer')
      .getByRole('button', { name: 'Peak Outdoor Supplies', exact: true })
      .waitFor()
    await field(page, 'orders-customer').locator('button.open').press('Enter')
    // Giving the order another customer takes it away from the first one, whose tab is still open
    // beneath and must drop the card on the way back.
    await tick(page, /^Blue Anchor/)
    await sure(page)
    await button(page, 'Save').click()
    await page.getByText('Update Successful').waitFor()
    await button(page, 'Back').click()
    await cards(page).getByText('SO-0064').waitFor({ state: 'detached' })
  })

  test('is followed by the pages and lists below it', async () => {
    const page = await app.enter('grace', {
      path: '/m/pages/worksheets/worksheet-table/index?appId=orders&worksheetId=orders',
    })
    const order = top(page).getByRole('button', { name: /^SO-0060/ })
    const customer = 'Toko Buku Pelangi'
    // Makes sure that the name is in the list to begin with, since its disappearance is what
    // counts at the end.
    await order.getByText(customer).waitFor()
    await order.click()
    await field(page, 'orders-customer').getByRole('button', { name: customer, exact: true }).click()
    await top(page).getByRole('tab', { name: 'Orders' }).click()
    await top(page).getByRole('button', { name: 'Delete: SO-0060' }).click()
    await page.getByRole('button', { name: 'Delete', exact: true }).click()
    await cards(page).getByText('SO-0060').waitFor({ state: 'detached' })

    // Two pages lie beneath, the order and then the list. Both were drawn while the link existed,
    // and each must have lost it when it comes to the front.
    await button(page, 'Back').click()
    await field(page, 'orders-customer').getByText('Please Select').waitFor()
    await button(page, 'Back').click()
    await order.getByText(customer).waitFor({ state: 'detached' })
  })

  test('loses what a colleague has deleted once somebody has tapped it', async () => {
    // The awaits in the array run one after the other, so the customer's page is open before the
    // colleague's.
    const [page, colleague] = [await openRecord('customers', '4'), await openRecord('orders', '44')]
    await top(page).getByRole('tab', { name: 'Orders' }).click()
    await cards(page).getByText('SO-0044').waitFor()
    await top(colleague).getByRole('banner').getByRole('button', { name: 'More' }).click()
    await button(colleague, 'delete record').click()
    await button(colleague, 'Sure').click()
    await colleague.getByText('Delete Successful').waitFor()

    // The list doesn't know of the deletion yet, so the card can still be tapped. The page it
    // opens reports the loss, and the list has to learn of it from there.
    await cards(page).getByText('SO-0044').click()
    await top(page).getByText('This no longer exists').waitFor()
    await page.goBack()
    await cards(page).getByText('SO-0044').waitFor({ state: 'detached' })
    // The other order must stay, or a list that came back empty would pass as well.
    await cards(page).getByText('SO-0013').waitFor()
  })

  test('has a record that was created from it, linked on both sides', async () => {
    const page = await openRecord('customers', '3')
    await top(page).getByRole('tab', { name: 'Visits' }).click()
    await button(page, 'Create').click()
    await button(page, 'Add Data').click()
    // The new visit already names the customer from whose tab it was created.
    await field(page, 'visits-customer').getByText('Mrs. Wong’s Kitchen').first().waitFor()
    await top(page).getByLabel('Purpose', { exact: true }).fill('Dumpling tasting')
    await top(page).getByRole('button', { name: /^From/ }).click()
    await picker(page).getByRole('button', { name: 'Sure' }).click()
    await top(page).getByRole('main').getByRole('button', { name: 'Sure' }).click()
    // It stands in the list as chosen: whoever comes back sees that it is there.
    await picker(page)
      .getByRole('button', { name: /^Dumpling tasting/, pressed: true })
      .waitFor()
    // Tapping a further card before Sure must not cost the new visit its place.
    await picker(page).locator('.record-card').nth(1).click()
    await sure(page)
    await picker(page).waitFor({ state: 'detached' })
    await cards(page).getByText('Dumpling tasting').waitFor()
  })

  test('brings what the record sums up of them up to date when one is created', async () => {
    const page = await openRecord('customers', '6')
    const count = field(page, 'customers-orderCount')
    // Takes the first run of digits out of the field's text. If it reads 3, the last step waits
    // for 4.
    const before = Number(/\d+/.exec(await count.innerText())![0])
    await top(page).getByRole('tab', { name: 'Orders' }).click()
    await button(page, 'Create').click()
    await button(page, 'Add Data').click()
    await field(page, 'orders-lines').getByRole('button', { name: 'new data' }).click()
    await top(page).getByLabel('Price').fill('10')
    await top(page).getByLabel('Quantity').fill('3')
    await button(page, 'Save').click()
    // The row's total is worked out in the form: 10 times 3 gives HK$ 30.00.
    await top(page).getByText('HK$ 30.00').waitFor()
    await button(page, 'Sure').click()
    await button(page, 'Cancel').click()
    await cards(page).getByText('SO-0065').waitFor()
    // The count is on the tab that was hidden while the order was created, and must be right
    // without a reload.
    await top(page).getByRole('tab', { name: 'details' }).click()
    await count.getByText(String(before + 1), { exact: true }).waitFor()
  })

  test('brings the sums up to date, too, when a colleague has linked one meanwhile', async () => {
    const page = await openRecord('customers', '45')
    const count = field(page, 'customers-orderCount')
    await count.getByText('1', { exact: true }).waitFor()

    const colleague = await openRecord('orders', '39')
    // The names are tapped in this order: the menu, its entry, the confirmation. The copy keeps
    // the link to the same customer, which raises that customer's orders from 1 to 2.
    for (const name of ['More', 'Copy', 'Sure']) await button(colleague, name).click()
    await colleague.getByText('Copy Success').waitFor()

    await top(page).getByRole('tab', { name: 'Orders' }).click()
    // The second card shows that the tab has loaded the copy. The count on the other tab must then
    // follow it.
    await cards(page).nth(1).waitFor()
    await top(page).getByRole('tab', { name: 'details' }).click()
    await count.getByText('2', { exact: true }).waitFor()
  })
})

test('a text that was changed while another tab was shown can be read in full', async () => {
  const page = await openRecord('customers', '4')
  await top(page).getByRole('tab', { name: 'Orders' }).click()
  await cards(page).first().click()
  await field(page, 'orders-customer').getByRole('button', { name: /./ }).last().click()
  // Six lines, saved on a second page of the same customer while the first lies beneath with
  // another tab shown.
  await field(page, 'customers-note').getByRole('textbox').fill('1\n2\n3\n4\n5\n6')
  await button(page, 'Save').click()
  await page.getByText('Update Successful').waitFor()
  await button(page, 'Back').click()
  await button(page, 'Back').click()
  await top(page).getByRole('tab', { name: 'details' }).click()
  const note = field(page, 'customers-note').getByRole('textbox')
  await expect.poll(() => note.inputValue()).toMatch(/6$/)
  // The difference is the height of the text that doesn't fit into the area. Zero means that all
  // six lines can be read without scrolling.
  await expect.poll(() => note.evaluate((area) => area.scrollHeight - area.clientHeight)).toBe(0)
})

test('a record that is opened once more above its page is up to date there, and keeps what was typed', async () => {
  const page = await openRecord('orders', '64')
  await field(page, 'orders-reason').getByRole('textbox').fill('Typed')
  // From the order to its customer and from there to the same order again, so that one record is
  // open on two pages at once.
  await field(page, 'orders-customer').getByRole('button', { name: /./ }).last().click()
  await top(page).getByRole('tab', { name: 'Orders' }).click()
  await cards(page).getByText('SO-0064').click()
  await field(page, 'orders-delivery').getByLabel('Pick-up').check()
  await button(page, 'Save').click()
  // Back to the customer, then to the order's first page. It has to take over the saved Pick-up
  // and leave its own unsaved Reason alone.
  await button(page, 'Back').click()
  await button(page, 'Back').click()
  await expect.poll(() => field(page, 'orders-delivery').getByLabel('Pick-up').isChecked()).toBe(true)
  expect(await field(page, 'orders-reason').getByRole('textbox').inputValue()).toBe('Typed')
})

test('a list shows the new name of what its records link to', async () => {
  const path = '/m/pages/worksheets/worksheet-table/index?appId=orders&worksheetId=orders'
  const page = await app.enter('grace', { path })
  await cards(page).filter({ hasText: 'SO-0063' }).click()
  await field(page, 'orders-customer').getByRole('button', { name: 'Warung Bu Siti', exact: true }).click()
  // The new name contains the old one, so the waits below look for the longer text, which the old
  // name can't match.
  await top(page).getByLabel('Customer', { exact: true }).fill('Warung Bu Siti & Anak')
  await button(page, 'Save').click()
  await button(page, 'Back').click()
  await field(page, 'orders-customer').getByText('Warung Bu Siti & Anak').waitFor()
  await button(page, 'Back').click()
  await cards(page).filter({ hasText: 'SO-0063' }).getByText('Warung Bu Siti & Anak').waitFor()
})

test('a new customer keeps the first order, which was created for it', async () => {
  const page = await app.enter('priya', { path: `${form}/create?appId=orders&worksheetId=customers` })
  await top(page).getByLabel('Customer', { exact: true }).fill('Sai Kung Divers')
  const orders = field(page, 'customers-orders')
  await orders.getByRole('button', { name: 'Adding Record' }).click()
  await button(page, 'Add Data').click()
  // The customer isn't saved yet, so the order can only show the name typed into the form beneath.
  await field(page, 'orders-customer').getByText('Sai Kung Divers').waitFor()
  await field(page, 'orders-lines').getByRole('button', { name: 'new data' }).click()
  await top(page).getByLabel('Quantity').fill('3')
  await button(page, 'Save').click()
  await button(page, 'Sure').click()
  // Confirms the picker, which the new order returned to. The Sure before it created the order.
  await sure(page)
  await orders.getByText(/^SO-/).waitFor()

  // The order's own request is over by now, so the one caught here is the customer's. It must name
  // that order exactly once.
  const [request] = await Promise.all([page.waitForRequest(written), button(page, 'Sure').click()])
  expect(request.postDataJSON().fields['customers-orders']).toHaveLength(1)
})
