/*
 * Checks the figures that charts and custom pages show, both as drawn text and as the description
 * read aloud. The first test opens the report of the orders, the second a page made of several
 * blocks. Both also meet a block that can't be shown and expect a message in its place, while the
 * others go on working.
 */
import { expect, test } from 'vitest'
import { button, top, useApp } from './support.ts'

const app = useApp()

test('a worksheet’s statistics are drawn and tell their figures', async () => {
  const page = await app.enter('grace', {
    path: '/m/pages/worksheets/worksheet-table/index?appId=orders&worksheetId=orders',
  })
  await top(page).getByRole('article').first().waitFor()
  await page.getByRole('button', { name: 'Report', exact: true }).click()

  const people = top(page).getByRole('img', { name: 'Sales by person' })
  await people.getByText('Grace Chan').first().waitFor()
  await people.getByText('HK$461,745').waitFor()
  // Whoever hears the page is told the figures, too.
  expect(await people.getAttribute('aria-description')).toContain('Grace Chan: Sales 461745;')

  // A tap on the right half of the ring tells more of it.
  const { width, height } = (await people.boundingBox())!
  // The distance from the middle goes by the height, so a wide chart doesn't move the tap off the
  // ring: at 400 by 200 it lands at 240, 100.
  await people.click({ position: { x: width / 2 + height / 5, y: height / 2 } })
  await people.getByText(/Grace Chan\s+461745 \(55/).waitFor()

  // Its field was deleted.
  const broken = top(page).locator('.app-chart', { hasText: 'Orders by sales channel' })
  await broken.getByText('Unable to form chart').waitFor()
})

test('a custom page shows its blocks, each list with the records of its own view', async () => {
  const page = await app.enter('grace', { path: '/m/pages/worksheets/index?appId=invoices' })
  await top(page).getByRole('button', { name: 'Sales at a glance' }).click()
  // The figure, the chart and the message are awaited first, so the count of 0 below is taken from
  // a page that has its blocks.
  await top(page).getByText('HK$709,903.68').waitFor()
  await top(page).getByRole('img', { name: 'Orders by status' }).getByText('已打包').waitFor()
  await top(page).getByText('View has no permission or has been deleted.').waitFor()
  expect(await top(page).getByText('Not ready yet').count()).toBe(0)

  // Finds a block by a text in it and gives only the records of that block, since several lists
  // share the page.
  const list = (name: string) => top(page).locator('.view-records', { hasText: name }).getByRole('article')
  await expect.poll(() => list('Best first').first().innerText()).toContain('Yau Ma Tei')
  await list('My customers').first().scrollIntoViewIfNeeded()
  const mine = list('My customers').first()
  // The name is read before the tap, to tell that the record which opens is the one that was
  // tapped.
  const name = await mine.locator('strong').innerText()
  await mine.getByRole('button').click()
  await expect.poll(() => top(page).innerText()).toContain(name)

  // What is changed there shows on the way back.
  await top(page).getByLabel('Customer', { exact: true }).fill('Renamed & Sons')
  await button(page, 'Save').click()
  await button(page, 'Back').click()
  await list('My customers').getByText('Renamed & Sons').first().waitFor()
})
