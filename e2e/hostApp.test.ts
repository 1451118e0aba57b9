/*
 * Opens the app as a page inside a host app, which is played by an object placed in the browser
 * before any script of the page runs. It passes launch data, answers when asked for a code, and
 * can keep a package that is compared with the published version. The tests check who is signed
 * in, above all when several windows share one browser context and its storage, and when a package
 * is installed. The object notes what it was asked to do, and the tests read those notes back.
 */
import { createHash } from 'node:crypto'
import { once } from 'node:events'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import type { Page } from 'playwright-core'
import { expect, onTestFinished, test } from 'vitest'
import { emailOf, password, type PersonId } from '../server/demo/people.ts'
import { button, signInOn, top, useApp } from './support.ts'

const app = useApp()

interface Host {
  launch: object
  /** What the host app answers when it is asked for its user. */
  code?: string
  /** The version of the package that it keeps; without one it keeps none. */
  version?: number
}

interface Double {
  /**
   * Each entry is a pair of the event and its data, in the order of sending.
   */
  sent: unknown[]
  /**
   * Holds the full text of each package, so a test can compare contents and not just the number of
   * installs.
   */
  installed: string[]
}

/** Plays a host app that opens this one. */
async function hostWith(host: Host, phone?: Page): Promise<Page> {
  // Given a page, the host opens a second window in the same context, so both share what the
  // browser stores. Without one it starts from app.open().
  const page = (await phone?.context().newPage()) ?? (await app.open())
  // The function is carried over to the page and can't see variables of the test, so the host is
  // passed as an argument. It runs again on each load, which means that a reload starts with empty
  // notes.
  await page.addInitScript(({ launch, code, version }: Host) => {
    const listeners: ((event: string, data: unknown) => void)[] = []
    const double: Double = { sent: [], installed: [] }
    const packages = {
      installed: async () => ({ code: 0, versionInfo: { code: version } }),
      // push() returns the new length, which is at least 1, so '&& 0' always yields the code 0:
      // the first install gives 1 && 0, that is 0.
      install: async (_: string, file: Blob) => ({ code: double.installed.push(await file.text()) && 0 }),
      onEvent() {},
      close() {},
    }
    Object.assign(globalThis, {
      double,
      hostApp: {
        launch,
        packages: version && packages,
        onEvent: (listener: (typeof listeners)[0]) => listeners.push(listener),
        // Any event is answered under its own name with the code. If the host has none, the code
        // is undefined.
        async send(event: string, data: unknown) {
          double.sent.push([event, data])
          for (const listener of listeners) listener(event, { code })
        },
        quit() {},
      },
    })
  }, host)
  await page.goto(`${app.address}/m/`)
  return page
}

/**
 * Returns a copy as it is at this moment, so it has to be read after the step that is being
 * checked.
 */
const doubleOf = (page: Page) => page.evaluate(() => (globalThis as unknown as { double: Double }).double)

/** What a host app knows once its user has signed in there. */
async function launchData(callback: string, person: PersonId = 'grace') {
  // These requests go from the test straight to the platform, as a host app would make them, and
  // leave nothing in the browser.
  const read = async (path: string, init?: RequestInit) =>
    (await fetch(app.platformAddress + path, init)).json()
  const form = { grant_type: 'password', username: emailOf(person), password, client_id: 'itfdd-pm' }
  const token = await read('/oauth2/v1/token', { method: 'POST', body: new URLSearchParams(form) })
  const headers = { authorization: `Bearer ${token.access_token}` }
  const { data } = await read('/tenant/api/v1/t/organizations', { headers })
  const config = await read('/site-config.json')
  return { hostName: 'Harbour', token, tenant: data.records[0], config, theme: 'dark', callback }
}

test('the user of the host app is signed in without a page of ours', async () => {
  const launch = { hostName: 'Tavly', language: 'id', theme: 'dark' }
  const page = await hostWith({ launch, code: app.control.issueHostAppCode('budi') })
  await page.waitForURL(/workbench\/home/)
  expect(await page.locator('.phone.dark').count()).toBe(1)
  // One message and no more: the code is asked for once.
  expect((await doubleOf(page)).sent).toEqual([['get_auth_code', { app_id: '' }]])
})

test('the next user of the host app finds nothing of the one before, also on a broken line', async () => {
  const former = await app.enter('grace')
  const starred = top(former).locator('.kt-app-grid button').first()
  // Something of the former user must be on the page, or there would be nothing that could be left
  // over.
  await starred.waitFor()
  // The rule is set on the whole context and so covers the window that opens next.
  await former.context().route(/\/(applications|messages|processes)/, (route) => route.abort())
  const launch = { hostName: 'Tavly', language: 'en-US' }
  const page = await hostWith({ launch, code: app.control.issueHostAppCode('priya') }, former)
  await page.waitForURL(/workbench\/home/)
  // Retry appears when loading has failed. Counting earlier could find nothing merely because the
  // page wasn't ready.
  await button(page, 'Retry').waitFor()
  expect(await top(page).locator('.kt-app-grid button').count()).toBe(0)
  expect(await page.locator('.badge').count()).toBe(0)
})

test('a code that the server refuses leads to the sign-in page', async () => {
  const page = await hostWith({ launch: { hostName: 'Tavly' }, code: 'wrong' })
  await page.getByPlaceholder('Password').waitFor()
})

test('launch data opens its page at once, in the theme of the host app', async () => {
  // No code is given, so the sign-in has to come from the token in the launch data.
  const page = await hostWith({ launch: await launchData('/pages/workbench/search/index') })
  await page.waitForURL(/workbench\/search/)
  expect(await page.locator('.phone.dark').count()).toBe(1)
})

test('a window belongs to its own user, whoever has come in another one', async () => {
  const home = '/pages/settings/home/index'
  const page = await hostWith({ launch: await launchData(home) })
  await top(page).getByText('Grace Chan').waitFor()
  const other = await hostWith({ launch: await launchData(home, 'priya') }, page)
  await top(other).getByText('Priya Shah').waitFor()

  // Both windows must now renew their tokens. If they shared one stored session, one of them would
  // come back as the other user and show the wrong address.
  app.control.expireAccessTokens()
  for (const [window, person] of [
    [page, 'grace'],
    [other, 'priya'],
  ] as const) {
    await top(window).getByText('Account Security').click()
    await top(window).getByText(emailOf(person)).waitFor()
  }

  await page.reload()
  await top(page).getByText('Grace Chan').waitFor()
})

const newCustomer = '/pages/worksheets/worksheet-form/create?appId=orders&worksheetId=customers'

test('a window makes records for its own user, whoever has come in another one', async () => {
  // The form fills in the current user as the manager, which makes the name on this button a sign
  // of whose window it is.
  const manager = (window: Page, name: string) =>
    top(window).getByRole('button', { name: `Looked after by ${name}` })
  const page = await hostWith({ launch: await launchData(newCustomer) })
  page.on('dialog', (question) => question.accept())
  await manager(page, 'Grace Chan').waitFor()
  const other = await hostWith({ launch: await launchData(newCustomer, 'priya') }, page)
  await manager(other, 'Priya Shah').waitFor()

  app.control.expireAccessTokens()
  // The wait is set up before the click, whose request finds the token expired and brings about
  // the renewal. The reload then shows whether the renewed session still belongs to Grace.
  const renewed = page.waitForResponse('**/oauth2/v1/token')
  await manager(page, 'Grace Chan').click()
  await renewed
  await page.reload()
  await manager(page, 'Grace Chan').waitFor()
})

test('whoever signs in with a browser is not taken for the user of the host app', async () => {
  const launch = await launchData('/pages/settings/home/index')
  const page = await hostWith({ launch })
  await top(page).getByText('Grace Chan').waitFor()
  const browser = await page.context().newPage()
  app.control.expireAccessTokens()
  // A plain window without a host app gets in without signing in, thanks to the session that the
  // host window has left.
  await browser.goto(`${app.address}/m/`)
  await browser.waitForURL(/workbench\/home/)
  // With the sessions ended, the browser has to ask for a sign-in, and somebody else takes the
  // chance.
  app.control.endSessions()
  await browser.reload()
  await button(browser, 'Sure').click()
  await signInOn(browser, 'priya')
  await browser.waitForURL(/workbench\/home/)
  // The host app comes back with its old launch data, whose session has ended. It must be told so,
  // and not be let in as Priya, whose session the browser now holds.
  const next = await hostWith({ launch }, page)
  await next.getByText('Login has expired').waitFor()
})

test('what was typed is there after a reload, though somebody else has come in another window', async () => {
  const page = await hostWith({ launch: await launchData(newCustomer) })
  page.on('dialog', (question) => question.accept())
  const name = top(page).getByLabel('Customer', { exact: true })
  await name.fill('Typed')
  const other = await hostWith({ launch: await launchData('/pages/settings/home/index', 'priya') }, page)
  await top(other).getByText('Priya Shah').waitFor()
  await page.reload()
  // The draft has to survive although the other window has stored a different user in the
  // meantime.
  await name.waitFor()
  expect(await name.inputValue()).toBe('Typed')
})

test.each([
  ['no organization', { tenant: undefined }, /login\/password/],
  ['a page that does not exist', { callback: '/pages/nowhere' }, /workbench\/home/],
])('launch data with %s leads to the ordinary start', async (_, fault, start) => {
  // The fault is spread last and replaces that one part of otherwise valid launch data.
  const page = await hostWith({ launch: { ...(await launchData('/pages/search/index')), ...fault } })
  await page.waitForURL(start)
})

/** Taps an application while the host app keeps version 1 of the package. */
async function openApplication(published: object | undefined) {
  const page = await hostWith({ launch: await launchData('/pages/workbench/home/index'), version: 1 })
  // Either the given version is published, or the question about it fails.
  await page.route('**/brastow/version/*', (route) =>
    published ? route.fulfill({ json: published }) : route.abort(),
  )
  // This body never has the published checksum, so a download that ends up here must not be
  // installed.
  await page.route('**/newest.wgt', (route) => route.fulfill({ body: 'not what was published' }))
  await page.locator('.kt-app-grid button').first().click()
  return page
}

test('a newer package is downloaded and installed before the application opens', async () => {
  // 512 × 1024 bytes are half a megabyte, which the page shows as 0.500MB.
  const [begin, end] = ['a'.repeat(512 * 1024), 'b']
  let finish = () => {}
  // Sends the first part and keeps the answer open until finish() is called, so the progress
  // stands still long enough to be read. The header lets a page from another origin read the
  // answer.
  const host = createServer((_, answer) => {
    answer.writeHead(200, { 'access-control-allow-origin': '*' }).write(begin)
    finish = () => answer.end(end)
  }).listen(0, '127.0.0.1')
  onTestFinished(() => void host.close())
  // Port 0 asks the system for a free port, and the number is only known once the server listens.
  await once(host, 'listening')

  // The question mark at the end keeps the address from matching the route for newest.wgt, so the
  // download reaches the server above. The published size is 6 × 1048576 and not the true length,
  // which shows that the total of 6.000MB is taken from there.
  const page = await openApplication({
    wgtVersionCode: 2,
    appUrl: `http://127.0.0.1:${(host.address() as AddressInfo).port}/newest.wgt?`,
    fileSize: 6291456,
    sha256: createHash('sha256')
      .update(begin + end)
      .digest('hex'),
  })
  await page.getByText('Progress：0.500MB/6.000MB').waitFor()
  finish()
  await page.waitForURL(/worksheets\/index/)
  // Both parts are handed over as one package, whole and in order.
  expect((await doubleOf(page)).installed).toEqual([begin + end])
})

test.each([
  ['the newest package is there', { wgtVersionCode: 1 }],
  ['the published version is out of reach', undefined],
])('an application opens at once when %s', async (_, published) => {
  // Version 1 equals the one that the host app keeps, and a failed question must not stand in the
  // way either.
  const page = await openApplication(published)
  await page.waitForURL(/worksheets\/index/)
  expect((await doubleOf(page)).installed).toEqual([])
})

test('a package that is not the published one is not installed, and the user learns of it', async () => {
  // Version 2 is newer than the one kept, so the download starts, but its contents don't have the
  // checksum 'a1'.
  const page = await openApplication({ wgtVersionCode: 2, appUrl: '/newest.wgt', fileSize: 1, sha256: 'a1' })
  await page.getByText('Update Failure').waitFor()
  expect((await doubleOf(page)).installed).toEqual([])
})
