/*
 * Serves a small app that holds just the page stack through its own Vite server and drives it in
 * Chromium. Server and browser are shared by the tests, while beforeEach gives each test a new
 * context and page and waits for the home page. A test moves through window.phone, which the app
 * sets, or through the browser's own Back, and then reads the topmost page: its output holds the
 * query as JSON, its Text field and scroll position what was left there. Moves return before the
 * new page stands, so the expect helpers poll.
 */
import { fileURLToPath } from 'node:url'
import { chromium, type Browser, type Page } from 'playwright-core'
import { createServer, type ViteDevServer } from 'vite'
import { afterAll, beforeAll, beforeEach, expect, inject, test } from 'vitest'
import type { Phone } from './pageStack/main.ts'
import { phone, top } from './support.ts'

/** The page stack alone, with pages that only remember what was typed. */
let server: ViteDevServer
let browser: Browser
let page: Page

beforeAll(async () => {
  // Port 0 leaves the choice of a free port to the system, so the address is known only after
  // listen() and is read from resolvedUrls. The server's root is the folder pageStack; fs.allow
  // also lets it hand out files from two folders further up.
  server = await createServer({
    configFile: fileURLToPath(new URL('../vite.config.ts', import.meta.url)),
    root: fileURLToPath(new URL('pageStack', import.meta.url)),
    cacheDir: fileURLToPath(new URL('../node_modules/.vite-page-stack', import.meta.url)),
    server: { port: 0, fs: { allow: ['../..'] } },
    logLevel: 'silent',
  })
  await server.listen()
  browser = await chromium.launch({ executablePath: inject('chromiumPath') })
})

afterAll(async () => {
  // The question marks matter when beforeAll failed halfway: whatever was never started is
  // skipped, and the first error stays the one that is reported.
  await browser?.close()
  await server?.close()
})

beforeEach(async () => {
  const context = await browser.newContext({ viewport: phone })
  page = await context.newPage()
  await page.goto(server.resolvedUrls!.local[0]!)
  await expectQuery({})
})

test('pages below keep what was typed and where they were scrolled to, and every way back leads through them', async () => {
  for (const name of ['a', 'b & c', '中']) {
    await leaveMark(name)
    // Without the encoding, the name "b & c" would be cut at its ampersand and arrive as "b ".
    await move('openPage', `/pages/note?name=${encodeURIComponent(name)}`)
    await expectQuery({ name })
  }

  await page.goBack()
  // Each mark was left on the page below the one then opened: "中" was typed on the page named "b &
  // c", "b & c" on the page named "a", and "a" on the home page. The way back therefore meets them
  // in reverse.
  await expectMark('中')
  await top(page).getByRole('button', { name: '%button.back%' }).click()
  await expectMark('b & c')
  await page.goBack()
  await expectMark('a')
  expect(await page.locator('.page').count()).toBe(1)
})

test('pages may close while the browser still comes back to one that refused to be left', async () => {
  const errors: string[] = []
  page.on('pageerror', ({ message }) => errors.push(message))
  for (const name of ['1', '2', '3']) await move('openPage', `/pages/note?name=${name}`)
  await expectQuery({ name: '3' })
  await top(page).getByLabel('Text').fill('stay')
  // The browser jumps two entries back while page 3 refuses to be left. In the middle of that,
  // after the first popstate, the stack itself closes two pages, which leads from 3 to 1. The
  // listener runs once, so later history events don't close more.
  await page.evaluate(() => {
    const stack = (window as unknown as { phone: Phone }).phone
    window.addEventListener('popstate', () => setTimeout(() => stack.goBack(2)), { once: true })
    window.history.go(-2)
  })
  await expectQuery({ name: '1' })
  // Opening a page and going back shows that history and stack still agree after the collision:
  // Back from 4 has to end on 1, not on one of the closed pages.
  await move('openPage', '/pages/note?name=4')
  await expectQuery({ name: '4' })
  await page.goBack()
  await expectQuery({ name: '1' })
  expect(errors).toEqual([])
})

test('a page may refuse to be left, by its arrow and by the browser', async () => {
  await move('openPage', '/pages/note?name=1')
  await expectQuery({ name: '1' })
  await top(page).getByLabel('Text').fill('stay')

  await page.goBack()
  await top(page).getByRole('button', { name: '%button.back%' }).click()
  await expectQuery({ name: '1' })

  await top(page).getByLabel('Text').fill('go')
  await page.goBack()
  await expectQuery({})
})

test('the browser’s Back asks the first page too, before it leaves the app', async () => {
  await top(page).getByLabel('Text').fill('stay')
  // Back is pressed only once the history stands at position 1, and after the refusal it has to
  // stand there again.
  await expect.poll(() => page.evaluate(() => history.state.position)).toBe(1)
  await page.goBack()
  await expect.poll(() => page.evaluate(() => history.state.position)).toBe(1)
  await expectQuery({})

  await top(page).getByLabel('Text').fill('go')
  await page.goBack()
  // A new browser page begins at about:blank, so this address proves that the app was really left.
  await expect.poll(() => page.url()).toBe('about:blank')
})

test('Back answers an open question with no, and the page below it stays', async () => {
  await top(page).getByLabel('Text').click()
  await answerByBack('On the first page?')
  await expectQuery({})
  await move('openPage', '/pages/note?name=1')
  await answerByBack('And on the second?')
  await expectQuery({ name: '1' })
})

test('a double tap on an answer takes nothing from the page below', async () => {
  await top(page).getByLabel('Text').fill('stay')
  const answer = ask('Sure?')
  // The second click of the pair comes when the first has already answered. Back is refused
  // afterwards just because the page below still holds "stay".
  await page.getByRole('alertdialog', { name: 'Sure?' }).getByRole('button').last().dblclick()
  expect(await answer).toBe(true)
  await page.goBack()
  await expectQuery({})
  expect(await top(page).getByLabel('Text').inputValue()).toBe('stay')
})

test('reloads keep the user on the page, and the way back still leads to the one before, asked about once', async () => {
  await move('openPage', '/pages/note?name=1')
  await move('openPage', '/pages/note?name=2')
  await expectQuery({ name: '2' })

  for (let reload = 1; reload <= 2; reload++) {
    await page.reload()
    await expectQuery({ name: '2' })
  }
  await top(page).getByLabel('Text').fill('ask')
  await top(page).getByRole('button', { name: '%button.back%' }).click()
  await page.getByRole('alertdialog', { name: 'Leave?' }).getByRole('button').last().click()
  await expectQuery({ name: '1' })
  // The question was answered on page 2. Page 1 holds no such text, so this Back has to reach the
  // home page without a dialog.
  await page.goBack()
  await expectQuery({})
})

test('the arguments of a confidential page stay out of the address, and a reload gives way to the home page', async () => {
  await move('openPage', '/pages/secret?code=123456')
  await expectQuery({ code: '123456' })
  await expect.poll(() => page.url()).toMatch(/\/pages\/secret$/)

  // The code was never part of the address, so a reload has nothing to fill the page with, and
  // home takes its place.
  await page.reload()
  await expectQuery({})
  await expect.poll(() => page.url()).toMatch(/\/pages\/home$/)
})

test('tabs stay alive under each other; switching to one closes what lay above, relaunching closes all', async () => {
  await leaveMark('home')
  await move('switchTab', '/pages/other')
  await move('openPage', '/pages/note?name=1')
  await expectQuery({ name: '1' })
  await move('switchTab', '/pages/home')
  await expectMark('home')
  // The two are the tabs home and other; the note that lay above them is gone.
  expect(await page.locator('.page').count()).toBe(2)

  await move('relaunch', '/pages/note?name=2')
  await expectQuery({ name: '2' })
  expect(await page.locator('.page').count()).toBe(1)
  await top(page).getByRole('button', { name: '%button.back%' }).click()
  await expectQuery({})
  // An empty field shows that this is a new home page: the one marked "home" was closed by
  // relaunching.
  await expect.poll(() => top(page).getByLabel('Text').inputValue()).toBe('')
})

test('what an opener says before the page listens is heard', async () => {
  await page.evaluate(() => {
    const channel = (window as unknown as { phone: Phone }).phone.openPage('/pages/note')
    // Sent in the same breath as the opening, before the page can have been set up. The exact list
    // below also demands that neither message comes twice and that their order holds.
    channel.emit('note', 'early')
    setTimeout(() => channel.emit('note', 'late'), 300)
  })
  await expect.poll(() => top(page).getByRole('listitem').allTextContents()).toEqual(['early', 'late'])
})

function move(how: 'openPage' | 'redirectTo' | 'relaunch' | 'switchTab', address: string) {
  // The void drops what the method returns: evaluate would otherwise wait for it and try to carry
  // it over to the test, and openPage returns a channel.
  return page.evaluate(([name, to]) => void (window as unknown as { phone: Phone }).phone[name](to), [
    how,
    address,
  ] as const)
}

/**
 * The promise stays open until the dialog is answered. Keep it, answer the dialog and await it
 * then; awaiting it at once would wait forever.
 */
function ask(title: string) {
  return page.evaluate(
    (question) => (window as unknown as { phone: Phone }).phone.showModal({ title: question }),
    title,
  )
}

async function answerByBack(title: string) {
  const answer = ask(title)
  // Back pressed before the dialog stands would be meant for the page instead of the question.
  await page.getByRole('alertdialog', { name: title }).waitFor()
  await page.goBack()
  expect(await answer).toBe(false)
}

async function expectQuery(query: Record<string, string>) {
  await expect
    .poll(async () => JSON.parse((await top(page).locator('output').textContent()) ?? ''))
    .toEqual(query)
}

async function leaveMark(text: string) {
  await top(page).getByLabel('Text').fill(text)
  // The browser cuts scrollTop to what can be scrolled, so the page's content must be at least 700
  // pixels taller than its frame for expectMark to find 700 again.
  await top(page)
    .locator('.page-content')
    .evaluate((element) => (element.scrollTop = 700))
}

async function expectMark(text: string) {
  await expect.poll(() => top(page).getByLabel('Text').inputValue()).toBe(text)
  await expect
    .poll(() =>
      top(page)
        .locator('.page-content')
        .evaluate((element) => element.scrollTop),
    )
    .toBe(700)
}
