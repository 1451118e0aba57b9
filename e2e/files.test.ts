/*
 * Drives the form pages in a real browser to check how pictures, files and signatures travel with
 * a record. The helpers build files in memory and hand them to the page through the browser's file
 * chooser, so nothing is read from disk. Many tests hold or cut a request first, act on the page
 * while the upload hangs or fails, and then save. What was kept is mostly judged after a reload,
 * when the page has to get it from the server again.
 */
import { Buffer } from 'node:buffer'
import type { Locator, Page } from 'playwright-core'
import { describe, expect, test } from 'vitest'
import { button, phone, top, useApp } from './support.ts'

const app = useApp()

const create = (worksheet: string) =>
  `/m/pages/worksheets/worksheet-form/create?appId=orders&worksheetId=${worksheet}`

const record = (application: string, worksheet: string, id: string) =>
  `/m/pages/worksheets/worksheet-form/index?appId=${application}&worksheetId=${worksheet}&recordId=${id}`

/** Some forms ask where the phone is. */
const geolocation = { latitude: 22.28, longitude: 114.16 }

/**
 * The bytes are the same for every name, so tests tell pictures apart by name alone.
 */
const picture = (name: string) => ({
  name,
  mimeType: 'image/svg+xml',
  buffer: Buffer.from(
    `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 4 3"><path d="M0 0h4v3H0z"/></svg>`,
  ),
})
/**
 * Passing '' as the content makes a file of zero bytes, which one test uploads on purpose.
 */
const text = (name: string, content = 'Turn clockwise.') => ({
  name,
  mimeType: 'text/plain',
  buffer: Buffer.from(content),
})

/**
 * A heading matches on part of its name, whatever the case: 'signature' finds “Customer’s
 * signature”. A name that fits two headings on one form would find both items.
 */
const field = (page: Page, name: string) =>
  top(page).locator('.form-item', { has: page.getByRole('heading', { name }) })

async function choose(
  page: Page,
  opener: Locator,
  files: { name: string; mimeType: string; buffer: Buffer }[],
) {
  // The wait begins before the click, because the chooser may open before click() returns and the
  // event would then be missed.
  const chooser = page.waitForEvent('filechooser')
  await opener.click()
  await (await chooser).setFiles(files)
}

async function addPictures(page: Page, name: string, files: ReturnType<typeof picture>[]) {
  // Pictures take two steps, since Upload first offers where to take them from and only the album
  // entry opens the chooser. For files, Upload opens it directly, as addFiles shows.
  await field(page, name)
    .getByRole('button', { name: /^Upload/ })
    .click()
  await choose(page, button(page, 'Select from album'), files)
}

const addFiles = (page: Page, name: string, files: ReturnType<typeof text>[]) =>
  choose(page, field(page, name).getByRole('button', { name: /^Upload/ }), files)

async function sign(page: Page) {
  const paper = page.getByRole('dialog').locator('canvas')
  // The pen is there, and the drawer has come to a rest.
  await button(page, 'Sign with my name').waitFor()
  // A trial click waits until the canvas is visible, still and uncovered, but presses nothing. The
  // box read next is therefore the final one, and no stray dot lands on the paper.
  await paper.click({ trial: true })
  const { x, y } = (await paper.boundingBox())!
  await page.mouse.move(x + 40, y + 60)
  await page.mouse.down()
  // Five steps send intermediate moves, so the pen gets a path and not one jump. The offsets count
  // from the corner of the canvas, which must be larger than 160 by 120 for the stroke to stay on
  // it.
  await page.mouse.move(x + 160, y + 120, { steps: 5 })
  await page.mouse.up()
}

test('people who add pictures to one record at the same time keep them all', async () => {
  const path = record('orders', 'products', 'products-4')
  const pages = await Promise.all([app.enter('grace', { path }), app.enter('priya', { path })])
  // Both uploads finish before either page saves, so the second save comes from a form that was
  // opened before the first one was stored.
  for (const [index, page] of pages.entries()) {
    await addPictures(page, 'Photos', [picture(`side-${index}.svg`)])
    await button(page, `side-${index}.svg`).waitFor()
  }
  for (const page of pages) {
    await button(page, 'Save').click()
    await page.getByText('Update Successful').waitFor()
  }
  // The page that saved last must show side-0.svg from the other person next to its own
  // side-1.svg. A save that sent its own list as the whole truth would lose the former.
  for (const index of pages.keys()) await button(pages[1]!, `side-${index}.svg`).waitFor()
})

test('pictures and a signature are saved with a record, and a refused signature can be sent again', async () => {
  const page = await app.enter('grace', { path: create('visits'), permissions: ['geolocation'], geolocation })
  await top(page).getByLabel('Purpose').fill('Autumn catalogue')
  await field(page, 'From').getByRole('button').click()
  await page.getByRole('dialog').getByRole('button', { name: 'Sure' }).click()
  await addPictures(page, 'Photos', [picture('shop.svg'), picture('shelf.svg')])
  await button(page, 'shelf.svg').waitFor()

  await button(page, 'Customer’s signature').click()
  await button(page, 'Sure').click()
  // On a phone held sideways, there is room for the whole paper. What is written then is still whole when it is turned back.
  await page.setViewportSize({ width: phone.height, height: phone.width })
  // Measures the gap between the lower edge of the paper and the top of the button. With the paper
  // at 20, 250 high, and the button at 300, it is 30; a negative result means that they overlap.
  const roomBelow = async () => {
    const paper = await page.getByRole('dialog').locator('canvas').boundingBox()
    return (await button(page, 'Sure').boundingBox())!.y - paper!.y - paper!.height
  }
  await expect.poll(roomBelow).toBeGreaterThan(0)
  await sign(page)
  // The data URL encodes the size of the bitmap as well as its pixels, so equal strings mean that
  // the drawing was neither cleared, scaled nor cropped.
  const drawn = () =>
    page
      .getByRole('dialog')
      .locator('canvas')
      .evaluate((paper: HTMLCanvasElement) => paper.toDataURL())
  const signature = await drawn()
  await page.setViewportSize(phone)
  // Waits for a frame and a task after it, which gives the page time to react to the new size.
  // Read any sooner, the canvas could match simply because nothing had happened yet.
  await page.evaluate(() => new Promise((shown) => requestAnimationFrame(() => setTimeout(shown))))
  expect(await drawn()).toBe(signature)
  // Only the first upload is cut. The second Sure sends the same signature without drawing it
  // again.
  await page.route('**/attachments', (route) => route.abort(), { times: 1 })
  await button(page, 'Sure').click()
  await page.getByText('Service error, please try again').waitFor()
  await button(page, 'Sure').click()
  // The keyboard goes on where the signature stands now.
  await field(page, 'signature').locator(':focus').waitFor()

  // Whoever closes the paper gives up what is on its way, and signs anew.
  let arrive = () => {}
  // The request is neither answered nor cut here. Its continuation is stored in arrive, and the
  // test lets it go when the next signature is already on the paper.
  await page.route('**/attachments', (route) => void (arrive = () => void route.continue()), { times: 1 })
  const rewrite = async () => {
    await field(page, 'signature').locator('.picture').click()
    await button(page, 'rewrite').click()
    await sign(page)
  }
  await rewrite()
  const sent = page.waitForRequest('**/attachments')
  await button(page, 'Sure').click()
  // Close has to come while the upload is under way, so the test first makes sure that the request
  // has left.
  await sent
  await button(page, 'Close').click()
  await rewrite()
  const arrived = page.waitForResponse('**/attachments')
  // The answer to the abandoned upload comes in while the new signature waits for its Sure. It
  // must not close the drawer or take the place of the new one.
  arrive()
  await arrived
  // This wait starts after the old response has arrived, so it can only be met by the upload of
  // the new signature.
  const second = page.waitForResponse('**/attachments')
  await button(page, 'Sure').click()
  await second
  await page.getByRole('dialog').waitFor({ state: 'detached' })

  const created = page.waitForResponse((response) => response.url().endsWith('/visits/records'))
  // The search is limited to the main part of the form, since drawers have a button called Sure as
  // well.
  await top(page).getByRole('main').getByRole('button', { name: 'Sure' }).click()
  const { id } = (await (await created).json()).data
  await page.goto(`${app.address}${record('orders', 'visits', id)}`)
  await button(page, 'shop.svg').waitFor()
  await button(page, 'Delete shop.svg').click()
  await button(page, 'Delete Customer’s signature').click()
  await button(page, 'Save').click()
  await page.getByText('Update Successful').waitFor()
  await page.reload()
  // Waiting for the picture that was kept shows that the record has loaded. count() doesn't wait,
  // so the zeros below would also hold on a page that is still empty.
  await button(page, 'Delete shelf.svg').waitFor()
  expect(await button(page, 'shop.svg').count()).toBe(0)
  expect(await button(page, 'Delete Customer’s signature').count()).toBe(0)
})

describe('a file', () => {
  test('whose line breaks says so and is sent again; until then nothing is saved without it', async () => {
    const page = await app.enter('grace', { path: create('products') })
    await top(page).getByLabel('Product', { exact: true }).fill('Kettle')
    await top(page).getByLabel('Price').fill('90')
    // File contents go to the bare address of the platform. One request is cut, so one of the two
    // files fails and the other goes through.
    await page.route(`${app.platformAddress}/`, (route) => route.abort(), { times: 1 })
    // The names and contents are awkward on purpose: quotation marks, sixty wide characters, an
    // ending in capitals, and a file without a single byte.
    await addFiles(page, 'Instructions', [text(`"quoted" ${'长'.repeat(60)}.TXT`), text('empty', '')])
    await field(page, 'Instructions').getByText('Upload failed').waitFor()
    await button(page, 'Sure').click()
    await page.getByText('A file could not be uploaded').waitFor()
    await button(page, 'Retry').click()
    await expect.poll(() => field(page, 'Instructions').locator('.file-row').count()).toBe(2)

    const sent = page.waitForRequest((request) => request.url().endsWith('/products/records'))
    await button(page, 'Sure').click()
    // Both files reach the record as strings in one list, the one that was sent again included.
    expect((await sent).postDataJSON().fields['products-manual']).toEqual([
      expect.any(String),
      expect.any(String),
    ])
  })

  test('on its way is given up by Cancel, and the record stays as it was', async () => {
    const page = await app.enter('grace', { path: record('orders', 'orders', 'orders-1') })
    // The handler never settles the route, so the upload stays on its way for as long as the page
    // lives.
    await page.route(`${app.platformAddress}/`, () => {})
    await addFiles(page, 'Papers', [text('late.txt')])
    await field(page, 'Papers').getByText('uploading').waitFor()
    await button(page, 'Cancel').click()
    // Once Save has gone, the form is back to showing the record, and the text of the field is
    // what remains after Cancel.
    await button(page, 'Save').waitFor({ state: 'hidden' })
    expect(await field(page, 'Papers').innerText()).not.toContain('late.txt')
  })

  test('is downloaded once, which the record’s log learns, and leaves the phone with its user', async () => {
    const page = await app.enter('grace', { path: record('leave', 'staff', 'staff-1') })
    const logged = page.waitForRequest((request) => request.url().endsWith('/staff-1/logs'))
    await button(page, 'Download Contract 2024.pdf').click()
    await button(page, 'Download Now').click()
    await button(page, 'Open File').waitFor()
    expect((await logged).postDataJSON()).toMatchObject({
      event: 'RECORD_EXPORT_ATTACHMENT',
      data: { componentId: 'staff-contract', oldValue: 'Contract 2024.pdf' },
    })
    await page.reload()
    // After a reload the file can still be opened without another download, so the phone has kept
    // it. The end of the test checks that signing out removes it.
    await button(page, 'Open File').waitFor()

    await page.goto(`${app.address}/m/pages/settings/system/index`)
    await button(page, 'Log Out').click()
    await button(page, 'Sure').click()
    await page.getByPlaceholder('Password').waitFor()
    // The sign-in page is awaited first, so the list of caches is read after signing out has run
    // its course.
    expect(await page.evaluate(() => caches.keys())).toEqual([])
  })

  test('and a picture belong to a row as they do to a record', async () => {
    const page = await app.enter('grace', { path: record('leave', 'staff', 'staff-1') })
    await button(page, 'new data').click()
    await top(page).getByLabel('Thing').fill('Camera')
    await addPictures(page, 'Photo', [picture('camera.svg')])
    await addFiles(page, 'Receipt', [text('receipt.txt')])
    await button(page, 'Delete receipt.txt').waitFor()
    await button(page, 'Delete camera.svg').waitFor()
    // The field takes one picture.
    expect(
      await field(page, 'Photo')
        .getByRole('button', { name: /^Upload/ })
        .count(),
    ).toBe(0)
    // The first Save puts the row into the form, the second sends the record with the row in it.
    await button(page, 'Save').click()
    await button(page, 'Save').click()
    await page.getByText('Update Successful').waitFor()
    await page.reload()
    await top(page)
      .getByRole('row', { name: /Camera/ })
      .click()
    await button(page, 'Delete receipt.txt').waitFor()
    await button(page, 'Delete camera.svg').waitFor()
  })
})

test('whoever fills in a public form adds pictures and files, in its rows too, and needs no account', async () => {
  const page = await app.open('/m/pages/share/form/index?shareId=a0d7f3e9c1b5280d6e4f1c9a7b3e5d20')
  const tokens: (string | undefined)[] = []
  // Notes the authorization header of each request from here on, and undefined where there is
  // none. Dropping the empty entries at the end must leave nothing: [undefined, undefined] becomes
  // [].
  page.on('request', (request) => tokens.push(request.headers().authorization))
  await addPictures(page, 'Pictures of the goods', [picture('crate.svg')])
  await button(page, 'crate.svg').waitFor()
  await button(page, 'new data').click()
  await top(page).getByLabel('What is in it').fill('Lamps')
  await addFiles(page, 'Customs papers', [text('customs.txt')])
  await button(page, 'Delete customs.txt').waitFor()
  await button(page, 'Save').click()
  await top(page).getByText('1 appendix').waitFor()
  expect(tokens.filter(Boolean)).toEqual([])
})
