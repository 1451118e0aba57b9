/*
 * Checks fields that fill themselves from others: by looking up a customer, by copying text, or
 * from the place of the phone. Two worksheets are seeded for this, where a name typed into Who
 * leads to a contact, a rating and rows, and the contact leads on to a greeting. The tests hold or
 * cut the lookup requests to choose the moment at which answers meet typing, saving or a reload.
 * What was typed, changed or deleted by hand must win over what is found.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import type { FilterCondition } from '../src/core/conditions/types.ts'
import type { Component } from '../src/core/fields/types.ts'
import { compare, rowIdOf, seedWorksheet } from '../server/demo/applications/worksheet.ts'
import { seedDemo } from '../server/demo/seed.ts'
import { button, top, useApp } from './support.ts'

/** Looked up by the customer's name. */
function ofCustomer(name: string, mappers?: object[]): Pick<Component, 'defaultValue'> {
  // The condition compares the customer's name with whatever stands in Who at that time, not with
  // a fixed text.
  const value = { type: 'CUSTOM' as const, custom: '<deals-who>' }
  const conditions: FilterCondition[] = [
    { ...compare('customers-name', 'EQUAL', ''), componentType: 'TEXT', value },
  ]
  // One field of the customer found is taken over: 'contact' reads customers-contact. Mappers are
  // passed for the rows only, and say which field of a row is filled from which field of the
  // customer.
  const dynamic = {
    targetWorksheetId: 'customers',
    targetComponentId: `customers-${name}`,
    conditions,
    mappers,
  }
  return { defaultValue: { type: 'DYNAMIC', extra: [{ componentId: 'deals-who' }], dynamic } }
}

/**
 * Names in angle brackets are replaced by values: 'Dear <deals-contact>' turns into 'Dear Tom
 * Baker' once the contact is known.
 */
const copyOf = (custom: string): Pick<Component, 'defaultValue'> => ({
  defaultValue: { type: 'CUSTOM', custom, extra: [] },
})

const app = useApp((platform) => {
  // The demo data comes first, as the deals look into its customers and are placed among its
  // orders.
  seedDemo(platform)
  // Each row that is looked up gets the customer's contact as its Item, which is why the tests
  // recognise such a row by 'Tom Baker'.
  const who = { sourceComponentId: 'dealLines-item', targetComponentId: 'customers-contact' }
  seedWorksheet(platform, 'orders', 90, {
    id: 'dealLines',
    name: 'Deal lines',
    icon: 'hezi',
    fields: {
      item: { type: 'TEXT', name: 'Item', titleFlag: true },
      spot: { type: 'LOCATION', name: 'Spot' },
    },
    records: [{ item: 'Old line' }, { item: 'Old line' }],
  })
  // Greeting depends on Contact, which depends on Who, so one change runs through two steps. Terms
  // reaches through the chosen Customer to that customer's credit limit. The stored records hold
  // 'Old' values that no lookup gave, so a test can see when a lookup has replaced them.
  seedWorksheet(platform, 'orders', 91, {
    id: 'deals',
    name: 'Deals',
    icon: 'hezi',
    section: 'orders-main',
    fields: {
      who: { type: 'TEXT', name: 'Who', titleFlag: true },
      contact: { type: 'TEXT', name: 'Contact', ...ofCustomer('contact') },
      greeting: { type: 'TEXT', name: 'Greeting', ...copyOf('Dear <deals-contact>') },
      stars: { type: 'RATE', name: 'Stars', extra: { star: 5 }, ...ofCustomer('rating') },
      lines: {
        type: 'SUBFORM',
        name: 'Lines',
        referenceWorksheetId: 'dealLines',
        referenceShowComponentIds: ['dealLines-item', 'dealLines-spot'],
        ...ofCustomer('name', [who]),
      },
      place: { type: 'LOCATION', name: 'Place' },
      address: { type: 'TEXT', name: 'Address', ...copyOf('<deals-place>') },
      label: { type: 'TEXT', name: 'Label', ...copyOf('At <deals-place>') },
      customer: {
        type: 'REFERENCE_RECORD',
        name: 'Customer',
        referenceWorksheetId: 'customers',
        referenceRecordType: 'SINGLE',
        extra: { present: 'DROPDOWN' },
      },
      terms: {
        type: 'TEXT',
        name: 'Terms',
        required: true,
        ...copyOf('Up to <customers-creditLimit~deals-customer>'),
      },
    },
    records: [1, 2].map((number) => ({
      who: 'Blue Anchor Café',
      contact: 'Old',
      greeting: 'Dear Old',
      terms: 'Cash',
      lines: [rowIdOf('dealLines', number)],
    })),
  })
  // Sellers may not read the credit limit, although Terms is made from it. The last test depends
  // on this.
  const rights = { customers: { fields: { 'customers-creditLimit': { read: false } } } }
  platform.db.update('roles', 'seller', { rights: JSON.stringify(rights) })
  const settings = JSON.stringify({ title: 'Deal with us', submitType: 'UNLIMITED' })
  platform.db.insert('publicForms', {
    id: 'deal',
    shareId: 'deal',
    worksheetId: 'deals',
    releasedBy: 'grace',
    settings,
  })
})

const create = '/m/pages/worksheets/worksheet-form/create?appId=orders&worksheetId=deals'
const record = (id: string) =>
  `/m/pages/worksheets/worksheet-form/index?appId=orders&worksheetId=deals&recordId=${id}`
const publicForm = '/m/pages/share/form/index?shareId=deal'

const input = (page: Page, name: string) => top(page).getByLabel(name, { exact: true })
const valueOf = (page: Page, name: string) => input(page, name).inputValue()
/**
 * The stars are buttons named '1 class', '2 class' and so on.
 */
const star = (page: Page, number: number) => button(page, `${number} class`)
const lines = (page: Page) => top(page).getByRole('row')
const isLookup = (url: URL) => url.pathname.endsWith('/customers/records')
const isMap = (url: URL) => url.pathname.includes('/geocode/')

/** Answers wait until they are let in. */
async function hold(page: Page, isHeld: (url: URL) => boolean) {
  let letIn = () => {}
  // The executor runs at once, so letIn is already the real resolver when it is returned. All held
  // requests wait for the same promise, and once it is resolved, later ones pass without waiting.
  const open = new Promise<void>((resolve) => (letIn = resolve))
  await page.route(isHeld, async (route) => {
    await open
    await route.continue()
  })
  return letIn
}

test.each([
  ['a new record', () => app.enter('grace')],
  ['a public form', () => app.open()],
])('what is typed into %s stays, whatever it still finds out', async (place, enter) => {
  const page = await enter()
  // The hold is set before the page opens, because a new record asks for its place without being
  // told to.
  const answer = await hold(page, (url) => isMap(url) || isLookup(url))
  await page.goto(app.address + (place === 'a new record' ? create : publicForm))
  await input(page, 'Address').fill('Pier 7')
  const asked = page.waitForRequest((request) => isLookup(new URL(request.url())))
  await input(page, 'Who').fill('Zephyr Sailing')
  // Greeting and the stars are changed after the lookup was sent, so its answer is older than what
  // the user did.
  await asked
  await input(page, 'Greeting').fill('Hello')
  await star(page, 2).click()
  answer()

  // Contact, Label and the new row show that the held answers have arrived and been used. Only
  // then does it mean something that the typed values are still there.
  await expect.poll(() => valueOf(page, 'Contact')).toBe('Tom Baker')
  await expect.poll(() => valueOf(page, 'Label')).toMatch(/^At ./)
  await lines(page).filter({ hasText: 'Tom Baker' }).waitFor()
  expect([await valueOf(page, 'Address'), await valueOf(page, 'Greeting')]).toEqual(['Pier 7', 'Hello'])
  expect(await star(page, 2).getAttribute('aria-pressed')).toBe('true')
  // The second star is pressed and the third isn't, so the rating is still two and not the
  // customer's.
  expect(await star(page, 3).getAttribute('aria-pressed')).toBe('false')
})

test('whoever goes back from an untouched new record isn’t asked about what the phone has found', async () => {
  const page = await app.enter('grace')
  await page.goto(app.address + create)
  // Once Address has text, the phone has changed the form by itself, which must not count as
  // something the user would lose.
  await expect.poll(() => valueOf(page, 'Address')).not.toBe('')
  await button(page, 'Back').click()
  await page.waitForURL((url) => !url.pathname.includes('create'))
})

test('a place that was taken away isn’t looked for again, neither in a row nor after the phone has dropped the window', async () => {
  const page = await app.enter('grace', { path: create })
  // The browser may ask before it leaves a form with changes. Accepting lets the reload go ahead.
  page.on('dialog', (question) => question.accept())
  await button(page, 'Clear Place').click()
  await button(page, 'new data').click()
  await input(page, 'Item').fill('Rope')
  await button(page, 'Clear Spot').click()
  await button(page, 'Save').click()
  await lines(page).getByText('Rope').waitFor()
  // If it were, what is said to whoever refuses would lie over the page.
  await page.addInitScript(() => {
    // Code 1 is the refusal of permission. The replacement takes effect from the next load on,
    // before the scripts of the page run.
    navigator.geolocation.getCurrentPosition = (_, refuse) => refuse?.({ code: 1 } as never)
  })
  await page.reload()
  await lines(page).getByText('Rope').click()
  await input(page, 'Item').fill('Long rope')
  await button(page, 'Save').click()
  // A click waits until nothing covers its target, so this one fails if a message about the
  // refused place lies over the rows.
  await lines(page).getByText('Long rope').click()
})

test('a row that was looked up stays one row when it is changed, and is gone when it is deleted', async () => {
  const page = await app.enter('grace', { path: record('deals-1') })
  const save = async () => {
    await button(page, 'Save').click()
    await page.getByText('Update Successful').waitFor()
    await page.reload()
    await input(page, 'Who').waitFor()
  }
  // The first row is the header and is left out.
  const rows = async () => (await lines(page).allInnerTexts()).slice(1)
  // The stored row must be on the page before Who changes, so that the lookup has something to
  // replace.
  await lines(page).filter({ hasText: 'Old line' }).waitFor()
  await input(page, 'Who').fill('Zephyr Sailing')
  await lines(page).filter({ hasText: 'Tom Baker' }).click()
  await input(page, 'Item').fill('Sails')
  await button(page, 'Save').click()
  // The changed row stands alone: it hasn't been added beside the one that was looked up. After
  // saving and loading again, that must still hold.
  await expect.poll(rows).toEqual(['Sails'])
  await save()
  await expect.poll(rows).toEqual(['Sails'])

  await input(page, 'Who').fill('Studio Nine')
  // Neither the header, which contains Item, nor the old row matches. The click thus waits until
  // the row of the new customer has taken the place of 'Sails'.
  await lines(page)
    .filter({ hasNotText: /Sails|Item/ })
    .click()
  await button(page, 'Delete').click()
  await expect.poll(rows).toEqual([])
  await save()
  // An empty list after the reload shows that the deleted row isn't looked up once more.
  await expect.poll(rows).toEqual([])
})

test('a row that is being written stays, though the phone drops the window while rows are looked up', async () => {
  const page = await app.enter('grace', { path: create })
  page.on('dialog', (question) => question.accept())
  const answer = await hold(page, isLookup)
  const asked = page.waitForRequest((request) => isLookup(new URL(request.url())))
  await input(page, 'Who').fill('Studio Nine')
  // The lookup is on its way when the row is begun, so its answer would replace the rows if
  // nothing held it back.
  await asked
  await button(page, 'new data').click()
  await input(page, 'Item').fill('Half a row')
  await page.reload()
  // The route outlives the reload, so lookups are still held while the draft comes back.
  await lines(page).filter({ hasText: 'Half a row' }).waitFor()
  answer()
  // The contact shows that the answer has been taken in, while the unfinished row must have been
  // spared. Sure then refuses and points to that row.
  await expect.poll(() => valueOf(page, 'Contact')).toBe('Emily Clark')
  await button(page, 'Sure').click()
  await top(page).getByText('Open the row that you were filling in').waitFor()
})

test('a record is never saved with the new name and the old data', async () => {
  const page = await app.enter('grace', { path: record('deals-2') })
  // Each call starts a new wait, so it has to be made before the step that causes the failure.
  const failed = () => page.waitForEvent('requestfailed', (request) => isLookup(new URL(request.url())))
  await page.route(isLookup, (route) => route.abort())
  const first = failed()
  await input(page, 'Who').fill('Zephyr Sailing')
  await first
  const saves: string[] = []
  page.on('request', (request) => void (request.method() === 'PUT' && saves.push(request.url())))
  const second = failed()
  await button(page, 'Save').click()
  // Saving asks for the customer again, since the first attempt failed. When that fails too, an
  // error is shown and no PUT may have been sent.
  await second
  await page.getByText('Service error, please try again').first().waitFor()
  expect(saves).toEqual([])

  await page.unroute(isLookup)
  await button(page, 'Save').click()
  await page.getByText('Update Successful').waitFor()
  await page.reload()
  await lines(page).filter({ hasText: 'Tom Baker' }).waitFor()
  // The greeting was finished before the save: the lookup gave the contact, and the contact gave
  // the greeting. One PUT in all carried the name and everything that follows from it.
  expect(await valueOf(page, 'Greeting')).toBe('Dear Tom Baker')
  expect(saves).toHaveLength(1)
})

test('what a new record says of something that its author isn’t shown is there once it is saved', async () => {
  const page = await app.enter('priya', { path: create })
  await input(page, 'Who').fill('Nobody')
  await top(page).locator('[data-field="deals-customer"]').getByRole('button').click()
  await page.getByRole('button', { name: 'Zephyr Sailing' }).click()
  await button(page, 'Sure').click()
  // The drawer must be gone first, because the next Sure is meant for the form itself.
  await page.getByRole('dialog').waitFor({ state: 'detached' })
  const created = page.waitForResponse((response) => response.url().endsWith('/deals/records'))
  await button(page, 'Sure').click()
  const { id } = (await (await created).json()).data
  await page.goto(app.address + record(id))
  // The author can't read the limit, so the page couldn't have put it into Terms while the form
  // was filled in. The number appears when the saved record is opened.
  await expect.poll(() => valueOf(page, 'Terms')).toMatch(/^Up to \d+$/)
})
