import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { button, choices, top, useApp } from './support.ts'

const app = useApp()

const inquiry = (id: string) =>
  `/m/pages/worksheets/worksheet-form/index?appId=shipping&worksheetId=inquiries&viewId=inquiries-view-2&recordId=${id}`
const field = (page: Page, id: string) => top(page).locator(`[data-field="${id}"]`)

const openMenu = (page: Page) => top(page).getByRole('banner').getByRole('button', { name: 'More' }).click()

test('custom actions ask for what they need, and follow the record on the page', async () => {
  const page = await app.enter('grace', { path: inquiry('inquiries-3') })
  const action = (name: string) =>
    top(page).getByRole('navigation').getByRole('button', { name, exact: true })
  await action('Send quote').click()
  await button(page, 'Save').click()
  await page.getByRole('dialog').getByRole('alert').waitFor()
  await field(page, 'inquiries-price').last().getByRole('textbox').fill('480')
  await button(page, 'Save').click()
  await page.getByText('Send quote，Operation Success！').waitFor()
  await field(page, 'inquiries-status').getByText('Quoted').waitFor()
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
  await page.route('**/update_reference_records', (route) => route.abort(), { times: 1 })
  const failed = page.waitForEvent('requestfailed')
  await button(page, 'Sure').click()
  await failed
  await expect.poll(() => button(page, 'Sure').isEnabled()).toBe(true)
  await button(page, 'Sure').click()
  await field(page, 'inquiries-customer').getByText('Pelangi Ltd.').waitFor()

  await page.goto(
    `${app.address}/m/pages/worksheets/worksheet-table/index?appId=orders&worksheetId=customers`,
  )
  await page.getByPlaceholder('Search total 46 Rows').waitFor()
})

test('the menu of a record offers what its reader may do', async () => {
  const page = await app.enter('chikeung', {
    path: '/m/pages/worksheets/worksheet-form/index?appId=orders&worksheetId=orders&recordId=orders-1',
  })
  await top(page).getByRole('banner').getByRole('button', { name: '更多' }).click()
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
