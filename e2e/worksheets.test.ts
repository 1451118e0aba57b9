/*
 * Opens worksheets by their address in a browser page and checks lists, grids, views and record
 * pages, above all that records are neither lost, doubled nor asked for needlessly.
 * `openWorksheet` signs a person in and loads the page, `watchPages` notes the list pages
 * requested, and `readAll` scrolls until it has gathered the expected number of titles. Listeners
 * and routes have to be in place before the step that causes a request, so many tests keep a
 * promise first, act, and await it afterwards.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import type { PersonId } from '../server/demo/people.ts'
import { phone, top, useApp } from './support.ts'

const app = useApp()

/**
 * `prepare` runs after the entry but before the worksheet is loaded, so its listeners and routes
 * catch even the first request for records. It may return a promise or a plain value.
 */
async function openWorksheet(
  person: PersonId,
  appId: string,
  worksheetId: string,
  prepare?: (page: Page) => unknown,
) {
  const page = await app.enter(person)
  await prepare?.(page)
  await page.goto(
    `${app.address}/m/pages/worksheets/worksheet-table/index?appId=${appId}&worksheetId=${worksheetId}`,
  )
  return page
}

const cards = (page: Page) => top(page).getByRole('article')
const titles = (page: Page) => cards(page).locator('strong').allTextContents()
/**
 * The path has to end there, so a call for a single record, which has an id after `/records`, does
 * not count.
 */
const isRecordsCall = (url: URL) => url.pathname.endsWith('/records')

/**
 * The numbers of the pages that lists ask for, as they come in. A record's page asks for all its neighbours at once, and a list
 * whether it still holds a changed record.
 */
function watchPages(page: Page): string[] {
  const pages: string[] = []
  page.on('request', (request) => {
    const url = new URL(request.url())
    if (isRecordsCall(url) && !['1', '1000'].includes(url.searchParams.get('size')!))
      pages.push(url.searchParams.get('page') ?? '')
  })
  // The array is handed out while still empty and grows with each request, so callers poll it or
  // compare it later.
  return pages
}

/**
 * The wheel acts on whatever lies under the mouse, so the mouse goes to the middle of the screen
 * first.
 */
async function scroll(page: Page, by: number) {
  await page.mouse.move(phone.width / 2, phone.height / 2)
  await page.mouse.wheel(0, by)
}

/** The titles of all cards from top to bottom. Only those near the screen are in the document at a time. */
async function readAll(page: Page, count: number) {
  // Titles are kept by their place in the whole list, not by their text. A record drawn twice at
  // different places therefore counts twice, and callers can detect it by putting the titles into
  // a set.
  const titleByPlace = new Map<number, string>()
  // Rows move by parts of a pixel when others are drawn above them.
  const isKnown = (place: number) => [...titleByPlace.keys()].some((known) => Math.abs(known - place) < 5)
  let step = 0
  await expect
    .poll(
      async () => {
        // A card within 5 pixels of a known place is the same card seen again.
        for (const [place, title] of await cards(page).evaluateAll(locate))
          if (!isKnown(place)) titleByPlace.set(place, title)
        // A busy phone leaves out what flies by. It is there the next time.
        await scroll(page, step++ % 20 ? 400 : -100_000)
        return titleByPlace.size
      },
      { timeout: 20_000, interval: 30 },
    )
    .toBe(count)
  // The map holds the titles in the order they were seen, which the jumps mix up. Sorting by place
  // restores the order on the screen.
  return [...titleByPlace].sort(([one], [other]) => one - other).map(([, title]) => title)
}

/**
 * Runs inside the browser, so it can use only its argument and what the page itself offers. Adding
 * the scroll position makes a place independent of scrolling: a card 120 pixels down with the list
 * scrolled by 800 is at 920, and after scrolling to 1000 it is at -80, which again gives 920.
 */
function locate(elements: Element[]): [place: number, title: string][] {
  return elements.map((card) => {
    const list = card.closest('.kt-scroll-list')!
    const place = card.getBoundingClientRect().top + list.scrollTop
    return [place, card.querySelector('strong')!.textContent]
  })
}

test('45 records come in three pages, each once and in order, however wildly one scrolls', async () => {
  let pages: string[] = []
  const page = await openWorksheet('grace', 'orders', 'customers', (page) => (pages = watchPages(page)))
  await top(page).getByPlaceholder('Search total 45 Rows').waitFor()

  await expect
    .poll(
      async () => {
        // Each round overshoots in both directions, so the same page would be asked for repeatedly
        // if the list did not remember what is loaded or under way.
        for (const by of [3000, -500, 5000, -9000, 9000]) await scroll(page, by)
        return pages
      },
      { timeout: 20_000 },
    )
    .toEqual(['1', '2', '3'])

  const names = await readAll(page, 45)
  expect(new Set(names).size).toBe(45)
  expect([names.at(0), names.at(-1)]).toEqual(['Zephyr Sailing', 'Blue Anchor Café'])
  // Reading all cards scrolled through the list again, and even that must not have caused another
  // request.
  expect(pages).toEqual(['1', '2', '3'])
})

test('a page that failed is asked for again, and nothing is missing or doubled', async () => {
  const page = await openWorksheet('grace', 'orders', 'customers', async (page) => {
    // The counter is 0 at the first request for page 2, which is cut off. Every later one goes
    // through.
    let refusals = 0
    await page.route(
      (url) => isRecordsCall(url) && url.searchParams.get('page') === '2',
      (route) => (refusals++ ? route.continue() : route.abort()),
    )
  })
  // The wait starts before scrolling, since the failure may come at once.
  const failure = page.waitForEvent('requestfailed')
  await cards(page).first().waitFor()
  await scroll(page, 3000)
  await failure
  await top(page).getByRole('button', { name: 'Retry' }).click()
  expect(new Set(await readAll(page, 45)).size).toBe(45)
})

test('a late page of one view never lands in another', async () => {
  let release = () => {}
  // Page 2 of the first view stays on hold until `release` is called, long enough to switch to
  // another view.
  const held = new Promise<void>((resolve) => (release = resolve))
  const page = await openWorksheet('grace', 'orders', 'customers', (page) =>
    page.route(
      (url) => isRecordsCall(url) && url.searchParams.get('page') === '2',
      async (route) => {
        await held
        await route.continue()
      },
    ),
  )
  const secondPage = page.waitForRequest((request) => request.url().includes('page=2'))
  await cards(page).first().waitFor()
  await scroll(page, 3000)
  // Only when the request has left may the view change, or there would be no late page.
  await secondPage

  const firstPage = page.waitForResponse((response) => response.url().includes('page=1'))
  await top(page).getByRole('tab', { name: 'My customers' }).click()
  // The second view's own answer supplies the expected total and titles, so the test needs no list
  // of its own.
  const { data } = await (await firstPage).json()
  const latePage = page.waitForResponse((response) => response.url().includes('page=2'))
  release()
  // The late page has arrived in full before the list is read, so its records would have had their
  // chance to get in.
  await (await latePage).finished()

  expect(data.total).toBeLessThan(20)
  const expected = data.records.map(({ title }: { title: string }) => title)
  // `readAll` needs exactly `data.total` cards. A record of the other view would spoil either the
  // number or the order.
  expect(await readAll(page, data.total)).toEqual(expected)
  await top(page).getByPlaceholder(`Search total ${data.total} Rows`).waitFor()
})

test('a search shows what it finds; clearing it shows everything again, and leaves the next tap alone', async () => {
  const page = await openWorksheet('grace', 'orders', 'customers')
  const search = top(page).getByRole('searchbox')
  await search.fill('kopi')
  await search.press('Enter')
  await expect.poll(() => titles(page)).toEqual(['Kopi Senja ☕'])
  await top(page).getByRole('button', { name: 'Clear' }).click()
  await top(page).getByPlaceholder('Search total 45 Rows').waitFor()

  // The grid shows what is searched for, also when the tap comes before the field has told that it is empty.
  await search.fill('kopi')
  await search.press('Enter')
  await expect.poll(() => titles(page)).toEqual(['Kopi Senja ☕'])
  const openGrid = async (customer: string) => {
    await top(page).getByRole('button', { name: 'Worksheet View' }).click()
    await top(page).getByRole('cell', { name: customer }).waitFor()
  }
  await openGrid('Kopi Senja ☕')
  // `openGrid` has already waited for a cell with data, so zero means that the other customer was
  // filtered out.
  expect(await top(page).getByRole('cell', { name: 'Studio Nine' }).count()).toBe(0)
  await page.goBack()
  await search.fill('')
  await openGrid('Studio Nine')
  await page.goBack()

  // One tap has to be enough. If it were swallowed, the address would not change and the wait
  // would run out.
  await top(page).getByRole('button', { name: 'Create' }).click()
  await page.waitForURL(/worksheet-form\/create/)
})

test('a record changed on its page is changed in the list and in the grid, which stay where they were', async () => {
  const page = await openWorksheet('grace', 'orders', 'customers')
  // Waits until 'Save' is gone before going back, so the change is through by then. The watching
  // starts just before the step back and notes only what the return itself asks for.
  async function rename(name: string) {
    await top(page).getByLabel('Customer', { exact: true }).fill(name)
    const save = top(page).getByRole('button', { name: 'Save' })
    await save.click()
    await save.waitFor({ state: 'detached' })
    const pages = watchPages(page)
    await page.goBack()
    return pages
  }
  await cards(page).filter({ hasText: 'Studio Nine' }).click()
  const listPages = await rename('Studio Ten')
  await cards(page).filter({ hasText: 'Studio Ten' }).waitFor()
  // The new title is in the list, yet no page was loaded again.
  expect(listPages).toEqual([])

  await top(page).getByRole('button', { name: 'Worksheet View' }).click()
  await top(page).getByRole('cell', { name: 'Studio Ten' }).click()
  const gridPages = await rename('Studio Eleven')
  await top(page).getByRole('cell', { name: 'Studio Eleven' }).waitFor()
  expect(gridPages).toEqual([])
})

test('the worksheet and the view that one switched to are there after a reload', async () => {
  const page = await openWorksheet('grace', 'orders', 'customers')
  await top(page).getByRole('button', { name: 'Switch' }).click()
  await page.getByRole('dialog').getByRole('button', { name: 'Orders' }).click()
  await top(page).getByRole('tab', { name: 'To be paid' }).click()
  // A reload starts from the address, which was opened with `customers` and has to name `orders`
  // by now.
  await page.waitForURL(/worksheetId=orders/)
  await page.reload()
  await top(page).getByRole('tab', { name: 'To be paid', selected: true }).waitFor()
  await top(page).getByPlaceholder('Search total 55 Rows').waitFor()
})

test('a start on a calendar asks for nothing in vain', async () => {
  const page = await openWorksheet('grace', 'projects', 'tasks')
  await top(page).getByRole('tab', { name: 'This month' }).click()
  await page.waitForURL(/viewType=CALENDAR/)
  await page.reload()
  // Whoever asks for the same takes the answer away.
  await expect.poll(() => page.evaluate(() => window.answersAhead?.size)).toBe(0)
})

test('who may not add records sees no button for it', async () => {
  const administrator = await openWorksheet('grace', 'stock', 'movements')
  // The button is first seen by someone who may add records, which proves that the name looked for
  // below is right.
  await top(administrator).getByRole('button', { name: 'Create' }).waitFor()
  const member = await openWorksheet('xiaoming', 'stock', 'movements')
  await cards(member).first().waitFor()
  expect(await top(member).getByRole('button', { name: 'Create' }).count()).toBe(0)
})

test('who adds and moves views comes back to the records as they were, and finds the new view', async () => {
  const page = await openWorksheet('grace', 'projects', 'tasks')
  await cards(page).first().waitFor()
  const pages = watchPages(page)
  await top(page).getByRole('button', { name: 'Setting' }).click()
  await top(page).getByRole('button', { name: 'Add To View' }).click()
  await page.getByRole('dialog').getByRole('button', { name: 'Worksheet View' }).click()
  await page.getByText('Create Successful').waitFor()
  // Moves the first view, the one being shown, down by one place. Back on the records it must be
  // the second tab, index 1, and still be selected.
  await top(page)
    .getByRole('button', { name: /^Group Sort/ })
    .first()
    .press('ArrowDown')
  await page.goBack()
  await expect.poll(() => top(page).getByRole('tab').nth(1).getAttribute('aria-selected')).toBe('true')
  expect(pages).toEqual([])
  await top(page).getByRole('tab', { name: 'View 4' }).click()
  await cards(page).first().waitFor()
})

test('a turned phone shows the same records, however far one has scrolled', async () => {
  const page = await openWorksheet('grace', 'orders', 'customers')
  await top(page).getByRole('button', { name: 'Worksheet View' }).click()
  const row = top(page).getByRole('row', { name: /^元朗榮華餅家/ })
  // Gives the distance from the top of the screen, or undefined while the row is not drawn.
  const heightOf = async () => (await row.boundingBox())?.y
  // Rows are drawn only as one gets near them, so the last one is scrolled to again and again
  // until the wanted row exists.
  await expect
    .poll(async () => {
      await top(page).getByRole('row').last().scrollIntoViewIfNeeded()
      return row.count()
    })
    .toBe(1)
  await row.evaluate((element) => element.scrollIntoView())
  await page.setViewportSize({ width: phone.height, height: phone.width })
  // After the turn the screen is as high as the phone was wide. The row stood at the top and has
  // to remain in the upper half, without slipping out above.
  await expect.poll(heightOf).toBeLessThan(phone.width / 2)
  expect(await heightOf()).toBeGreaterThanOrEqual(0)
})

test('the grid of 120 fields reaches its last column, and a row opens its record', async () => {
  const page = await openWorksheet('grace', 'projects', 'inspections')
  await top(page).getByRole('button', { name: 'Worksheet View' }).click()
  const columns = top(page).getByRole('columnheader')
  await columns.first().waitFor()
  // Of 120 columns fewer than 12 may be drawn at a time, so the last one has to appear by
  // scrolling.
  expect(await columns.count()).toBeLessThan(12)
  await columns.first().hover()
  await page.mouse.wheel(100_000, 0)
  await columns.filter({ hasText: 'Owner' }).waitFor()
  await top(page).getByRole('row').nth(2).click()
  await page.waitForURL(/worksheet-form\/index/)
})

// The number says how many requests are expected ahead: application, worksheet and records or
// record make 3. A new record has nothing to load, which leaves 2.
test.each([
  ['a worksheet', 'worksheet-table/index', '&viewId=customers-view-1', 3],
  ['a record', 'worksheet-form/index', '&viewId=customers-view-1&recordId=customers-1', 3],
  ['a new record', 'worksheet-form/create', '', 2],
])('what %s shows is asked for before the app is there, and once', async (_, path, more, count) => {
  const page = await app.enter('chikeung')
  // His account speaks another language than his phone. Who leaves before the app knows that is asked for everything again.
  await expect.poll(() => page.evaluate(() => localStorage.getItem('locale'))).toBe('zh-hk')
  const asked: string[] = []
  page.on('request', (request) => {
    const { pathname, searchParams } = new URL(request.url())
    // A record's neighbours come after it.
    if (searchParams.get('size') === '1000') return
    if (/\/(applications|worksheets)\/(orders|customers)(\/records(\/\S+-1)?)?$/.test(pathname))
      asked.push(pathname)
  })
  let start = () => {}
  // The app's main script is held back until `start` is called. Requests seen before that cannot
  // come from the app.
  const isHeld = new Promise<void>((resolve) => (start = resolve))
  await page.route(/assets\/index-.*\.js$/, (route) => isHeld.then(() => route.continue()))
  // The connection may break meanwhile.
  await page.route(/applications\/orders$/, (route) => route.abort(), { times: 1 })

  // Waiting for the page to load, as `goto` does by default, would never end while the script is
  // held.
  await page.goto(`${app.address}/m/pages/worksheets/${path}?appId=orders&worksheetId=customers${more}`, {
    waitUntil: 'commit',
  })
  await expect.poll(() => asked.length).toBe(count)
  start()
  await (
    path.includes('form') ? top(page).getByLabel('Customer', { exact: true }) : cards(page).first()
  ).waitFor()
  // The one more is the application, whose first request was cut off and had to be repeated. With
  // 3 expected ahead that makes 4, so nothing else was asked for twice.
  expect(asked).toHaveLength(count + 1)
})

test('a tap on the view that is shown asks for its records again', async () => {
  const page = await openWorksheet('grace', 'orders', 'customers')
  await cards(page).first().waitFor()
  // Leaves the top of the list, so that the first record found at the end shows that the list went
  // back there.
  await scroll(page, 3000)
  const again = page.waitForRequest((request) => request.url().includes('page=1'))
  await top(page).getByRole('tab', { name: 'All customers' }).click()
  await again
  await cards(page).getByRole('button', { name: 'Zephyr Sailing' }).waitFor()
})
