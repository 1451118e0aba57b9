import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import type { AxeResults, NodeResult } from 'axe-core'
import type { Page } from 'playwright-core'
import type { AppLocale } from '../../src/core/context.ts'
import { foreignTexts, rawTexts } from './words.ts'

const axeScript = readFileSync(createRequire(import.meta.url).resolve('axe-core/axe.min.js'), 'utf8')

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
  const texts = await page.evaluate(() => document.body.innerText.split('\n').map((text) => text.trim()))
  return [
    ...rawTexts(texts).map((text) => `not a text: ${text}`),
    ...foreignTexts(locale, texts).map((text) => `another language: ${text}`),
    ...(await findCuts(page)),
  ]
}

/** What has no room in the window as it is. */
export async function findCuts(page: Page): Promise<string[]> {
  const cuts = await page.evaluate(inspectCuts)
  return cuts.map((text) => `cut off: ${text}`)
}

/** Runs in the page: texts and controls of which a part can't be seen, however the user scrolls. */
function inspectCuts() {
  const holdsText = ({ childNodes }: Element) =>
    [...childNodes].some((node) => node.nodeType === Node.TEXT_NODE && node.textContent?.trim())
  const isShown = (element: Element) =>
    element.checkVisibility({ opacityProperty: true, visibilityProperty: true }) &&
    !element.closest('[aria-hidden=true], [inert], svg')

  function isCut(element: Element) {
    const box = element.getBoundingClientRect()
    // Each letter has a line of its own.
    if (holdsText(element) && box.width < 24 && box.height > 96) return true
    if (box.width < 2 || box.height < 2) return false
    let scrolls = { across: false, down: false }
    for (let part: Element | null = element; part; part = part.parentElement) {
      const { overflowX, overflowY, textOverflow, webkitLineClamp } = getComputedStyle(part)
      // What ends in three points is meant to.
      if (textOverflow === 'ellipsis' || webkitLineClamp !== 'none') return false
      if (part === element) continue
      const isWindow = part === document.documentElement
      const edge = isWindow ? new DOMRect(0, 0, innerWidth, innerHeight) : part.getBoundingClientRect()
      const hides = (overflow: string) => isWindow || /hidden|clip/.test(overflow)
      scrolls = {
        across: scrolls.across || /auto|scroll/.test(overflowX),
        down: scrolls.down || /auto|scroll/.test(overflowY),
      }
      const isWide = box.right > edge.right + 1 || box.left < edge.left - 1
      const isHigh = box.bottom > edge.bottom + 3 || box.top < edge.top - 3
      if (!scrolls.across && hides(overflowX) && isWide) return true
      if (!scrolls.down && hides(overflowY) && isHigh) return true
    }
    return false
  }

  return [...document.querySelectorAll('.page:not(.page-below) *, .dialogs *')]
    .filter((element) => holdsText(element) || element.matches('button, input, textarea, a'))
    .filter((element) => isShown(element) && isCut(element))
    .slice(0, 3)
    .map((element) => element.outerHTML.replace(/ data-v-[\w-]+=""/g, '').slice(0, 160))
}

/** What keeps people with weak eyes, unsteady hands or a screen reader out. Another theme differs in its colours only. */
export async function findBarriers(page: Page, only?: 'colours'): Promise<string[]> {
  await page.evaluate(axeScript)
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
