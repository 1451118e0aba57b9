/*
 * Fills in forms as a person would and checks both what the fields show and what is sent to the
 * server. Most tests open an empty form with openForm and reach its fields through the small
 * helpers below; submit sends it off and returns the fields of the request. The date tests set the
 * clock of the page, so that the drawers open on a known day. The last test works on a record that
 * exists already.
 */
import type { Page } from 'playwright-core'
import { describe, expect, test } from 'vitest'
import { top, useApp } from './support.ts'

const app = useApp()

/** The form of a new record, on Grace's phone. */
function openForm(application: string, worksheet: string): Promise<Page> {
  const query = `appId=${application}&worksheetId=${worksheet}`
  return app.enter('grace', { path: `/m/pages/worksheets/worksheet-form/create?${query}` })
}

const input = (page: Page, name: string) => top(page).getByLabel(name, { exact: true })
/**
 * The name of such a button is the field's name, a space and its value, as in "From 2024-01-31".
 * Hence only the beginning is compared.
 */
const row = (page: Page, name: string) => top(page).getByRole('button', { name: new RegExp(`^${name} `) })
const drawer = (page: Page) => page.getByRole('dialog')
const sure = (page: Page) => drawer(page).getByRole('button', { name: 'Sure' }).click()

/** Sends the form off and gives what the server got. */
async function submit(page: Page) {
  // The wait starts before the tap, or a quick request could be gone before anyone listens.
  const sent = page.waitForRequest(
    (request) => request.method() === 'POST' && request.url().endsWith('/records'),
  )
  await top(page).getByRole('main').getByRole('button', { name: 'Sure' }).click()
  return (await sent).postDataJSON().fields
}

describe('a phone number', () => {
  test('changes its country and keeps its digits; emptied, it is empty', async () => {
    const page = await openForm('orders', 'customers')
    const country = top(page).getByRole('button', { name: /^Mobile phone number attribution/ })
    // Typed with a leading 0 and spaces. With Indonesia chosen, the field holds 8123456789 and the
    // server gets +628123456789.
    await input(page, 'Mobile').fill('0812 3456 789')
    await country.click()
    await top(page).getByText('my favorite').waitFor()
    // Jumps to the countries with this letter, so that Indonesia is in the list to be tapped.
    await top(page).getByRole('button', { name: 'I', exact: true }).click()
    // A country may be listed twice, as among the favourites, so the last one is taken.
    await top(page)
      .getByRole('button', { name: /^Indonesia/ })
      .last()
      .click()
    await top(page).getByRole('button', { name: '+62' }).waitFor()
    expect(await input(page, 'Mobile').inputValue()).toBe('8123456789')

    await input(page, 'Customer').fill('Toko Melati')
    expect(await submit(page)).toMatchObject({ 'customers-phone': '+628123456789' })
    await top(page).getByRole('button', { name: 'Toko Melati' }).click()
    await top(page).getByRole('button', { name: '+62' }).waitFor()
    await input(page, 'Mobile').press('Control+A')
    await input(page, 'Mobile').press('Delete')
    const sent = page.waitForRequest((request) => request.method() === 'PUT')
    await top(page).getByRole('button', { name: 'Save' }).click()
    // toEqual allows no other field, so only what changed is sent. The number is an empty text and
    // not a lone +62.
    expect((await sent).postDataJSON().fields).toEqual({ 'customers-phone': '' })
  })

  test('brings its country, also when it is typed', async () => {
    const page = await openForm('orders', 'customers')
    // Key by key, since the dial code has to be noticed while the number is still growing. It then
    // moves from the field to the button.
    await input(page, 'Mobile').pressSequentially('+44 7911 123456')
    await top(page).getByRole('button', { name: '+44' }).waitFor()
    expect(await input(page, 'Mobile').inputValue()).toBe('7911123456')
  })

  test('signs in with another dial code, and what was typed stays', async () => {
    const page = await app.open()
    await page.getByPlaceholder('Email').fill('61234501')
    const dialCode = page.getByRole('button', { name: '+852' })
    // Measured before the tap, because the list of countries will cover this place.
    const { x, y, width, height } = (await dialCode.boundingBox())!
    await page.clock.install()
    // The clock is stopped at a moment ahead of the present, since it can't be set back. For the
    // page, no time passes between the two taps, however slow the test is.
    await page.clock.pauseAt(Date.now() + 10_000)
    await dialCode.click()
    await top(page)
      .getByRole('button', { name: /^Singapore/ })
      .waitFor()
    // The second half of a double tap chooses nothing.
    await page.mouse.click(x + width / 2, y + height / 2)
    // With time running again, a tap on a country counts.
    await page.clock.resume()
    await top(page)
      .getByRole('button', { name: /^Singapore/ })
      .click()
    await page.getByRole('button', { name: '+65' }).waitFor()
    expect(await page.getByPlaceholder('Email').inputValue()).toBe('61234501')
  })
})

describe('options', () => {
  test('can be added by typing, and are there afterwards', async () => {
    const page = await openForm('orders', 'customers')
    await input(page, 'Customer').fill('Fleur')
    await row(page, 'Kind').click()
    await drawer(page).getByRole('button', { name: 'Search' }).click()
    await drawer(page).getByRole('searchbox').fill('Florist')
    await drawer(page).getByRole('button', { name: "Add new options 'Florist'" }).click()
    await top(page).getByRole('button', { name: 'Kind Florist' }).waitFor()
    // A new option is sent as an object with its value, where one that exists is sent as a plain
    // text, like 'en' in the next test.
    expect(await submit(page)).toMatchObject({ 'customers-category': [{ value: 'Florist' }] })

    // Opens the saved record, to see that the new option came back from the server.
    await top(page).getByRole('button', { name: 'Fleur' }).click()
    await top(page).getByRole('button', { name: 'Kind Florist' }).waitFor()
  })

  test('"other" takes the words of the user, colons included', async () => {
    const page = await openForm('leave', 'staff')
    await input(page, 'Name').fill('Mei Wong')
    const languages = top(page).getByRole('group', { name: 'Languages' })
    await languages.getByRole('checkbox', { name: 'Other' }).check()
    await input(page, 'Languages Other').fill('Cantonese: native')
    // Another box is ticked after the words were typed, which must not lose them. Although it was
    // ticked later, English comes first in what is sent.
    await languages.getByRole('checkbox', { name: 'English' }).check()
    expect(await input(page, 'Languages Other').inputValue()).toBe('Cantonese: native')
    expect(await submit(page)).toMatchObject({ 'staff-languages': ['en', 'other:Cantonese: native'] })
  })
})

test('a number is rounded when its field is left, and looking at it changes nothing', async () => {
  const page = await openForm('leave', 'staff')
  const salary = input(page, 'Monthly salary')
  // The comma is taken as a decimal point. Left, the field shows 1234.50; entered again, 1234.5;
  // and leaving it without a change gives 1234.50 once more.
  await salary.pressSequentially('1234,5')
  await input(page, 'Name').focus()
  await expect.poll(() => salary.inputValue()).toBe('1234.50')
  await salary.focus()
  await expect.poll(() => salary.inputValue()).toBe('1234.5')
  await input(page, 'Name').focus()
  await expect.poll(() => salary.inputValue()).toBe('1234.50')
})

test('a day before its limit is refused, and the drawer stays for another one', async () => {
  const page = await openForm('leave', 'requests')
  // This is noon on the 31st in Hong Kong, so the drawer opens on the last day of January in a
  // leap year.
  await page.clock.setFixedTime('2024-01-31T04:00:00Z')
  // A number can stand in more than one wheel. The days are the last wheel, so the last match is a
  // day; the month below is taken with first() instead.
  const pick = (day: string) => drawer(page).getByText(day, { exact: true }).last().click()
  await row(page, 'From').click()
  await sure(page)
  await top(page).getByRole('button', { name: 'From 2024-01-31' }).waitFor()

  await row(page, 'Until').click()
  // The 30th is a day before the start on the 31st. The message appears and the drawer stays open,
  // so the test goes on in it.
  await pick('30')
  await sure(page)
  await page.getByText('Greater Than Start Time：2024-01-31').waitFor()
  // February has no 31st.
  await pick('31')
  // Turning to February while the 31st is chosen brings the day down to the 29th, the last one in
  // 2024, and that is after the start.
  await drawer(page).getByText('02', { exact: true }).first().click()
  await sure(page)
  await top(page).getByRole('button', { name: 'Until 2024-02-29' }).waitFor()
})

test('a wheel comes back to the day that it held, when that is tapped while it still turns', async () => {
  const page = await openForm('leave', 'requests')
  await page.clock.setFixedTime('2024-01-31T04:00:00Z')
  await row(page, 'From').click()
  await drawer(page)
    .getByRole('spinbutton', { name: 'Day' })
    .evaluate((days) => {
      // Both steps run in one go within the page, so the tap on the 31st comes before the wheel
      // has settled on the 1st. With a call for each, it could come to rest in between.
      days.scrollTop = 0
      ;(days.lastElementChild as HTMLElement).click()
    })
  await sure(page)
  await top(page).getByRole('button', { name: 'From 2024-01-31' }).waitFor()
})

test('the page keeps its place while somebody goes on writing a long text', async () => {
  const record = 'appId=orders&worksheetId=customers&recordId=customers-5'
  const page = await app.enter('grace', { path: `/m/pages/worksheets/worksheet-form/index?${record}` })
  const notes = input(page, 'Notes')
  // Forty lines make the field taller than the screen, so its end and its top aren't in sight
  // together.
  await notes.fill('One more line\n'.repeat(40))
  await notes.press('Control+End')
  await top(page)
    .getByRole('main')
    .evaluate((main) => main.scrollTo(0, main.scrollHeight))
  // Measured from the top of the window, so any scrolling of the page would change it. The two
  // values must be equal to the pixel.
  const placeOf = async () => (await notes.boundingBox())!.y
  const before = await placeOf()
  await page.keyboard.type('The last one')
  expect(await notes.inputValue()).toMatch(/one$/)
  expect(await placeOf()).toBe(before)
})
