/*
 * Walks through forms reached by other ways than the worksheet: shared links opened without
 * signing in, and an approval from the to-do list. They run on the workshop's data instead of the
 * demo's, and fields are found by their id. A row is saved into its form first, and goes out when
 * the form is submitted or passed.
 */
import type { Page } from 'playwright-core'
import { test } from 'vitest'
import { seedWorkshop } from '../server/testWorkshop.ts'
import { button, top, useApp } from './support.ts'

const app = useApp(seedWorkshop)

const field = (page: Page, id: string) => top(page).locator(`[data-field="${id}"]`)

test('a visitor adds a row with a link to a form', async () => {
  const page = await app.open('/m/pages/share/form/index?shareId=form')
  await field(page, 'jobs-name').getByRole('textbox').fill('Mend my bike')
  await button(page, 'new data').click()
  await field(page, 'items-name').getByRole('textbox').fill('Item 1')
  // The name Item 1 is refused as a repetition, so the row needs another before it can be saved.
  await field(page, 'items-name').getByText('no repetition allowed').waitFor()
  await field(page, 'items-name').getByRole('textbox').fill('Front wheel')
  await field(page, 'items-part').getByRole('button').click()
  await page.getByRole('dialog').getByText('Wheel').click()
  await button(page, 'Sure').click()
  await button(page, 'Save').click()
  // The form is on top again once it shows the row, so the next Sure submits it.
  await field(page, 'jobs-items').getByText('Front wheel').waitFor()
  await button(page, 'Sure').click()
  await page.getByText('Submit Success').waitFor()
})

test('a visitor signs by keyboard', async () => {
  const page = await app.open('/m/pages/share/form/index?shareId=visit')
  await field(page, 'visits-signature').getByRole('button').press('Enter')
  await button(page, 'Sign with my name').press('Enter')
  // These keys go to whatever has the focus, so the box for the name has to take it without being
  // tapped.
  await page.keyboard.type('Ada Lovelace')
  await page.keyboard.press('Enter')
  await button(page, 'Sure').press('Enter')
  await field(page, 'visits-signature').getByRole('img').waitFor()
})

test('a handler changes rows of a worksheet that their role doesn’t see, and finds what others have changed', async () => {
  const place = 'appId=workshop&worksheetId=jobs&viewId=jobs-view-1&recordId=jobs-1'
  const grace = await app.enter('grace', { path: `/m/pages/worksheets/worksheet-form/index?${place}` })
  const page = await app.enter('priya', { path: '/m/pages/approval-processes/index?type=todo' })
  await page.getByText('Job 1').click()
  // Priya has the job and its row open before Grace renames it, so her copy is out of date when
  // she passes it.
  await field(page, 'jobs-items').getByText('Item 1').click()
  await field(grace, 'jobs-name').getByRole('textbox').fill('Job one')
  await button(grace, 'Save').click()
  await grace.getByText('Update Successful').waitFor()

  await field(page, 'items-cost').getByRole('textbox').fill('33')
  await button(page, 'Save').click()
  await field(page, 'jobs-items').getByText('33').waitFor()
  await button(page, 'Pass').click()
  // The first Pass doesn't finish the step but brings up the new name. Only the second leads on to
  // the confirmation.
  await top(page).getByRole('heading', { name: 'Job one' }).waitFor()
  await button(page, 'Pass').click()
  await button(page, 'Sure').click()
  await page.waitForURL(/type=todo/)

  // Grace's reload shows that Priya's cost was stored and not just displayed.
  await grace.reload()
  await field(grace, 'jobs-items').getByText('33').waitFor()
})
