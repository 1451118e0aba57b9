import { serve, type ServerType } from '@hono/node-server'
import { Hono } from 'hono'
import { chromium, type Browser, type BrowserContextOptions, type Page } from 'playwright-core'
import { afterAll, afterEach, beforeAll, inject } from 'vitest'
import { createPlatform } from '../server/app.ts'
import { emailOf, password, type PersonId } from '../server/demo/people.ts'
import { seedDemo } from '../server/demo/seed.ts'
import { webAddressRoutes } from '../server/shares/webAddresses.ts'
import { webAppRoutes } from '../server/site/webApp.ts'

export const phone = { width: 390, height: 844 }

interface Destination {
  team?: string
  path?: string
}

interface PhoneOptions extends BrowserContextOptions {
  /**
   * Opens the app at the platform's own address. Only there it may send what no other platform knows, such as the key by which
   * ours makes a thing once, however often an answer is lost.
   */
  atHome?: boolean
}

type LocalPlatform = ReturnType<typeof createPlatform>

/**
 * A fresh platform with its demo data and a browser, for the tests of one file. The app comes from an address of its own, so
 * that every journey tells whether browsers would let it speak to any platform.
 */
export function useApp(seed = seedDemo) {
  let platform: LocalPlatform
  const servers: ServerType[] = []
  let browser: Browser
  let platformAddress = ''
  let address = ''

  function listen({ fetch }: Hono) {
    return new Promise<string>((ready) => {
      const options = { fetch, port: 0, hostname: '127.0.0.1' }
      servers.push(serve(options, ({ port }) => ready(`http://127.0.0.1:${port}`)))
    })
  }

  beforeAll(async () => {
    platform = createPlatform({ seed })
    platform.app.route('/', webAppRoutes(inject('builtApp')))
    platformAddress = await listen(platform.app)
    address = await listen(appSite(platform, platformAddress))
    browser = await chromium.launch({ executablePath: inject('chromiumPath') })
  })

  afterEach(async () => {
    for (const context of browser.contexts()) await context.close()
  })

  afterAll(async () => {
    await browser?.close()
    for (const server of servers) server.close()
    platform?.close()
  })

  const phones = {
    get control() {
      return platform.control
    },
    /** Where the app comes from. */
    get address() {
      return address
    },
    get platformAddress() {
      return platformAddress
    },

    /** Opens the app on a phone of its own. */
    async open(path = '/m/', { atHome = false, ...options }: PhoneOptions = {}): Promise<Page> {
      const context = await browser.newContext({
        viewport: phone,
        hasTouch: true,
        isMobile: true,
        locale: 'en-US',
        timezoneId: 'Asia/Hong_Kong',
        permissions: ['geolocation'],
        geolocation: { latitude: 22.28, longitude: 114.1588 },
        ...options,
      })
      const page = await context.newPage()
      page.setDefaultTimeout(20_000)
      await page.goto((atHome ? platformAddress : address) + path)
      return page
    },

    /** Opens the app in English, with one of the demo's people signed in. */
    async signIn(person: PersonId, options: PhoneOptions = {}): Promise<Page> {
      const page = await phones.open('/m/', { ...options, locale: 'en-US' })
      await signInOn(page, person)
      return page
    },

    /** Signs somebody in and opens an organization: its Workbench, or the page that a path leads to. */
    async enter(
      person: PersonId,
      { team = 'Harbour Trading', path = '', ...options }: PhoneOptions & Destination = {},
    ): Promise<Page> {
      const page = await phones.signIn(person, { reducedMotion: 'reduce', ...options })
      await page.getByRole('button', { name: team }).click()
      await page.waitForURL(/workbench\/home/)
      if (path) await page.goto(new URL(path, page.url()).href)
      return page
    },
  }
  return phones
}

/** What lies beside the app where it is served: where to find the platform, and the captcha service, which isn't part of it. */
function appSite({ app }: LocalPlatform, platformAddress: string) {
  const site = new Hono()
  site.get('/site-config.json', () => app.request(`${platformAddress}/site-config.json`))
  site.all('/captcha/*', ({ req }) => app.fetch(req.raw))
  site.route('/', webAddressRoutes())
  site.route('/', webAppRoutes(inject('builtApp')))
  return site
}

/** Fills in the sign-in page. */
export async function signInOn(page: Page, person: PersonId) {
  await page.getByPlaceholder('Email').fill(emailOf(person))
  await page.getByPlaceholder('Password').fill(password)
  await page.getByText('I have read and agree to').click()
  await page.getByRole('button', { name: 'Login', exact: true }).click()
}

/** The page on top; those below it are still in the document. */
export function top(page: Page) {
  return page.locator('.page:not(.page-below)')
}

/** A button of the page, its drawers or the dialogs above them. What opened last is meant. */
export function button(page: Page, name: string) {
  return page.locator('.page:not(.page-below), .dialogs').getByRole('button', { name, exact: true }).last()
}

/** A real finger: the browser decides whether it taps, swipes or scrolls. Without a place, it goes up. */
export async function takeFinger(page: Page) {
  const finger = await page.context().newCDPSession(page)
  return async (
    type: 'touchStart' | 'touchMove' | 'touchEnd',
    ...touchPoints: { x: number; y: number }[]
  ): Promise<void> => {
    await finger.send('Input.dispatchTouchEvent', { type, touchPoints })
  }
}

/** What the open menu or action sheet offers. */
export function choices(page: Page) {
  return page.getByRole('dialog').last().getByRole('button').allInnerTexts()
}

/** The captcha service's own frame, in the page that runs it. */
export const captchaTask = (page: Page) => top(page).frameLocator('iframe').frameLocator('iframe')

/** Solves the task of the captcha page. */
export async function solveCaptcha(page: Page) {
  const captcha = captchaTask(page)
  const task = await captcha.getByText('= ?').innerText()
  const sum = task.match(/\d+/g)!.reduce((total, number) => total + Number(number), 0)
  // By key: Playwright misjudges where things lie in a page that is drawn smaller.
  await captcha.getByRole('button', { name: String(sum), exact: true }).press('Enter')
}
