/*
 * Follows values from the keyboard to the request, and from an answer to the screen, on the forms
 * for a new customer and for a member of staff. Numbers and phone numbers are typed key by key and
 * then compared with what the page sends. Two tests step in between page and platform with a
 * route, to lose an answer or to change one.
 */
import type { Page } from 'playwright-core'
import { describe, expect, test } from 'vitest'
import { top, useApp } from './support.ts'

const app = useApp()

const newCustomer = '/m/pages/worksheets/worksheet-form/create?appId=orders&worksheetId=customers'
const staff = '/m/pages/worksheets/worksheet-form/index?appId=leave&worksheetId=staff&recordId=staff-1'

const input = (page: Page, name: string) => top(page).getByLabel(name, { exact: true })
/**
 * Looks only in the main part of the page on top, so a Sure elsewhere isn't tapped.
 */
const sure = (page: Page) => top(page).getByRole('main').getByRole('button', { name: 'Sure' }).click()

describe('a typed number', () => {
  test('is understood, or refused in words, and never becomes another one', async () => {
    const page = await app.enter('grace', { path: newCustomer })
    const limit = input(page, 'Credit limit')
    await limit.pressSequentially('1.2.3')
    await sure(page)
    await top(page).getByText('Credit limit must be a number').waitFor()
    expect(await limit.inputValue()).toBe('1.2.3')

    await limit.fill('')
    await limit.pressSequentially('25,000')
    // Filling another field takes the focus away from the limit, after which 25,000 reads 25000.
    await input(page, 'Customer').fill('Kedai Lima')
    expect(await limit.inputValue()).toBe('25000')
    const sent = page.waitForRequest((request) => request.method() === 'POST')
    await sure(page)
    expect((await sent).postDataJSON().fields['customers-creditLimit']).toBe('25000')
  })

  test('replaces the old one for whoever comes to it by Tab', async () => {
    const page = await app.enter('grace', { path: staff })
    const salary = input(page, 'Monthly salary')
    await salary.fill('12.50')
    await salary.press('Tab')
    await page.keyboard.press('Shift+Tab')
    // Coming back by Tab has to select the old number; if the cursor only stood beside it, the 7
    // would join 12.50 instead of replacing it.
    await page.keyboard.type('7')
    expect(await salary.inputValue()).toBe('7')
  })
})

test('a phone number keeps its country code where no country can be chosen', async () => {
  const page = await app.enter('grace', { path: staff })
  await input(page, 'Mobile').fill('')
  await input(page, 'Mobile').pressSequentially('+65 9123 4567')
  const sent = page.waitForRequest((request) => request.method() === 'PUT')
  await top(page).getByRole('button', { name: 'Save' }).click()
  // The spaces are gone and the +65 remains. Equality also demands that no untouched field is sent
  // along.
  expect((await sent).postDataJSON().fields).toEqual({ 'staff-phone': '+6591234567' })
  await page.getByText('Update Successful').waitFor()
})

test('what is changed after a lost answer reaches the record that is already there', async () => {
  const page = await app.enter('grace', { path: newCustomer })
  await input(page, 'Customer').fill('Toko Satu')
  await page.route(
    '**/customers/records',
    async (route) => {
      // The platform does create the customer, but the page sees a failed request. This happens
      // once, so the second attempt gets its answer.
      await route.fetch()
      await route.abort()
    },
    { times: 1 },
  )
  const lost = page.waitForEvent('requestfailed')
  await sure(page)
  await lost
  await input(page, 'Customer').fill('Toko Dua')
  await sure(page)
  await page.getByText('Created successfully').waitFor()
  await page.goto(
    `${app.address}/m/pages/worksheets/worksheet-table/index?appId=orders&worksheetId=customers`,
  )
  await top(page).getByRole('button', { name: 'Toko Dua' }).waitFor()
})

test('rich text stays in its box', async () => {
  const page = await app.enter('grace')
  const evil = `<dialog open>False sign-in</dialog><div popover style="display: block; position: fixed; inset: 0">Over all</div>`
  // Set before the record is opened, so that the form's first load already brings this text.
  await page.route('**/staff/records/staff-1*', async (route) => {
    const response = await route.fetch()
    const body = await response.json()
    body.data.fields['staff-about'] = evil
    await route.fulfill({ response, json: body })
  })
  await page.goto(app.address + staff)
  const text = top(page).getByText('Over all')
  await text.waitFor()
  // The text itself is kept, but without the popover and without the fixed position that would lay
  // it over the whole page.
  expect(await text.evaluate((element) => [getComputedStyle(element).position, element.outerHTML])).toEqual([
    'static',
    expect.not.stringContaining('popover'),
  ])
  expect(await page.locator('dialog').count()).toBe(0)
})
