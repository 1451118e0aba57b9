/*
 * Drives the message page in a browser and checks what its list, filter and count show after
 * reading, reloading, switching and coming back. The helpers search within the top page, and
 * readAll() scrolls until nothing more is loading, which lets a test compare whole lists. Where a
 * state is hard to reach, page.route() changes, delays or replaces the server's answer; such a
 * route has to be in place before the tap or reload that sends the request.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { button, phone, top, useApp } from './support.ts'

const app = useApp()
const path = '/m/pages/message/home/index'

/**
 * The search is repeated at each use, so once a message leaves the list, nth(3) is the card that
 * moved up.
 */
const cards = (page: Page) => top(page).locator('.kt-ms-item-card')
/**
 * Gives one flat list of what is there at the moment, without waiting, so callers poll or wait for
 * a card first. The tests count one text for each card, which needs cards with a single paragraph.
 */
const texts = (page: Page) => cards(page).locator('p').allInnerTexts()
const tab = (page: Page, name: string) => top(page).getByRole('tab', { name })
const openTab = (page: Page, name: string) =>
  top(page).locator('.tab-bar').getByText(name, { exact: true }).click()
const told = (page: Page, text: string) => page.getByText(text, { exact: true }).waitFor()

async function filterBy(page: Page, name: string) {
  await top(page).locator('.kt-ms-tabs > button').click()
  await top(page).getByRole('dialog').getByRole('button', { name }).click()
}

/** Reads to the end of the list. */
async function readAll(page: Page) {
  // Each round scrolls to the card that is last by then, which brings the next part, until a round
  // finds no loading line.
  await expect
    .poll(async () => {
      // Waits for a card if there is none, so an empty list ends in a timeout.
      await cards(page).last().scrollIntoViewIfNeeded()
      return top(page).getByText('Loading more').count()
    })
    .toBe(0)
  // The last ones may have come after the latest scroll.
  await cards(page).last().scrollIntoViewIfNeeded()
  return texts(page)
}

test('whoever comes back to the window finds what was read and sent meanwhile, above what they had read to', async () => {
  const page = await app.enter('grace', { path })
  await tab(page, 'Workflow').click()
  const { length: count } = await readAll(page)
  expect(count).toBeGreaterThan(10)
  await openTab(page, 'Workbench')
  const badge = top(page).locator('.tab-bar').getByRole('button', { name: 'Message' })
  // The match is an array with one string, which Number() turns into its number: ['12'] becomes
  // 12. Without digits it is null and becomes 0.
  const before = Number((await badge.innerText()).match(/\d+/))

  // A second page of the same user reads a message, of which the first page knows nothing yet.
  const other = await app.enter('grace', { path })
  await cards(other).first().getByRole('button').first().click()
  await told(other, 'Marked as read successfully')
  // Coming back is played by raising the browser's event by hand, as the first page was never
  // really hidden.
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
  await expect.poll(() => badge.innerText()).toContain(String(before - 1))

  await page.route('**/t/messages?*', async (route) => {
    const response = await route.fetch()
    const answer = await response.json()
    // The message sent meanwhile is a copy of the answer's last record. It needs an id of its own
    // to count as another message.
    answer.data.records.unshift({ ...answer.data.records.at(-1), id: 'newest' })
    await route.fulfill({ response, json: answer })
  })
  await openTab(page, 'Message')
  await expect.poll(() => cards(page).count()).toBe(count + 1)
  // The box is measured from the window's upper edge, so the last card is still in view and the
  // list didn't jump back to its start.
  expect((await cards(page).last().boundingBox())!.y).toBeLessThan(phone.height)
})

test('read messages leave the unread ones, no other is lost, and the filter outlives a restart', async () => {
  const page = await app.enter('grace', { path })
  await tab(page, 'Workflow').click()
  await filterBy(page, 'Unread')
  const whole = await readAll(page)
  expect(whole.length).toBeGreaterThan(11)

  // A low window doesn't ask for all of them at once.
  await page.setViewportSize({ ...phone, height: 400 })
  await page.reload()
  await button(page, 'Unread').waitFor()
  // Both conditions must hold for the same element: the tab is there and it is the chosen one.
  await tab(page, 'Workflow').and(top(page).locator('[aria-selected="true"]')).waitFor()
  await cards(page).first().getByRole('button', { name: 'Go to Approval' }).click()
  await page.waitForURL(/worksheet-form/)
  await button(page, 'Back').click()
  // The message that was just opened is still listed on the way back, although the filter shows
  // unread ones.
  expect(await readAll(page)).toEqual(whole)

  await page.reload()
  // After the reload the opened message counts as read and is gone.
  whole.shift()
  for (const place of [0, 1]) {
    await cards(page).nth(3).getByRole('button', { name: 'Read' }).click()
    // With the fourth card read, whole[4] takes its place, and after that one whole[5]. The poll
    // waits for the move, or the second round could tap the old card again.
    await expect.poll(async () => (await texts(page))[3]).toBe(whole[4 + place])
  }
  // toSpliced() returns a copy, so whole keeps its length and the count below has to subtract the
  // same two.
  expect(await readAll(page)).toEqual(whole.toSpliced(3, 2))

  const badge = page.locator('.tab-bar').getByText(/^\d+$/)
  const markAll = async () => {
    await button(page, 'AllRead').click()
    await button(page, 'Sure').click()
  }
  // Fails once only, so the next attempt reaches the server. After the failure the list must still
  // have all its cards.
  await page.route('**/read_all', (route) => route.fulfill({ status: 500, json: {} }), { times: 1 })
  await Promise.all([page.waitForResponse('**/read_all'), markAll()])
  expect(await cards(page).count()).toBe(whole.length - 2)

  // The messages came after they were counted.
  const none = { unReadCount: 0, unReadNotifyCount: 0, unReadWorkflowCount: 0 }
  // The count says zero while unread messages are listed, and marking all of them must work even
  // so.
  await page.route('**/statistics', (route) => route.fulfill({ json: { code: 200, data: none } }), {
    times: 1,
  })
  await page.reload()
  await cards(page).first().waitFor()
  await badge.waitFor({ state: 'detached' })
  await markAll()
  await told(page, 'No messages')
  await page.reload()
  await badge.waitFor({ state: 'detached' })
})

test('late answers and the messages of another organization stay out of the list', async () => {
  const page = await app.enter('grace', { path })
  await cards(page).first().waitFor()
  let answer = () => {}
  // Keeps the promise's resolve function, so the test itself decides when the held request goes
  // on.
  const held = new Promise<void>((resolve) => (answer = resolve))
  const isLate = /messages\?.*type=WORKFLOW/
  await page.route(isLate, async (route) => {
    await held
    await route.continue()
  })
  // Waits until the request is really under way, as otherwise the switch to the next tab might
  // come before it.
  await Promise.all([page.waitForRequest(isLate), tab(page, 'Workflow').click()])
  await tab(page, 'System').click()
  await cards(page).first().waitFor()
  const shown = await texts(page)
  const [late] = await Promise.all([page.waitForResponse(isLate), answer()])
  // The answer must have arrived in full before the list is compared, or the check would prove
  // nothing.
  await late.finished()
  expect(await texts(page)).toEqual(shown)
  expect(shown.join()).toContain('has joined Harbour Trading')

  await openTab(page, 'Workbench')
  await button(page, 'Harbour Trading').click()
  await button(page, 'Sunrise Bakery').click()
  await button(page, 'Sunrise Bakery').waitFor()
  await openTab(page, 'Message')
  // The list of the former organization may still stand there for a moment, hence the poll.
  await expect.poll(async () => (await texts(page)).length).toBe(1)
  expect((await texts(page)).join()).not.toContain('Harbour Trading')
})

test('an invitation is accepted where it was read', async () => {
  const page = await app.enter('budi')
  await page.locator('.tab-bar button').first().click()
  const message = cards(page).filter({ hasText: 'Gabung Sekarang' })
  const unread = message.locator('.tick')
  await unread.waitFor()
  await message.getByRole('button', { name: 'Gabung Sekarang' }).click()
  const card = top(page).getByRole('dialog')
  // The tap that opens the invitation also marks its message as read, before anything is accepted.
  await unread.waitFor({ state: 'detached' })
  await card.getByText('Sunrise Bakery').waitFor()
  await card.getByRole('button').first().click()
  await page.waitForURL(/workbench\/home/)
  await button(page, 'Sunrise Bakery').waitFor()
})

test('rich text keeps simple words and links to web pages, whoever sent it', async () => {
  const page = await app.enter('grace')
  // The first string tries attributes and an image, the second link targets, the third whole
  // elements. Of the links only the https one keeps its address, and the third string leaves
  // nothing, not even the script's text.
  const sent = [
    '<p onclick="steal()" style="position:fixed">Hello <b>there</b><img src="x" onerror="steal()"></p>',
    '<a href="javascript:steal()">one</a><a href="tavly://pay">two</a><a href="https://a.example/">three</a>',
    '<script>steal()</script><iframe src="https://a.example/"></iframe>',
  ]
  const record = { id: '1', event: 'RECORD_EXPORT', createdAt: '2024-01-01T00:00:00Z', readFlag: true }
  const data = [{ type: 'URL', path: '/files/1', text: 'x', expired: false }]
  const records = [{ ...record, data, detail: sent.join('') }]
  await page.route('**/t/messages?*', (route) =>
    route.fulfill({ json: { code: 200, data: { records, total: 1 }, message: '' } }),
  )
  await openTab(page, 'Message')
  const text = cards(page).locator('.rich-text')
  await text.getByText('there').waitFor()
  // Compares plain strings, so the order of the attributes counts, too.
  expect(await text.innerHTML()).toBe(
    '<p>Hello <b>there</b></p>' +
      '<a target="_blank" rel="noopener noreferrer">one</a><a target="_blank" rel="noopener noreferrer">two</a>' +
      '<a href="https://a.example/" target="_blank" rel="noopener noreferrer">three</a>',
  )
})
