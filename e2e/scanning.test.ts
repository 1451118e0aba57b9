/*
 * Takes codes through the app in a browser: scanned from a simulated camera into new records and
 * the Workbench, or saved as a picture and read back from it. showCodes only affects documents
 * loaded after it, so a test calls it first and then navigates or reloads. Each opening of the
 * camera uses up one code, so the order of the texts must match the order of the scans. The last
 * test replaces the phone's share function in the same way, with a list of answers that is used up
 * call by call.
 */
import type { Page } from 'playwright-core'
import { toDataURL } from 'qrcode'
import { expect, test } from 'vitest'
import { button, top, useApp } from './support.ts'

const app = useApp()

const create = (worksheet: string) =>
  `/m/pages/worksheets/worksheet-form/create?appId=orders&worksheetId=${worksheet}`

const field = (page: Page, id: string) => top(page).locator(`[data-field="stockCounts-${id}"]`)

/** Holds codes before the camera, another one each time that it opens. After the last, the user has forbidden it. */
async function showCodes(page: Page, texts: string[]) {
  // The pictures are made here in Node, because the script below runs in the page and can only be
  // handed plain data such as data URLs.
  const codes = await Promise.all(texts.map((text) => toDataURL(text, { width: 400 })))
  // This runs anew in every document with a full copy of the list, so a reload begins again at the
  // first code.
  await page.addInitScript((pictures) => {
    navigator.mediaDevices.getUserMedia = async () => {
      const source = pictures.shift()
      if (!source) throw new DOMException('Denied', 'NotAllowedError')
      const code = new Image()
      code.src = source
      await code.decode()
      const canvas = document.createElement('canvas')
      canvas.width = 1280
      canvas.height = 720
      const context = canvas.getContext('2d')!
      // The 400 pixel code sits in the middle: (1280 - 400) / 2 = 440 and (720 - 400) / 2 = 160.
      // It is drawn again every 50 ms because a canvas stream only yields a frame when something
      // is painted.
      setInterval(() => context.drawImage(code, 440, 160), 50)
      return canvas.captureStream()
    }
  }, codes)
}

test('codes fill in a new record before it is shown, and closing the scanner keeps them', async () => {
  const page = await app.enter('grace')
  // Each record takes two codes, first the shelf and then the product, so six codes last for three
  // records and the fourth finds the camera forbidden. A product is found by its label, HT-1007,
  // as well as by its row code, id-row-products-3.
  await showCodes(page, ['货架\nB9', 'HT-1007', 'A1', 'id-row-products-3', 'C3', 'identity'])
  await page.goto(app.address + create('stockCounts'))
  await field(page, 'product').getByText('Enamel teapot, blue').first().waitFor()
  // The line break in the code has become a space, since the field holds a single line.
  expect(await field(page, 'shelf').getByRole('textbox').inputValue()).toBe('货架 B9')
  await field(page, 'label').getByRole('img', { name: 'HT-1007' }).waitFor()

  await button(page, 'Submit and continue creating').click()
  await field(page, 'product').getByText('Sambal bajak, 12 jars').first().waitFor()

  // What only begins like one of our codes is a text, and no product has it.
  await button(page, 'Submit and continue creating').click()
  await page.getByText('Invalid code').waitFor()
  // The shelf was read before the code that failed, and it is kept.
  expect(await field(page, 'shelf').getByRole('textbox').inputValue()).toBe('C3')

  // From now on there is no camera.
  await button(page, 'Submit and continue creating').click()
  await page.getByText('The camera can’t be used').waitFor()
  // Going back closes the scanner only; the form of the new record must still be there.
  await page.goBack()
  await field(page, 'shelf').getByRole('textbox').waitFor()
  expect(await page.getByRole('dialog').count()).toBe(0)
})

test('a barcode is saved as a picture, and read from it again without a connection to anybody else', async () => {
  const count = (id: number) =>
    `/m/pages/worksheets/worksheet-form/index?appId=orders&worksheetId=stockCounts&recordId=stockCounts-${id}`
  const page = await app.enter('grace', { path: count(2) })
  const foreign: string[] = []
  page.on('request', (request) => {
    const { protocol, origin } = new URL(request.url())
    // Pictures from data: and blob: addresses don't go over the network, so only http and https
    // count.
    if (protocol.startsWith('http') && ![app.address, app.platformAddress].includes(origin))
      foreign.push(request.url())
  })
  await field(page, 'label').getByRole('button').click()
  await button(page, 'Download').waitFor()

  // Another window shows another code, and each keeps its own.
  const second = await page.context().newPage()
  await second.goto(app.address + count(1))
  await field(second, 'label').getByRole('button').click()
  await button(second, 'Download').waitFor()
  await second.close()

  // The tap comes before what draws the code.
  let arrive = () => {}
  // The executor runs at once, so `arrive` is the real resolve function before anything calls it.
  // Until then the route holds back the script that draws the barcode, and the click on Download
  // has to wait for it.
  const arrival = new Promise<void>((resolve) => (arrive = resolve))
  await page.route('**/JsBarcode*', (route) => arrival.then(() => route.continue()))
  await page.reload()
  // The wait begins before the click, or a quick download could be missed.
  const saving = page.waitForEvent('download')
  await button(page, 'Download').click()
  arrive()
  const saved = await saving
  expect(saved.suggestedFilename()).toBe('Label.png')

  await page.goto(app.address + create('products'))
  await button(page, 'Scan Barcode 条码').click()
  const chooser = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: 'Select from album' }).click()
  // The saved picture itself is read here, so HT-1007 can only come back if the drawing was
  // complete and belonged to this window's record.
  await (await chooser).setFiles(await saved.path())
  await expect.poll(() => top(page).getByLabel('Barcode 条码', { exact: true }).inputValue()).toBe('HT-1007')
  expect(foreign).toEqual([])
})

test('the Workbench shows what a code says, and opens an address only when asked to', async () => {
  const page = await app.enter('grace')
  await showCodes(page, ['Lantau 大嶼山', 'www.tavly.example'])
  // The page was already loaded when the camera was replaced, so it has to load again.
  await page.reload()
  await button(page, 'Scan').click()
  await page.getByText('Lantau 大嶼山').waitFor()
  await button(page, 'Sure').click()
  await button(page, 'Scan').click()
  await page.getByText('www.tavly.example').waitFor()
  await page.context().route('http://www.tavly.example/', (route) => route.fulfill({ body: 'Outside' }))
  const opened = page.context().waitForEvent('page')
  await button(page, 'Open').click()
  // The new page may be reported before it has left about:blank.
  expect((await opened).url()).toMatch(/tavly|about:blank/)
})

test('a visit is written at the customer’s door, and read by a colleague on another phone', async () => {
  const page = await app.enter('grace')
  const customer = '/m/pages/scan-code/redirect?recordId=customers-3&worksheetId=customers'
  // A plain text such as Wong brings up matches in a dialog, which is cancelled; the link to a
  // record then fills in the customer without a choice.
  await showCodes(page, ['Wong', app.address + customer])
  await page.goto(app.address + create('visits'))
  await top(page).getByLabel('Purpose', { exact: true }).fill('Autumn round')
  await button(page, 'Scan Customer').click()
  await page.getByRole('dialog').getByText('Mrs. Wong’s Kitchen').first().waitFor()
  await button(page, 'Cancel').click()
  await button(page, 'Scan Customer').click()
  await top(page).getByText('Mrs. Wong’s Kitchen').first().waitFor()
  await top(page).getByRole('button', { name: /^From/ }).click()
  await button(page, 'Sure').click()
  await top(page).getByText('香港金鐘道93號').waitFor()

  await top(page)
    .getByRole('button', { name: /^What was agreed/ })
    .click()
  await button(page, 'Bulleted list').click()
  await top(page).getByRole('textbox').pressSequentially('More tea')
  await button(page, 'Save').click()
  const created = page.waitForResponse((response) => response.url().endsWith('/visits/records'))
  await top(page).getByRole('main').getByRole('button', { name: 'Sure' }).click()
  // The colleague opens the record by the id from this response, so what they see has come from
  // the server.
  const { id } = (await (await created).json()).data

  const path = `/m/pages/worksheets/worksheet-form/index?appId=orders&worksheetId=visits&recordId=${id}`
  const colleague = await app.enter('priya', { path })
  await top(colleague).getByText('Mrs. Wong’s Kitchen').first().waitFor()
  await top(colleague).getByText('香港金鐘道93號').waitFor()
  await top(colleague).getByRole('listitem').getByText('More tea').waitFor()
})

test('from an iPhone’s home screen a file goes to the phone’s own sheet, and only a taken one is called saved', async () => {
  const page = await app.enter('grace')
  await page.addInitScript(() => {
    // The touch was too long ago, then the user closes the sheet, then they take the file.
    const answers = ['NotAllowedError', 'AbortError']
    const share = async ({ files }: { files: File[] }) => {
      const failure = answers.shift()
      if (failure) throw new DOMException(files[0]!.name, failure)
    }
    // Both are read-only on a real navigator, so assigning to them wouldn't work; they have to be
    // defined anew.
    Object.defineProperties(navigator, { standalone: { value: true }, share: { value: share } })
  })
  await page.goto(
    `${app.address}/m/pages/worksheets/worksheet-form/index?appId=orders&worksheetId=stockCounts&recordId=stockCounts-2`,
  )
  await field(page, 'label').getByRole('button').click()
  await button(page, 'Download').click()
  // The first answer is NotAllowedError, so the app asks for a fresh touch. Sure provides it and
  // shares again, which meets AbortError: the dialog goes and nothing is called saved. Only the
  // next Download finds the list empty and succeeds.
  await page.getByRole('alertdialog').getByText('Label').waitFor()
  await button(page, 'Sure').click()
  await page.getByRole('alertdialog').waitFor({ state: 'detached' })
  expect(await page.getByText('Save Successful').count()).toBe(0)
  await button(page, 'Download').click()
  await page.getByText('Save Successful').waitFor()
})
