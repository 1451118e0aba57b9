import { mkdirSync } from 'node:fs'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import type { AppLocale } from '../../src/core/context.ts'
import { button, phone } from '../support.ts'
import { findBarriers, findCuts, findFaults, settle } from './look.ts'
import { places, type Place, type Visitor } from './places.ts'
import { nameIn } from './words.ts'

interface Phone {
  page: Page
  owner: Visitor
}

const windows = {
  /** As much as a phone shows at a zoom of 200 %. */
  zoomed: { width: phone.width / 2, height: phone.height / 2 },
  sideways: { width: phone.height, height: phone.width },
}

interface Walk {
  locale: AppLocale
  /** In each of them everybody must be able to read and use the pages. */
  themes: readonly ('light' | 'dark')[]
  /** Other windows in which everything must have its place. */
  sizes: readonly (keyof typeof windows)[]
  /** The one-time code that was sent last. */
  lastCode: () => string
  /** A folder for a picture of everything that is seen. */
  pictures?: string
}

/** Visits all places, each on a phone of the right person, and tells what falls short and which pages were seen. */
export async function walk(phones: Phone[], { locale, themes, sizes, lastCode, pictures }: Walk) {
  const faults = new Set<string>()
  const seen = new Set<string>()
  const opened = new Set<string>()
  if (pictures) mkdirSync(pictures, { recursive: true })

  async function look(page: Page, name: string) {
    await settle(page)
    seen.add(new URL(page.url()).pathname.replace('/m/', ''))
    const report = (found: string[]) => found.forEach((fault) => faults.add(`${name}: ${fault}`))
    report(await findFaults(page, locale))
    for (const [index, theme] of themes.entries()) {
      await page.emulateMedia({ colorScheme: theme })
      await settle(page)
      if (pictures) await page.screenshot({ path: join(pictures, `${name}.${theme}.png`) })
      const barriers = await findBarriers(page, index ? 'colours' : undefined)
      report(barriers.map((barrier) => `${theme} ${barrier}`))
    }
    for (const size of sizes) {
      await page.setViewportSize(windows[size])
      await settle(page)
      if (pictures) await page.screenshot({ path: join(pictures, `${name}.${size}.png`) })
      report((await findCuts(page)).map((cut) => `${size} ${cut}`))
    }
    if (sizes.length) await page.setViewportSize(phone)
  }

  async function visit(page: Page, place: Place) {
    const { path, steps = [] } = place
    const name = `${places.indexOf(place) + 1} ${path.replace(/\W+/g, ' ')}`
    await page.goto(new URL(`/m/pages/${path}`, page.url()).href)
    if (!opened.has(path)) await look(page, name)
    opened.add(path)
    await settle(page)
    for (const [index, step] of steps.entries()) {
      if (typeof step === 'string') await button(page, nameIn(locale, step)).click()
      else await step(page, lastCode)
      await look(page, `${name} - ${index + 1}`)
    }
  }

  const waiting = new Set(places)
  const next = (owner: Visitor) => [...waiting].find((place) => (place.as ?? 'grace') === owner)

  async function visitAll({ page, owner }: Phone) {
    for (let place = next(owner); place; place = next(owner)) {
      waiting.delete(place)
      const { path } = place
      await visit(page, place).catch((error) => faults.add(`${path}: ${String(error).split('\n')[0]}`))
    }
  }

  await Promise.all(phones.map(visitAll))
  return { faults: [...faults], seen }
}
