/*
 * Drives the workbench in a real browser page and checks it by what the screen shows and by which
 * requests leave the page. Most tests enter an organization with `openWorkbench` and then work
 * through the short helpers of `controls`. Lost, refused and late answers are made with
 * `page.route`, and such a route has to stand before the tap that sends the request. Within a test
 * the steps build on each other: what one creates or renames, the next looks for by its new name.
 */
import type { Page, Request } from 'playwright-core'
import { expect, test } from 'vitest'
import type { PersonId } from '../server/demo/people.ts'
import { button, choices, top, useApp } from './support.ts'

const app = useApp()

/**
 * Resolves only when the tabs are visible, so a test may tap at once.
 */
async function openWorkbench(person: PersonId, team: string) {
  const page = await app.enter(person, { team })
  await top(page).getByRole('tablist').waitFor()
  return page
}

/**
 * A locator is looked up anew at each use, so `screen` and the helpers stay valid after a reload
 * or a step back.
 */
function controls(page: Page) {
  const screen = top(page)
  return {
    screen,
    tap: (name: string) => button(page, name).click(),
    /** The names on the tiles below the tabs. */
    tiles: () => screen.locator('.kt-app-grid').last().locator('.name').allInnerTexts(),
  }
}

test('an application is created, starred, put in a group, searched for and recycled', async () => {
  const page = await openWorkbench('priya', 'Sunrise Bakery')
  const { screen, tap, tiles } = controls(page)

  // A refusal leaves the drawer with what was typed.
  await page.route('**/t/applications', (route) => route.fulfill({ status: 500, json: {} }), { times: 1 })
  await tap('Add To')
  await tap('Create a blank application')
  await screen.getByLabel('Application name').fill('Stock')
  // The wait for the answer is set up before the tap, or a quick answer would be missed. The route
  // refuses once only, so the second 'Sure' reaches the server with the name still in the field.
  await Promise.all([page.waitForResponse((answer) => answer.status() === 500), tap('Sure')])
  await tap('Sure')
  await screen.getByText('Stock').waitFor()

  // A reload empties the page's memory, so the application found next was really stored.
  await page.reload()
  await screen.getByRole('tab', { name: 'All applications', selected: true }).waitFor()
  await tap('Stock')
  await tap('More')
  await tap('Star')
  await page.getByText('Successfully star').waitFor()
  await page.goBack()
  await screen.getByRole('heading', { name: 'Starred applications' }).waitFor()

  await tap('Add To')
  await tap('Create Section')
  await tap('Create Section')
  await screen.getByPlaceholder('Please enter a group name').fill('Shop')
  await tap('Sure')
  await tap('Shop')
  await page.getByRole('button', { name: 'Edit Name' }).click()
  await screen.getByPlaceholder('Please enter a group name').fill('Warehouse')
  await tap('Sure')
  const group = screen.getByRole('tab', { name: 'Warehouse' })
  await group.waitFor()
  // The tab is found by its whole name although it shows less: of the nine letters of 'Warehouse'
  // four are visible, followed by three dots.
  expect(await group.innerText()).toBe('Ware...')

  await tap('Stock')
  await tap('More')
  await tap('Application Settings')
  await screen.getByLabel('Application name').fill('Stock room')
  await tap('Application grouping Please select an application group (optional)')
  await tap('Warehouse')
  await tap('Sure')
  await page.getByText('Application Update Successful').waitFor()
  await page.goBack()
  await group.click()
  // The last grid belongs to the chosen tab, the first to the starred applications. The new name
  // has to arrive in both.
  expect(await tiles()).toEqual(['Stock room'])
  expect(await screen.locator('.kt-app-grid').first().innerText()).toBe('Stock room')

  await tap('Search')
  // Spaces around the text and the small first letter must not matter: ' sto ' still finds 'Stock
  // room'.
  await screen.getByRole('searchbox').fill(' sto ')
  await screen.getByRole('listitem').getByRole('button', { name: 'Stock room' }).click()
  await tap('More')
  await tap('Application Settings')
  await tap('Delete Application')
  await tap('Sure')
  await group.waitFor()
  // The application stood in two grids. Waiting for the first match to be detached ends only when
  // no match is left in either.
  await screen.getByRole('button', { name: 'Stock room' }).first().waitFor({ state: 'detached' })
  await screen.getByRole('tab', { name: 'All applications' }).click()
  expect(await tiles()).toEqual(['Cake orders'])
  expect(await screen.getByRole('heading', { name: 'Starred applications' }).count()).toBe(0)
})

test('250 search results are read in three pages, none twice', async () => {
  const page = await openWorkbench('priya', 'Lighthouse Archive')
  const { screen, tap } = controls(page)
  const searches: string[] = []
  page.on('request', (request) => {
    const query = new URL(request.url()).searchParams
    if (query.has('search')) searches.push(`${query.get('search')} ${query.get('page')}`)
  })

  await tap('Search')
  // Six keys are pressed one by one, yet the list at the end allows just one search for page 1,
  // and it must be for the whole word.
  await screen.getByRole('searchbox').pressSequentially('ledger')
  const rows = screen.getByRole('listitem')
  // Places count from zero, so this is the hundredth row. The pages bring 100, 100 and 50 rows.
  await rows.nth(99).waitFor()
  // The second click comes while page 2 may still be under way. It must neither ask for page 2
  // again nor go on to page 3.
  await screen.getByRole('button', { name: 'Read More' }).dblclick()
  await rows.nth(199).waitFor()
  await tap('Read More')
  await rows.nth(249).waitFor()

  // A row that came twice would count once in the set and leave fewer than 250.
  expect(new Set(await rows.allInnerTexts()).size).toBe(250)
  expect(await screen.getByRole('button', { name: 'Read More' }).count()).toBe(0)
  expect(searches).toEqual(['ledger 1', 'ledger 2', 'ledger 3'])
})

test('what the server refused is asked for again', async () => {
  // Signs in without entering an organization, so that both refusals stand before the tap on
  // 'Sunrise Bakery' sends the first requests.
  const page = await app.signIn('priya')
  const { screen, tap, tiles } = controls(page)
  const refuseOnce = (address: RegExp) =>
    page.route(address, (route) => route.fulfill({ status: 500, json: {} }), { times: 1 })

  await refuseOnce(/approval_processes\/statistic/)
  await refuseOnce(/t\/applications\?/)
  await tap('Sunrise Bakery')
  await screen.getByRole('tab', { name: 'All applications' }).waitFor()
  // Nobody knows yet whether there is something to do, or an application.
  expect(await screen.getByText('Nothing to do').count()).toBe(0)
  expect(await button(page, 'Create application').count()).toBe(0)
  await tap('Retry')
  await screen.getByRole('button', { name: 'Cake orders' }).waitFor()
  expect(await tiles()).toEqual(['Cake orders'])

  await tap('Search')
  await refuseOnce(/search=cake/)
  await screen.getByRole('searchbox').fill('cake')
  await tap('Retry')
  await screen.getByRole('listitem').getByRole('button', { name: 'Cake orders' }).waitFor()
})

test('applications that arrive after a change of organization are dropped', async () => {
  const page = await openWorkbench('priya', 'Lighthouse Archive')
  const { screen, tap, tiles } = controls(page)
  // The header tells whose applications are asked for, as the address alone is alike for both
  // organizations.
  const isLate = (request: Request) =>
    request.url().includes('/t/applications?') && request.headers()['x-tenant-id'] === 'logistics'
  // The promise runs its callback at once, so `release` is the real one before anything can call
  // it.
  let release = () => {}
  const released = new Promise<void>((resolve) => (release = resolve))
  await page.route('**/t/applications?*', async (route) => {
    if (isLate(route.request())) await released
    await route.continue()
  })

  await tap('Lighthouse Archive')
  // The request must be on its way before the change back, or there would be no late answer to
  // drop.
  await Promise.all([page.waitForRequest(isLate), tap('維港物流')])
  await tap('維港物流')
  await tap('Lighthouse Archive')
  await screen.getByRole('button', { name: 'Ledger 1775' }).waitFor()

  // The array is evaluated from left to right, so the wait for the answer begins before the
  // request is let go.
  const [late] = await Promise.all([page.waitForResponse((answer) => isLate(answer.request())), release()])
  await late.finished()
  await screen.getByRole('tab', { name: 'All applications' }).click()
  expect((await tiles())[0]).toBe('Ledger 1775')
})

test('whoever goes over to another organization is there, also when an answer gets lost on the way', async () => {
  const page = await openWorkbench('priya', 'Sunrise Bakery')
  const { screen, tap } = controls(page)
  await tap('Sunrise Bakery')
  const teams = screen.getByRole('dialog')
  await teams.getByRole('button', { name: 'Lighthouse Archive' }).waitFor()
  // The route comes after the dialog is filled, so that it cuts off a request of the change and
  // not one that filled the dialog.
  await page.route('**/t/organizations?*', (route) => route.abort(), { times: 1 })
  await tap('Lighthouse Archive')
  await teams.waitFor({ state: 'detached' })
  await screen.getByRole('button', { name: 'Ledger 1775' }).waitFor()
})

test('members are offered what their organization allows', async () => {
  const custom = await openWorkbench('xiaoming', 'Harbour Trading')
  await button(custom, '添加').click()
  expect(await choices(custom)).toEqual(['创建空白应用', '定制应用'])
  await top(custom).getByRole('dialog').press('Escape')
  await button(custom, '全部分组').click()
  await button(custom, '设置').click()
  expect(await button(custom, '新建分组').count()).toBe(0)
  await button(custom, 'Sales').click()
  expect(await choices(custom)).toEqual(['修改名称', '取消'])

  const plain = await openWorkbench('priya', 'Harbour Trading')
  await button(plain, 'Add To').click()
  expect(await choices(plain)).toEqual(['Custom application'])
  await top(plain).getByRole('dialog').press('Escape')
  await button(plain, 'Group All').click()
  await button(plain, 'Sales').waitFor()
  // `count()` does not wait. Without the wait for 'Sales', zero could merely mean that the page
  // was not drawn yet.
  expect(await button(plain, 'Setting').count()).toBe(0)
})
