/*
 * Follows users in a browser as they found, join, switch and lose organizations. The server's
 * database is filled with the demo and kept at hand, so a test can add an invitation or delete a
 * membership without going through the app. Most tests end at the Workbench, whose button with the
 * organization's name tells where the user has landed.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { emailOf } from '../server/demo/people.ts'
import { seedDemo } from '../server/demo/seed.ts'
import type { Platform } from '../server/platform.ts'
import { button, top, useApp } from './support.ts'

/**
 * Gets its value when useApp() runs the callback below, so rely on it inside of tests only.
 */
let data: Platform['db']
const app = useApp((platform) => {
  data = platform.db
  seedDemo(platform)
})

/** The Workbench names the organization that it belongs to. */
async function expectWorkbenchOf(page: Page, name: string) {
  // The address is the same for all organizations, so the name has to be checked as well.
  await page.waitForURL(/workbench\/home/)
  await top(page).getByRole('button', { name }).waitFor()
}

// The name holds characters with a meaning in addresses and markup. It must survive the change of
// screens and arrive unaltered as nickName in the request that founds the organization.
test('a new user says their name and founds an organization', async () => {
  const page = await app.signIn('noah')
  const screen = top(page)
  await page.getByPlaceholder('Please fill in your name').fill('Noah & "Sons" = 100%')
  await page.getByRole('button', { name: 'Next Step' }).click()

  const create = screen.getByRole('button', { name: 'Create and switch to a new team' })
  // Tapped too early on purpose: the empty form has to ask for an industry.
  await create.click()
  await screen.getByText('Please select an industry type').waitFor()
  await screen.getByLabel('team name').fill('Noah & Co')
  await screen.getByRole('button', { name: 'Industry' }).click()
  await page.getByRole('button', { name: 'Retail' }).click()
  await screen.getByRole('button', { name: 'Size' }).click()
  await page.getByRole('button', { name: '20-99 people' }).click()
  // Takes the first POST from here on, whatever its address, so it must stand right before the tap
  // that sends the form.
  const creation = page.waitForRequest((request) => request.method() === 'POST')
  await create.click()

  // The labels are sent as codes: "Retail" as '3' and "20-99 people" as BETWEEN_20_TO_99.
  expect((await creation).postDataJSON()).toEqual({
    name: 'Noah & Co',
    nickName: 'Noah & "Sons" = 100%',
    industry: '3',
    scale: 'BETWEEN_20_TO_99',
  })
  await expectWorkbenchOf(page, 'Noah & Co')
})

test('an invited user accepts and lands in the organization', async () => {
  const page = await app.signIn('ivy')
  await page.getByText('You have received an invitation from Grace Chan to join Harbour Trading').waitFor()
  await page.getByRole('heading', { name: 'Hello, Ivy Tan' }).waitFor()
  await page.getByRole('button', { name: 'Accept Invitation' }).click()
  await expectWorkbenchOf(page, 'Harbour Trading')
})

test('who only helps from outside finds an invitation where they look for a team of their own', async () => {
  const invitation = {
    id: 'for-oscar',
    organizationId: 'bakery',
    inviterId: 'priya',
    email: emailOf('oscar'),
  }
  // Inserted before the sign-in, so the invitation is there when the app first asks.
  data.insert('invitations', { ...invitation, createdAt: new Date().toISOString() })
  const page = await app.signIn('oscar')
  await page.waitForURL(/workbench\/home/)
  await button(page, 'My').click()
  await top(page)
    .getByRole('button', { name: /^Create\/Join/ })
    .click()
  await button(page, 'Accept Invitation').click()
  await expectWorkbenchOf(page, 'Sunrise Bakery')
})

test("a link into another organization offers that one's people", async () => {
  const task = '/m/pages/worksheets/worksheet-form/create?appId=projects&worksheetId=tasks'
  const page = await app.enter('grace', { team: 'Sunrise Bakery', path: task })
  await top(page)
    .getByRole('button', { name: /^People/ })
    .click()
  await page.getByText('Violet Turner').waitFor()
})

test('the thirteenth organization stays chosen after a reload, and every call carries its id', async () => {
  const page = await app.signIn('priya')
  // The tenth: the next page comes as the list ends.
  await page.getByRole('button', { name: '明德補習社' }).scrollIntoViewIfNeeded()
  const thirteenth = page.getByRole('button', { name: 'Aberdeen Rowing Club' })
  await thirteenth.waitFor()

  // A call without the header adds undefined, so the comparison with a single id finds missing ids
  // as well as wrong ones.
  const tenants = new Set<string | undefined>()
  // Listens before the tap, so the calls made during the switch count, too.
  page.on('request', (request) => {
    if (request.url().includes('/api/v1/t/')) tenants.add(request.headers()['x-tenant-id'])
  })
  await thirteenth.click()
  await expectWorkbenchOf(page, 'Aberdeen Rowing Club')
  await page.reload()
  await expectWorkbenchOf(page, 'Aberdeen Rowing Club')
  expect([...tenants]).toEqual(['rowing'])
})

test('who was removed from their organization comes to another one of theirs', async () => {
  const page = await app.enter('chikeung')
  await button(page, '我的').click()
  // The app is already open with this organization chosen, and learns of the loss only from what
  // the server answers next.
  data.run(`DELETE FROM memberships WHERE userId = 'chikeung' AND organizationId = 'harbour'`)
  await button(page, '工作台').click()
  await expectWorkbenchOf(page, '維港物流')
})
