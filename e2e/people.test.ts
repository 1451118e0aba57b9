/*
 * Walks through choosing people, inviting them, adding departments and joining teams as different
 * people of the demo organization. Choices are made in a drawer, a dialog above the page, and
 * become chips on the form once its Sure button is pressed. The tests then check either the body
 * of the request that saves the form or what the next pages show. Some go on as a second person,
 * to see the same data from the other side.
 */
import { expect, test } from 'vitest'
import { button, top, useApp } from './support.ts'

const app = useApp()
const contacts = { path: '/m/pages/teams/contacts' }

test('people chosen by name, by department and from outside add up; one removed by its chip is not saved', async () => {
  const page = await app.enter('grace', {
    path: '/m/pages/worksheets/worksheet-form/create?appId=projects&worksheetId=tasks',
  })
  await top(page).getByLabel('Task', { exact: true }).fill('Move the warehouse')
  await top(page)
    .getByRole('button', { name: /^People/ })
    .click()
  const drawer = page.getByRole('dialog')
  await drawer.getByRole('searchbox').fill('budi')
  await drawer.getByRole('checkbox', { name: 'Budi Santoso' }).click()
  await drawer.getByRole('tab', { name: 'Based on department' }).click()
  await drawer.getByRole('button', { name: '仓库' }).click()
  await drawer.getByRole('checkbox', { name: '黃志強' }).click()
  await drawer.getByRole('tab', { name: 'External Collaboration' }).click()
  await drawer.getByRole('checkbox', { name: 'Oscar Lim' }).click()
  // The number counts the choices from all three tabs, so searching and changing tabs must not
  // lose the earlier ones.
  await drawer.getByRole('button', { name: 'Sure (3)' }).click()
  await button(page, 'Delete Budi Santoso').click()

  // The wait is set up before the click, because the request could otherwise be gone before anyone
  // looks for it.
  const saved = page.waitForRequest((request) => request.url().endsWith('/records'))
  await button(page, 'Sure').click()
  // Three were chosen and the first was removed by its chip, so two are left, in the order they
  // were chosen.
  expect((await saved).postDataJSON().fields['tasks-people']).toEqual(['chikeung', 'oscar'])
})

test('a single choice opens on who is chosen, far down the list, and the arrow keys lead on from there', async () => {
  const page = await app.enter('grace', {
    path: '/m/pages/worksheets/worksheet-form/create?appId=orders&worksheetId=orders',
  })
  await button(page, 'Sold by Grace Chan').click()
  const drawer = page.getByRole('dialog')
  const chosen = drawer.getByRole('radio', { name: 'Grace Chan' })
  // Polled because the list may still be moving to the chosen person while the drawer opens.
  await expect.poll(() => chosen.evaluate(isInSight)).toBe(true)

  await drawer.getByRole('searchbox').focus()
  // The list, and the chosen one in it.
  await page.keyboard.press('Tab')
  await page.keyboard.press('Tab')
  // In a group of radio buttons an arrow key moves focus and choice together. The earlier choice
  // is therefore lost, and the new one must have been scrolled into sight as well.
  await page.keyboard.press('ArrowDown')
  expect(await chosen.isChecked()).toBe(false)
  expect(await drawer.getByRole('radio', { checked: true }).evaluate(isInSight)).toBe(true)
})

test('an invited person accepts and stands in the contacts, under their letter and in their department', async () => {
  const page = await app.enter('grace', contacts)
  await button(page, 'Add To').click()
  await button(page, 'Invite Members').click()
  // Sent empty on purpose: the form has to ask for the name before anything else is filled in.
  await button(page, 'Sure').click()
  await top(page).getByText('Please Fill In Name').waitFor()
  await top(page).getByPlaceholder('Please Fill In Name').fill('Noah')
  await top(page).getByLabel('Email').fill('noah@harbour.example')

  await top(page)
    .getByRole('button', { name: /^Department/ })
    .click()
  const drawer = page.getByRole('dialog')
  await drawer.getByRole('button', { name: 'Open Logistics' }).click()
  await drawer.getByRole('checkbox', { name: 'Air freight' }).click()
  // The drawer has gone down into Logistics; this button leads back up to the whole organization,
  // where Finance is found. The choice made below is kept, as the count of two shows.
  await drawer.getByRole('button', { name: 'Harbour Trading' }).click()
  await drawer.getByRole('checkbox', { name: 'Finance' }).click()
  await drawer.getByRole('button', { name: 'Sure (2)' }).click()
  await button(page, 'Delete Finance').click()
  // A drawer that is left without OK changes nothing.
  await top(page)
    .getByRole('button', { name: /^Department/ })
    .click()
  await drawer.getByRole('checkbox', { name: 'Works council' }).click()
  await drawer.getByRole('button', { name: 'Close' }).click()

  // Listening starts before the double click, so a second invitation sent by mistake would be
  // caught too.
  const invitations: unknown[] = []
  page.on('request', (request) => {
    if (request.url().endsWith('/members/invitation')) invitations.push(request.postDataJSON())
  })
  await button(page, 'Sure').dblclick()
  await page.getByText('Invitation sent successfully').waitFor()
  await page.waitForURL(/teams\/contacts/)
  // The list must hold exactly one invitation. Of the departments just Air freight is left:
  // Finance was removed by its chip, and Works council was ticked in a drawer that was closed
  // without Sure.
  expect(invitations).toMatchObject([{ nickname: 'Noah', jobIds: '', departmentIds: ['air-team'] }])

  const noah = await app.signIn('noah')
  await noah.getByRole('button', { name: 'Accept Invitation' }).click()
  await noah.waitForURL(/workbench\/home/)
  await noah.goto(app.address + contacts.path)
  // The letters of the list are buttons too; exact keeps "N" from matching every name with an n in
  // it.
  await top(noah).getByRole('button', { name: 'N', exact: true }).click()
  await top(noah).getByText('Noah Ng').waitFor()
  await top(noah).getByRole('tab', { name: 'Based on department' }).click()
  await top(noah).getByRole('searchbox').fill('air')
  await top(noah)
    .getByRole('button', { name: /^Air freight/ })
    .click()
  await top(noah).getByText('Noah Ng').waitFor()
})

test('Enter leads through an invitation, past nothing that is to be chosen, and the bar below covers nothing that is typed', async () => {
  const page = await app.enter('grace', { path: '/m/pages/teams/invite' })
  const name = top(page).getByPlaceholder('Please Fill In Name')
  await name.fill('Noah ')
  // Nobody can be reached without an address: a dialog says so, and the keys are meant for it.
  await button(page, 'Sure').press('Enter')
  const notice = page.getByRole('alertdialog', { name: 'Notice' })
  await notice.waitFor()
  await page.keyboard.press('Tab')
  await page.keyboard.press('Enter')
  await notice.waitFor({ state: 'detached' })

  // From here on the text goes to whatever has the focus, so a wrong step of Enter would put it
  // into the wrong field and show in the list of texts below.
  await name.press('Enter')
  // Pasted in one piece with its dial code: +852 moves to the button, and the field keeps 61234508
  // without blank and hyphen.
  await page.keyboard.insertText('+852 6123-4508')
  await top(page).getByRole('button', { name: '+852' }).waitFor()
  await page.keyboard.press('Enter')
  await page.keyboard.insertText('noah@harbour.example ')
  await page.keyboard.press('Enter')
  // The first Enter leaves the email for the department, which is chosen and not typed; the second
  // opens its drawer instead of skipping it.
  await page.keyboard.press('Enter')
  await page.getByRole('dialog').getByRole('checkbox', { name: 'Finance' }).click()
  await button(page, 'Sure (1)').click()
  const fields = top(page).getByRole('textbox')
  // The open keyboard leaves a phone half of its height.
  await page.setViewportSize({ width: 390, height: 440 })
  await fields.last().pressSequentially('J1')

  const texts = await fields.evaluateAll((inputs: HTMLInputElement[]) => inputs.map(({ value }) => value))
  // Read in the order of the page. The blanks after the name and after the address are gone.
  expect(texts).toEqual(['Noah', '61234508', 'noah@harbour.example', 'J1'])
  const bar = (await top(page).locator('.vq-footer').boundingBox())!
  const typed = (await fields.last().boundingBox())!
  // Both boxes are measured from the top of the window: the lower edge of the last field may touch
  // the bar but not reach below its upper edge.
  expect(typed.y + typed.height).toBeLessThanOrEqual(bar.y)
})

test('a new department hangs below its parent; who may not add one is not offered it', async () => {
  const page = await app.enter('grace', contacts)
  await button(page, 'Add To').click()
  await button(page, 'Add Department').click()
  // Keyboard and screen reader begin at the page's heading.
  await top(page).locator('h1:focus').waitFor()
  await top(page).getByLabel('Department Name').fill('夜班')
  await top(page)
    .getByRole('button', { name: /^Parent Department/ })
    .click()
  await page.getByRole('radio', { name: '仓库' }).click()
  await page.getByRole('dialog').getByRole('button', { name: 'Sure' }).click()
  await button(page, 'Sure').click()
  await page.waitForURL(/teams\/contacts/)
  await top(page).getByRole('tab', { name: 'Based on department' }).click()
  await top(page).getByRole('button', { name: /^仓库/ }).click()
  await top(page).getByRole('button', { name: '夜班' }).click()
  // The new department opens from within its parent and is empty, which shows that it was stored
  // in the right place.
  await top(page).getByText('No Members in Current Department').waitFor()
  // The way back leads past the form, which doesn't add it again, to the contacts from before. They know it, too.
  await page.goBack()
  expect(await top(page).getByLabel('Department Name').inputValue()).toBe('')
  await page.goBack()
  await top(page).getByRole('tab', { name: 'Based on department' }).click()
  await top(page).getByRole('button', { name: /^仓库/ }).click()
  await top(page).getByRole('button', { name: '夜班' }).waitFor()

  const other = await app.enter('priya', contacts)
  // Without waiting for the contacts, a count of zero would only mean that the page isn't there
  // yet.
  await top(other).getByRole('tab', { name: 'All Members' }).waitFor()
  expect(await button(other, 'Add To').count()).toBe(0)
})

test('a team is joined by its code, left while nobody has answered, and changed by its administrators', async () => {
  const page = await app.enter('grace', { path: '/m/pages/settings/team-management/index' })
  await button(page, 'Join').click()
  const code = page.getByRole('dialog').getByRole('textbox')
  await code.fill('NOWHERE1')
  await button(page, 'Sure').click()
  await page.getByText('There is no team with this code').waitFor()
  // The dialog stays open after the unknown code, so the next one is written into the same field.
  await code.fill('lighths1')
  await button(page, 'Sure').click()
  await top(page)
    .getByRole('button', { name: /Lighthouse Archive.*Pending/ })
    .click()
  await button(page, 'Cancel Application').click()
  await button(page, 'Sure').click()
  await page.waitForURL(/team-management\/index/)
  // The withdrawn application must vanish from the list, not just lose its mark.
  await top(page)
    .getByRole('button', { name: /Lighthouse/ })
    .waitFor({ state: 'detached' })

  await top(page)
    .getByRole('button', { name: /^Harbour Trading/ })
    .first()
    .click()
  await top(page).getByRole('button', { name: /^Size/ }).click()
  const scales = page.getByRole('dialog')
  // The size in force is marked as pressed when the drawer opens; choosing another one takes
  // effect without a Sure.
  await scales.getByRole('button', { name: '100-500 people', pressed: true }).waitFor()
  await scales.getByRole('button', { name: 'More than 500 people' }).click()
  await top(page).getByRole('button', { name: 'Size More than 500 people' }).waitFor()

  await top(page)
    .getByRole('button', { name: /^Harbour Trading/ })
    .click()
  await top(page)
    .getByRole('button', { name: /^Team Name/ })
    .click()
  await page.getByRole('dialog').getByRole('textbox').fill('Harbour & Sons')
  await button(page, 'Sure').click()
  await top(page).getByRole('button', { name: 'Team Name Harbour & Sons' }).waitFor()
  // The page before was opened under the old name and has to show the new one without a reload.
  await page.goBack()
  await top(page)
    .getByRole('button', { name: /^Harbour & Sons/ })
    .waitFor()
})

/** Runs in the page: whether the user sees what stands in the middle of it. */
function isInSight(element: Element) {
  // Playwright sends the function's text to the page, so it may use nothing from outside itself. A
  // box at left 20, top 900, 100 wide and 40 high has its middle at 70, 920. In a window 800 high
  // that point gives null, and contains(null) is false. The answer is also false when something
  // else covers the middle.
  const box = element.getBoundingClientRect()
  return element.contains(document.elementFromPoint(box.left + box.width / 2, box.top + box.height / 2))
}
