/*
 * Opens worksheets from the home page as a user would and checks how values of many kinds are
 * shown, in the grid, in a record and on a card. openWorksheet leads to the list, and readFirstRow
 * gathers a whole row from a grid that draws only a part of itself. The other tests open
 * attachments and save a text made of markup.
 */
import type { Locator, Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { top, useApp } from './support.ts'

const app = useApp()

async function openWorksheet(application: string, worksheet: RegExp): Promise<Page> {
  const page = await app.enter('grace')
  await top(page).getByRole('button', { name: application }).first().click()
  await top(page).getByRole('button', { name: worksheet }).click()
  return page
}

/** The first record's values by column. The grid only draws what is in sight, so it is scrolled to its end. */
function readFirstRow(grid: Locator) {
  return grid.evaluate(async (element) => {
    const values: Record<string, string> = {}
    for (;;) {
      // The first callback runs before the next frame is drawn and the second one a frame later,
      // so the grid has had time to draw after a scroll.
      await new Promise((drawn) => requestAnimationFrame(() => requestAnimationFrame(drawn)))
      const [header = [], cells = []] = [...element.querySelectorAll('[role=row]')].map((row) =>
        [...row.children].map((cell) => cell as HTMLElement),
      )
      // The rows follow the header within a few frames.
      if (header.length !== cells.length) continue
      // Equal lengths aren't enough: while the row lags behind, it may have as many cells for
      // other columns. Values are taken only when the column numbers match one by one.
      if (header.some((name, index) => name.ariaColIndex !== cells[index]!.ariaColIndex)) continue
      // A column seen in two steps is written twice under the same name, which does no harm.
      header.forEach((name, index) => (values[name.innerText] = cells[index]!.innerText))
      // Positions can be fractions of a pixel, so one pixel short of the end counts as the end.
      if (element.scrollLeft + element.clientWidth >= element.scrollWidth - 1) return values
      // Half a width at a time, for example 195 of 390 pixels, so what is cut off at the edge
      // comes into sight with the next step.
      element.scrollBy(element.clientWidth / 2, 0)
    }
  })
}

test('the grid shows the values of all field types', async () => {
  const page = await openWorksheet('Leave requests', /Staff/)
  await top(page).getByRole('button', { name: 'Worksheet view' }).click()
  await top(page).getByRole('row', { name: /HT5/ }).waitFor()

  // Columns that aren't named here may hold anything. The yearly salary is thirteen times the
  // monthly one: 29,502 × 13 = 383,526.
  expect(await readFirstRow(top(page).getByRole('table'))).toMatchObject({
    File: 'HT5 · Priya Shah',
    'Staff no.': 'HT5',
    Account: 'Priya Shah',
    Department: 'Export',
    'Team roles': '',
    Birthday: '1992/01/31',
    'Starts at': '09:00',
    Contract: 'Permanent',
    Languages: 'English\nBahasa Indonesia\nCantonese opera',
    'Monthly salary': 'HK$ 29,502.00',
    'Yearly salary': 'HK$ 383,526.00',
    Content: '5 class',
    Mobile: '61234505',
    Region: '香港特别行政区/香港岛/中西区',
    Workplace: 'Harbour Trading 18 Des Voeux Road Central, Hong Kong',
    'Favourite customer': '深圳市南山区科技园华强电子有限公司',
    'Their kind': 'Retail',
    Equipment: '2 child table record',
    'Value of the equipment': 'HK$ 7,850',
    About: 'Priya Shah has been with us for years. 工作认真 👍',
    'Signed contract': '1 appendix',
  })
})

test('pictures and documents open in full, also when the viewer gets lost on its way, and Back leads to the record again', async () => {
  const page = await openWorksheet('Leave requests', /Staff/)
  await top(page).getByRole('button', { name: /HT5/ }).click()
  const record = top(page)
  const viewer = page.getByRole('dialog')

  // Only the first request for the viewer's script fails; the next one goes through. The picture
  // can thus appear only if the page asks again.
  await page.route(/\/PictureViewer-.*\.js$/, (route) => route.abort(), { times: 1 })
  const lost = page.waitForEvent('requestfailed')
  await record.getByRole('button', { name: 'parcel-5.svg', exact: true }).click()
  await lost
  await viewer.locator('img').waitFor()
  // Back closes the viewer and leaves the record open, which the next tap relies on.
  await page.goBack()
  await viewer.waitFor({ state: 'detached' })

  await record.getByRole('button', { name: /^Contract 2024.pdf/ }).click()
  // The document is shown in a frame of its own, so its content has to be looked up inside that
  // frame.
  const preview = viewer.locator('iframe')
  await preview.contentFrame().getByRole('img', { name: 'Supply contract' }).waitFor()
  await viewer.getByRole('button', { name: 'Close' }).click()
  await viewer.waitFor({ state: 'detached' })
  await record.getByText('Signed contract').waitFor()
})

test('a text that looks like HTML stays a text', async () => {
  const text = '<img src=x onerror=alert(1)>'
  const page = await openWorksheet('Orders', /Products/)
  const dialogs: string[] = []
  // With a listener of its own, the test has to close each dialog itself, or the page would stand
  // still. The messages are kept for the last line.
  page.on('dialog', (dialog) => {
    dialogs.push(dialog.message())
    void dialog.dismiss()
  })

  await top(page).getByRole('button', { name: 'Create' }).click()
  await top(page).getByLabel('Product').fill(text)
  await top(page).getByLabel('Price').fill('12')
  await top(page).getByRole('button', { name: 'Sure', exact: true }).click()

  const card = top(page).getByRole('button', { name: text })
  await card.waitFor()
  // The card shows the text in two places, and both must hold it letter by letter.
  expect(await card.getByText(text, { exact: true }).count()).toBe(2)
  await card.click()
  await top(page).getByRole('heading', { name: text }).waitFor()
  // Had the text been taken as markup on the card or in the record, the broken image would have
  // raised an alert by now.
  expect(dialogs).toEqual([])
})
