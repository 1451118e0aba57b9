/*
 * Fills in the delivery rounds of the demo app: places, regions, people and, above all,
 * instructions in rich text. Tests start from a new round or a stored one, reach a field by its
 * data-field id and choose in the drawer or write in the text's own page. That page has a Save of
 * its own, which hands the text back to the record; the record's Save then sends it to the server,
 * where save() catches the fields.
 */
import type { Page } from 'playwright-core'
import { describe, expect, test } from 'vitest'
import type { PersonId } from '../server/demo/people.ts'
import { button, top, useApp } from './support.ts'

const app = useApp()
const form = '/m/pages/worksheets/worksheet-form'

const newRound = () => app.enter('grace', { path: `${form}/create?appId=orders&worksheetId=deliveries` })
const openRound = (number: number, person: PersonId = 'grace') =>
  app.enter(person, {
    path: `${form}/index?appId=orders&worksheetId=deliveries&recordId=deliveries-${number}`,
  })

const field = (page: Page, id: string) => top(page).locator(`[data-field="deliveries-${id}"]`)
const drawer = (page: Page) => page.getByRole('dialog')
const writer = (page: Page) => top(page).getByRole('textbox', { name: 'Instructions' })

/** What the server gets when the record is saved. */
async function save(page: Page, name: string) {
  const isWrite = (method: string) => method === 'POST' || method === 'PUT'
  // Waiting and clicking start together so that the request can't slip by. The address must end
  // with /records or /records/ and one id: /records/deliveries-1 counts, a deeper path or one with
  // a query doesn't. The method keeps out requests that only read.
  const [request] = await Promise.all([
    page.waitForRequest((sent) => isWrite(sent.method()) && /\/records(\/[^/]+)?$/.test(sent.url())),
    button(page, name).click(),
  ])
  return request.postDataJSON().fields
}

describe('a place', () => {
  test('of a new record is where the phone is, until another one is chosen by its name', async () => {
    const page = await newRound()
    await field(page, 'start').getByText('金鐘道93號').waitFor()
    await field(page, 'start').getByRole('button', { name: '金鐘道93號' }).click()
    await drawer(page).getByRole('searchbox').fill('star ferry')
    await drawer(page)
      .getByRole('button', { name: /^Star Ferry Pier/ })
      .click()
    await field(page, 'start').getByText('Star Ferry Pier').waitFor()
    await field(page, 'start').getByRole('button', { name: 'Clear Starts at' }).click()
    // Clearing has to leave the place empty; the phone's own position must not come back by
    // itself.
    await field(page, 'start').getByRole('button', { name: 'select location' }).waitFor()
  })

  test('can be chosen where the phone may not be found', async () => {
    const page = await newRound()
    await field(page, 'start').waitFor()
    // The script runs before the page's own on the next load, hence the reload. Code 1 is how
    // browsers say that permission was denied.
    await page.addInitScript(() => {
      navigator.geolocation.getCurrentPosition = (_, refuse) => refuse?.({ code: 1 } as never)
    })
    await page.reload()
    await page.getByText('Please enable location service').waitFor()
    await page.getByRole('alertdialog').getByRole('button').click()
    await field(page, 'start').getByRole('button', { name: 'select location' }).click()
    await drawer(page).getByRole('searchbox').fill('monas')
    await drawer(page)
      .getByRole('button', { name: /^Monas/ })
      .click()
    await field(page, 'start').getByText('Gambir').waitFor()
  })
})

test('a region is chosen level by level, people and departments with their drawers', async () => {
  const page = await openRound(1)
  const region = field(page, 'region').getByRole('button', { name: /^Region/ })
  const choose = (name: string) => drawer(page).getByRole('button', { name, exact: true }).click()
  await region.click()
  // Closes the drawer halfway. When it opens again, Shenzhen is looked for at once, without
  // choosing Guangdong a second time.
  for (const name of ['Guangdong', 'Close']) await choose(name)
  await region.click()
  for (const name of ['Shenzhen', 'Nanshan District']) await choose(name)
  await field(page, 'region').getByText('Guangdong/Shenzhen/Nanshan District').waitFor()
  // Whoever looks at the regions again and chooses none keeps theirs.
  await region.click()
  await drawer(page).getByRole('button', { name: 'Sure' }).click()

  await field(page, 'helpers')
    .getByRole('button', { name: /select/i })
    .click()
  await drawer(page).getByRole('searchbox').fill('Priya')
  await drawer(page).getByRole('checkbox', { name: 'Priya Shah' }).check()
  await drawer(page).getByRole('button', { name: /^Sure/ }).click()
  await field(page, 'team')
    .getByRole('button', { name: /^Delete/ })
    .click()

  // The object must match as a whole, so a field nobody touched would fail the test if it were
  // sent along. A team that was emptied is sent as an empty list, not left out.
  expect(await save(page, 'Save')).toEqual({
    'deliveries-region': expect.objectContaining({ code: '440305' }),
    'deliveries-helpers': ['priya'],
    'deliveries-team': [],
  })
})

describe('a rich text', () => {
  test('keeps what was made on a computer while it is written on, and takes pictures', async () => {
    const page = await openRound(1)
    await field(page, 'instructions').getByRole('button').click()
    await writer(page).getByText('Check the').waitFor()
    await button(page, 'Save').click()
    // Saving the text without having written anything must not count as a change, so the record
    // has no Save button to offer.
    expect(await top(page).getByRole('button', { name: 'Save' }).count()).toBe(0)

    await field(page, 'instructions').getByRole('button').click()
    await writer(page).getByText('带上发票').click()
    await writer(page).press('End')
    // Enter at the end of a ticked item begins a new one, which must not inherit the tick; the
    // expected markup below shows it without the class.
    await writer(page).press('Enter')
    await writer(page).pressSequentially('Bring ice')
    await writer(page).press('Control+End')
    await writer(page).press('Enter')
    await button(page, 'Bulleted list').click()
    await writer(page).pressSequentially('Lock the van')
    // Hands a picture to the text as a paste would: a file on the clipboard of a made-up event.
    await writer(page).evaluate((text) => {
      const clipboardData = new DataTransfer()
      clipboardData.items.add(new File(['lock'], 'lock.png', { type: 'image/png' }))
      text.dispatchEvent(new ClipboardEvent('paste', { clipboardData, cancelable: true }))
    })
    // The picture has its address on the server only after it was uploaded. Saving earlier would
    // not test what is kept in the end.
    await writer(page).locator('img[src*="/files/"]').waitFor()
    await button(page, 'Save').click()
    await field(page, 'instructions').getByRole('listitem').getByText('Lock the van').waitFor()

    const html = (await save(page, 'Save'))['deliveries-instructions']
    // Both spellings are the same colour, since e0 is 224 and 31 is 49; which one comes out
    // depends on how the style is written back.
    expect(html).toMatch(/<span style="color: ?(#e03131|rgb\(224, 49, 49\));?">Never<\/span>/)
    expect(html).toContain('<li class="ticked"><p>带上发票</p></li><li><p>Bring ice</p></li>')
    expect(html).toContain('9 m<sup>3</sup>')
    expect(html).toContain('<img src="data:image/svg+xml,')
    expect(html).toContain('<table border="1"><colgroup><col style="width: 70%;"><col></colgroup>')
    expect(html).toContain('<p class="indent"><iframe src="https://maps.example/round"')
    // The end of the text proves that the picture stands inside the new list item, and that no
    // empty paragraph was added behind the list.
    expect(html).toMatch(/<li><p>Lock the van<img [^>]*><\/p><\/li><\/ul>$/)
  })

  test('stands as it was dictated beside the keyboard of a phone held sideways', async () => {
    const page = await openRound(1)
    await field(page, 'instructions').getByRole('button').click()
    // Everything is selected, so the first words replace the old text. insertText brings them in
    // one piece without key presses, as dictation does, and the 160 pixels of height stand for
    // what a keyboard leaves.
    await writer(page).press('Control+A')
    await page.setViewportSize({ width: 640, height: 160 })
    for (const words of ['One', 'Two']) {
      await page.keyboard.insertText(words)
      await page.keyboard.press('Enter')
    }
    expect(await writer(page).innerText()).toMatch(/^One\s+Two\s+$/)
  })

  test('that ends with a table can be left without a question while nothing is written', async () => {
    const page = await openRound(1)
    // Lets the real server answer and exchanges just the instructions, so the rest of the record
    // stays as it is. The reload then fetches the record through this route.
    await page.route('**/records/deliveries-1*', async (route) => {
      const answer = await (await route.fetch()).json()
      answer.data.fields['deliveries-instructions'] = '<table><tbody><tr><td>Van</td></tr></tbody></table>'
      await route.fulfill({ json: answer })
    })
    await page.reload()
    await field(page, 'instructions').getByRole('button').click()
    // Puts the cursor into the table without writing. An editor may tidy up such a text by itself,
    // which must not be taken for a change: Back has to lead straight to the record.
    await writer(page).getByText('Van').click()
    await page.goBack()
    await field(page, 'instructions').getByText('Van').waitFor()
  })

  test('can be left before there is anything to write with', async () => {
    const page = await openRound(1)
    // The handler neither answers nor passes the request on, so the writer stays on its way for
    // the whole test.
    await page.route('**/TextWriter*', () => {})
    await field(page, 'instructions').getByRole('button').click()
    await button(page, 'Save').waitFor()
    await page.goBack()
    await field(page, 'instructions').waitFor()
  })

  test('that may only be read has nothing to write with', async () => {
    const page = await openRound(1, 'chikeung')
    await field(page, 'instructions').getByRole('button').click()
    // The text has to stand there first; before that, a page without buttons would prove nothing.
    await top(page).getByText('leave parcels in the rain').waitFor()
    expect(await top(page).getByRole('main').getByRole('button').count()).toBe(0)
  })
})
