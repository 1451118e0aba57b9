import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import type { AxeResults, NodeResult } from 'axe-core'
import type { Page } from 'playwright-core'
import type { AppLocale } from '../../src/core/context.ts'
import { foreignTexts, rawTexts } from './words.ts'

const axe = readFileSync(createRequire(import.meta.url).resolve('axe-core/axe.min.js'), 'utf8')

/** Waits until nothing loads or moves any more. */
export async function settle(page: Page) {
  await page.evaluate(() => new Promise((drawn) => requestAnimationFrame(() => requestAnimationFrame(drawn))))
  await page.waitForFunction(() => {
    const shown = document.querySelector<HTMLElement>('.page:not(.page-below)')
    return (
      (shown?.innerText.trim() || shown?.querySelector('iframe, video')) &&
      !document.querySelector('#splash, .loading, .progress') &&
      !shown.querySelector('[aria-busy=true]') &&
      [...document.images].every((image) => image.complete || image.loading === 'lazy') &&
      document.getAnimations().every((animation) => animation.playState !== 'running')
    )
  })
}

/** What falls short on the page as it stands. */
export async function findFaults(page: Page, locale: AppLocale): Promise<string[]> {
  const { texts, tooWide } = await page.evaluate(inspect)
  return [
    ...rawTexts(texts).map((text) => `not a text: ${text}`),
    ...foreignTexts(locale, texts).map((text) => `another language: ${text}`),
    ...tooWide.map((text) => `wider than the phone: ${text}`),
  ]
}

/** Runs in the page. */
function inspect() {
  const texts = document.body.innerText.split('\n').map((text) => text.trim())
  const tooWide = [...document.querySelectorAll('.page:not(.page-below) *')].filter((element) => {
    const { left, right, width } = element.getBoundingClientRect()
    if (!width || (right <= innerWidth + 1 && left >= -1) || !element.checkVisibility()) return false
    // What scrolls sideways or is cut on purpose is meant.
    for (let above = element.parentElement; above; above = above.parentElement)
      if (above !== document.body && getComputedStyle(above).overflowX !== 'visible') return false
    return true
  })
  return { texts, tooWide: tooWide.slice(0, 2).map((element) => element.outerHTML.slice(0, 120)) }
}

/** What keeps people with weak eyes, unsteady hands or a screen reader out. Another theme differs in its colours only. */
export async function findBarriers(page: Page, only?: 'colours'): Promise<string[]> {
  await page.evaluate(axe)
  return page.evaluate(
    runAxe,
    only ? ['color-contrast'] : ['wcag2a', 'wcag2aa', 'wcag21a', 'wcag21aa', 'wcag22aa'],
  )
}

/** Runs in the page. */
async function runAxe(runOnly: string[]) {
  const { axe } = globalThis as unknown as { axe: typeof import('axe-core') }
  const { violations }: AxeResults = await axe.run(document, {
    runOnly,
    resultTypes: ['violations'],
    elementRef: true,
    // It takes an icon for a letter.
    rules: runOnly.length > 1 ? { 'label-content-name-mismatch': { enabled: false } } : {},
  })
  /** What a footer covers can be scrolled out from under it, and what stands in a dense row is in a list, too. */
  const isReachedOtherwise = ({ element, any }: NodeResult) =>
    any[0]?.data?.messageKey === 'partiallyObscured' || element?.closest('.vq-letter-list nav, .full-day-row')
  return violations.flatMap(({ id, nodes }) =>
    nodes
      .filter((node) => id !== 'target-size' || !isReachedOtherwise(node))
      .map(({ target, any }) => `${id}: ${target.join(' ')} ${any[0]?.message ?? ''}`),
  )
}
