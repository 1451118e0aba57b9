/*
 * Checks an application's page: creating, moving, renaming, ordering, searching and deleting its
 * worksheets and sections, both for somebody who may change them and for a member who only reads.
 * Each test opens the application by way of the home page with openApplication and then works
 * through the helpers that controls binds to that page. Most results are judged by comparing the
 * whole list of entries, so a wrong place or a leftover shows as well as a missing name.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import type { PersonId } from '../server/demo/people.ts'
import { button, choices, top, useApp } from './support.ts'

const app = useApp()

async function openApplication(person: PersonId, name: string) {
  const page = await app.enter(person)
  await top(page).getByRole('tab', { name: 'All applications' }).click()
  // The name can stand on the page more than once, and Playwright refuses to click an ambiguous
  // locator, hence the last match.
  await top(page).getByRole('button', { name, exact: true }).last().click()
  await top(page).getByRole('heading', { name, exact: true }).waitFor()
  return page
}

/**
 * Locators are looked up anew at each use, so the helpers stay valid when the page moves on to a
 * worksheet and back.
 */
function controls(page: Page) {
  const screen = top(page)
  return {
    screen,
    tap: (name: string) => button(page, name).click(),
    /** Worksheets and sections, as the page lists them. */
    entries: () => screen.locator('.list').getByRole('button').allInnerTexts(),
    told: (message: string) => page.getByText(message, { exact: true }).waitFor(),
  }
}

test('a worksheet is created, moved with a new name and deleted', async () => {
  const page = await openApplication('grace', 'Orders')
  const { screen, tap, entries, told } = controls(page)
  const before = await entries()
  const firstSection = before.indexOf('Warehouse 仓库')

  await tap('Create')
  await tap('Create Section')
  await screen.getByPlaceholder('Please enter a group name').fill('Service')
  await tap('Sure')
  await screen.getByRole('button', { name: 'Service' }).waitFor()

  await tap('Create')
  await tap('Create Worksheets')
  await tap('Sure')
  await screen.getByRole('alert').getByText('Please enter a form name').waitFor()
  await screen.getByLabel('Form name').fill('Returns')
  await tap('Sure')
  await screen.getByRole('button', { name: 'Returns' }).waitFor()
  // A worksheet without a section goes in front of the first section, and a new section goes to
  // the end. With [A, B, Warehouse 仓库], firstSection is 2 and the result is [A, B, Returns,
  // Warehouse 仓库, Service]. toSpliced returns a copy, so `before` still serves the comparisons
  // below.
  expect(await entries()).toEqual([...before.toSpliced(firstSection, 0, 'Returns'), 'Service'])

  await tap('Returns')
  await tap('Setting')
  await tap('Worksheets Setting')
  await screen.getByLabel('Form name').fill('Returned goods')
  await tap('Select a group default group')
  await tap('Service')
  // The button's name is its label followed by the chosen value: first 'default group', now
  // 'Service'.
  await screen.getByRole('button', { name: 'Select a group Service' }).waitFor()
  await tap('Sure')
  await told('Update Successful')
  // Two steps: from the settings to the worksheet, and from there to the application.
  await page.goBack()
  await page.goBack()
  await screen.getByRole('button', { name: 'Returned goods' }).waitFor()
  // Moved behind its new section. Comparing the full list also shows that the worksheet is gone
  // from its former place and name.
  expect(await entries()).toEqual([...before, 'Service', 'Returned goods'])

  await tap('Returned goods')
  await tap('Setting')
  await tap('Worksheets Setting')
  await tap('Delete Worksheet')
  await tap('Sure')
  await told('Delete Successful')
  await screen.getByRole('heading', { name: 'Orders' }).waitFor()
  expect(await entries()).toEqual([...before, 'Service'])
  // Nothing leads back to the deleted worksheet.
  await page.goBack()
  await screen.getByRole('tablist').waitFor()
})

test('sections are renamed and ordered, and their worksheets, too', async () => {
  const page = await openApplication('grace', 'Leave requests')
  const { screen, tap, entries, told } = controls(page)
  const [first, second] = await entries()
  const settings = page.getByRole('dialog', { name: 'Application Settings' })

  await tap('More')
  await tap('Application Settings')
  for (const name of ['Forms', 'Lists']) {
    await tap('Create group')
    await screen.getByPlaceholder('Please enter a group name').fill(name)
    await tap('Sure')
    await settings.getByRole('button', { name, exact: true }).waitFor()
  }

  // The arrow key moves the first section one place down, behind the second.
  await screen.getByRole('button', { name: `Move to: ${first}` }).press('ArrowDown')
  await told('Move Successful')

  // A refused name stays where it was typed, and nowhere else.
  await page.route('**/sections/*', (route) => route.fulfill({ status: 500, json: {} }), { times: 1 })
  await tap('More: Forms')
  await tap('Modify group name')
  await screen.getByPlaceholder('Please enter a group name').fill('Papers')
  // The first 'Sure' meets the 500, and the list must go on showing 'Forms'. The second one sends
  // the text still standing in the field, and the list shows 'Papers'.
  for (const shown of ['Forms', 'Papers']) {
    await tap('Sure')
    await settings.getByRole('button', { name: shown, exact: true }).waitFor()
  }
  await told('Update Successful')

  await tap('More: Lists')
  await tap('Group Sort')
  await screen.getByRole('button', { name: 'Group Sort: Lists' }).press('ArrowUp')
  await told('Move Successful')
  await page.goBack()
  await tap('Cancel')
  // After a reload the order can only come from the server, not from what the page remembered.
  await page.reload()
  await screen.getByRole('button', { name: 'Lists' }).waitFor()
  // The first two have changed places by ArrowDown, and 'Lists', created after 'Forms', has moved
  // above it by ArrowUp. 'Forms' is now 'Papers'.
  expect(await entries()).toEqual([second, first, 'Lists', 'Papers'])
})

test('the search shows what fits the last text, and gives way to the sections', async () => {
  const page = await openApplication('grace', 'Orders')
  const { screen, entries } = controls(page)
  const search = screen.getByRole('searchbox')
  const sections = await entries()

  let answer = () => {}
  const held = new Promise<void>((resolve) => (answer = resolve))
  await page.route(/search=prod/, async (route) => {
    await held
    await route.continue()
  })
  const asked = page.waitForRequest(/search=prod/)
  await search.fill('prod')
  // The request for 'prod' has to be on its way before the text changes, or there would be no late
  // answer to test.
  await asked
  await search.fill('cust')
  await expect.poll(entries).toEqual(['Customers'])
  const late = page.waitForResponse(/search=prod/)
  answer()
  // Waits for the whole body, not only the headers, so that the old result has really arrived when
  // the list is checked again.
  await (await late).finished()
  expect(await entries()).toEqual(['Customers'])

  await search.fill('nothing like this')
  await screen.getByText('No Data').waitFor()
  await search.fill('')
  await search.press('Enter')
  await expect.poll(entries).toEqual(sections)
})

test('a member reads what the application is for, opens worksheets and changes nothing', async () => {
  const page = await openApplication('priya', 'Orders')
  const { screen, tap, entries } = controls(page)
  await screen
    .getByRole('dialog', { name: 'Application Description' })
    .getByText('Customers, quotes and orders in one place.')
    .waitFor()
  await tap('Confirm')
  // Keyboard and screen reader go on in the page that the dialog opened with.
  await expect.poll(() => page.evaluate(() => document.activeElement?.matches('h1, .page'))).toBe(true)
  expect(await entries()).not.toContain('Archive')
  expect(await screen.getByRole('button', { name: 'Create' }).count()).toBe(0)
  await tap('More')
  // The exact list proves that 'Application Settings', which Grace finds in the same menu, isn't
  // offered.
  expect(await choices(page)).toEqual(['Star', 'Cancel'])
  await tap('Cancel')
  await tap('Customers')
  await screen.getByRole('heading', { name: 'Customers' }).waitFor()
  await tap('Setting')
  // count() below doesn't wait, so the menu has to be open first; otherwise zero matches would
  // prove nothing.
  await screen.getByText('share Worksheets').waitFor()
  expect(await screen.getByText(/Copy|Worksheets ?Setting/).count()).toBe(0)
})

test('what a colleague has deleted is no longer listed once somebody has tapped it', async () => {
  // Both open the application before anything is deleted, so that Priya's list is out of date
  // afterwards.
  const [page, colleague] = [
    await openApplication('priya', 'Projects'),
    await openApplication('grace', 'Projects'),
  ]
  const { screen, tap } = controls(page)
  const { tap: tapOther, told } = controls(colleague)
  // The entry is still listed when it is tapped. The message comes first, and after the way back
  // the list has to be without it.
  const findGone = async (name: string) => {
    await tap(name)
    await screen.getByText('This no longer exists').waitFor()
    await tap('Back')
    await screen.getByRole('button', { name, exact: true }).waitFor({ state: 'detached' })
  }

  await tapOther('Tasks')
  await tapOther('Setting')
  await tapOther('Worksheets Setting')
  await tapOther('Delete Worksheet')
  await tapOther('Sure')
  await told('Delete Successful')
  await findGone('Tasks')

  await tapOther('More')
  await tapOther('Application Settings')
  await tapOther('Delete Application')
  await tapOther('Sure')
  // The owner's page leaves only after the deletion, so from here on Priya's tap meets an
  // application that is gone.
  await colleague.waitForURL(/workbench\/home/)
  await tap('Back')
  await findGone('Projects')
})
