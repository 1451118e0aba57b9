/*
 * Drives the calendar of a worksheet by touch and tap, in its month, day and three-day modes and
 * in its list of records. The tests open a page through openCalendar, which returns once the
 * heading is there, and then read the month or the days by their accessible names. Dates are
 * reckoned from today in Hong Kong, so the tests hold on whatever day they run. The tests share
 * one app, and some of them save records in it.
 */
import type { Page } from 'playwright-core'
import { describe, expect, test } from 'vitest'
import type { PersonId } from '../server/demo/people.ts'
import { readNow } from '../src/core/time/index.ts'
import { button, takeFinger, top, useApp } from './support.ts'

const app = useApp()

/** On the phone. */
const today = readNow({ now: () => new Date(), timeZone: 'Asia/Hong_Kong' })

async function openCalendar(worksheetId: string, person: PersonId = 'grace') {
  const path = `/m/pages/worksheets/worksheet-table/index?appId=meetings&worksheetId=${worksheetId}`
  const page = await app.enter(person, { path })
  await heading(page).waitFor()
  return page
}

const heading = (page: Page) => top(page).locator('header strong')
const shownMonth = (page: Page) => heading(page).innerText()
const day = (page: Page, date: string) => top(page).getByRole('button', { name: date, exact: true })

/** Whether an event of a list can be touched without scrolling. */
const isInReach = (page: Page, name: RegExp) =>
  top(page)
    .locator('.agenda-event-tile', { hasText: name })
    .evaluate((tile) => {
      // Asks the browser what lies on top at a point 20 pixels into the tile, at half its height.
      // If something covers the tile there, or the point is outside the window, the answer is no.
      const box = tile.getBoundingClientRect()
      return tile.contains(document.elementFromPoint(box.left + 20, box.top + box.height / 2))
    })

/**
 * The button that opens the choice bears the name of the present mode, so the caller has to know
 * it. Of several buttons with the new name, the last is tapped.
 */
async function chooseMode(page: Page, from: string, to: string) {
  await button(page, from).click()
  await top(page).getByRole('button', { name: to, exact: true }).last().click()
}

async function swipe(page: Page, right: number, down = 0) {
  const touch = await takeFinger(page)
  await touch('touchStart', { x: 195, y: 450 })
  // The finger moves in four equal steps: for -120 it passes x = 165, 135, 105 and 75. A single
  // jump would look less like a drag.
  for (const share of [0.25, 0.5, 0.75, 1])
    await touch('touchMove', { x: 195 + right * share, y: 450 + down * share })
  await touch('touchEnd')
}

describe('a month', () => {
  test('turns by a swipe, takes a new record on a tapped day, and follows when the record moves', async () => {
    const page = await openCalendar('dates')
    const next = today.add(1, 'month')
    // Every month has a 15th and a 16th, so the record can move by a day without leaving the
    // month.
    const [from, to] = [next.date(15), next.date(16)].map((date) => date.format('YYYY-MM-DD')) as [
      string,
      string,
    ]

    // To the left leads to the next month and to the right leads back, even when the finger sinks
    // by 20 on its way.
    await swipe(page, -120)
    await expect.poll(() => shownMonth(page)).toBe(next.format('YYYY/MM'))
    await swipe(page, 120, 20)
    await expect.poll(() => shownMonth(page)).toBe(today.format('YYYY/MM'))
    // Neither of these turns the page: 40 is too short, and 100 to the side with 150 down is
    // rather a scroll.
    await swipe(page, -40)
    await swipe(page, -100, 150)
    expect(await shownMonth(page)).toBe(today.format('YYYY/MM'))
    await button(page, 'Next Page').click()

    await day(page, from).click()
    await top(page)
      .getByRole('button', { name: /Create Record|Click Create/ })
      .click()
    await top(page).getByRole('textbox', { name: 'What' }).fill('Kite day')
    await button(page, 'Sure').click()
    await day(page, from).getByText('Kite day').waitFor()

    await top(page).getByRole('button', { name: 'Kite day (Day 1 of 1)' }).click()
    await top(page).getByRole('button', { name: 'From' }).click()
    // The same number can stand more than once in the dialog, so the first is taken.
    await page.getByRole('dialog').getByText('16', { exact: true }).first().click()
    await button(page, 'Sure').click()
    await button(page, 'Save').click()
    await page.getByText('Update Successful').waitFor()
    await button(page, 'Back').click()
    await day(page, to).getByText('Kite day').waitFor()
    // The description of a day names its events for those who hear the page, so it has to follow
    // the move as well.
    expect(await day(page, to).getAttribute('aria-description')).toContain('Kite day')
    expect(await day(page, from).getByText('Kite day').count()).toBe(0)
  })

  test('shows the events of a tapped day on a phone held sideways', async () => {
    const page = await openCalendar('dates')
    // Only 390 pixels are left in height, so the list of the day has to come into reach without a
    // scroll of the test's own.
    await page.setViewportSize({ width: 844, height: 390 })
    await day(page, today.format('YYYY-MM-DD')).click()
    await expect.poll(() => isInReach(page, /Office renovation/)).toBe(true)
  })

  test('gives who may not add records nothing to tap for it, and everybody a way to the grid', async () => {
    const path =
      '/m/pages/worksheets/worksheet-table/index?appId=orders&worksheetId=visits&viewId=visits-view-2'
    const page = await app.enter('chikeung', { path })
    await day(page, today.format('YYYY-MM-DD')).click()
    // Says "Day 1 of 1" in this person's language. The wait comes before the count below, which
    // would also be 0 on a page that is still loading.
    await top(page).getByText('(第1天，共1天)').waitFor()
    expect(await top(page).getByText('創建').count()).toBe(0)
    await top(page).locator('.floating-button').click()
    await top(page).getByRole('table').getByRole('row').nth(1).waitFor()
  })
})

describe('the hours', () => {
  test('of three days list what begins in a tapped one, on the day that was tapped', async () => {
    const page = await openCalendar('bookings')
    await chooseMode(page, 'Month', '3 Day')
    // One row of the grid, with a cell for each day: the first is today and nth(2) is the day
    // after tomorrow.
    const hour = top(page).getByRole('button', { name: '14:00', exact: true })
    await hour.locator('[data-date]').first().click()
    const listed = top(page).getByRole('button', { name: /\(Day 1 of 1\)/ })
    // Both bookings begin at 14:00 and differ in their end. They are sorted because their order in
    // the list doesn't matter here.
    expect(
      (await listed.allInnerTexts()).map((text) => text.match(/\d\d:\d\d-\d\d:\d\d/)?.[0]).sort(),
    ).toEqual(['14:00-15:00', '14:00-15:30'])

    await hour.locator('[data-date]').nth(2).click()
    await top(page)
      .getByRole('button', { name: /Create Record|Click Create/ })
      .click()
    // The new record starts with the day and hour of the tapped cell: two days from today, at
    // 14:00.
    await top(page)
      .getByText(`${today.add(2, 'day').format('YYYY-MM-DD')} 14:00`)
      .waitFor()
  })

  test('of a day stand below what lasts longer, and show the present time', async () => {
    const page = await openCalendar('dates')
    await chooseMode(page, 'Month', 'Day')
    // It is enough that the line exists, as it may be scrolled out of sight at this time of day.
    await top(page).locator('.now').waitFor({ state: 'attached' })
    // With the hours scrolled down to 23:00, the events that last all day must still open and be
    // in reach.
    await top(page).getByRole('button', { name: '23:00' }).scrollIntoViewIfNeeded()
    await top(page).getByRole('button', { name: 'All Day +1' }).click()
    await expect.poll(() => isInReach(page, /小明年假 \(Day 4 of 6\)/)).toBe(true)
  })
})

test('records without a date are found in the list, whose late answers are dropped', async () => {
  const page = await openCalendar('dates')
  let answerLate = () => {}
  // Holds back the answer for records that have a date until answerLate is called. Requests with
  // other filters pass as usual.
  await page.route(/filters=.*NOT_EMPTY/, async (route) => {
    await new Promise<void>((ready) => (answerLate = ready))
    await route.continue()
  })
  await button(page, 'Record list').click()
  const tab = (name: string) => page.getByRole('tab', { name, exact: true })
  // The first tab asks for what is held back, and the second is chosen before that answer comes.
  await tab('Scheduled').click()
  await tab('unscheduled').click()
  await page.getByRole('heading', { name: 'Record list (3)' }).waitFor()
  // The wait begins before the answer is let go, or it could miss it. Once the answer has arrived
  // in full, the heading must still count the 3 records without a date.
  const late = page.waitForResponse(/filters=.*NOT_EMPTY/)
  answerLate()
  await (await late).finished()
  expect(await page.getByRole('heading', { name: 'Record list (3)' }).count()).toBe(1)
  await page.getByRole('button', { name: 'Count the stock' }).click()
  // Confirming the drawer as it opens gives the record a date, so it leaves this list and 3 become
  // 2.
  await top(page).getByRole('button', { name: 'From' }).click()
  await button(page, 'Sure').click()
  await button(page, 'Save').click()
  await page.getByText('Update Successful').waitFor()
  await button(page, 'Back').click()
  await page.getByRole('heading', { name: 'Record list (2)' }).waitFor()
})
