/*
 * Fills a demo platform with more records and logs than a list would hand out at once, then checks
 * in the browser that nothing gets lost. The callback given to useApp seeds the demo data first
 * and then writes copies of a seeded record straight to the database. Both tests sign in
 * afterwards and look for what was put there: the one long event, the full order and its log.
 */
import { range } from 'es-toolkit'
import { expect, test } from 'vitest'
import { seedDemo } from '../server/demo/seed.ts'
import type { Platform } from '../server/platform.ts'
import { addRecords, openTable, type StoredRecord } from '../server/records/table.ts'
import type { FieldValues } from '../src/core/fields/types.ts'
import { readNow } from '../src/core/time/index.ts'
import { button, top, useApp } from './support.ts'

/** On the phone. */
const today = readNow({ now: () => new Date(), timeZone: 'Asia/Hong_Kong' })

const app = useApp((platform) => {
  seedDemo(platform)
  const from = (days: number) => today.add(days, 'day').format('YYYY-MM-DD')
  // From 90 days ago until 90 days ahead, both ends counted, makes 181 days, and today is the
  // 91st. The calendar test waits for just these numbers. The 1100 old records are added after
  // this one.
  addCopies(platform, 'dates', 'Long project', [{ 'dates-from': from(-90), 'dates-until': from(90) }])
  addCopies(
    platform,
    'dates',
    'Long ago',
    new Array(1100).fill({ 'dates-from': from(-900), 'dates-until': null }),
  )

  // An empty object changes no field, so the lines keep the values of the copied one. The order
  // refers to them by rowId, not by id.
  const lines = addCopies(platform, 'orderLines', 'Line', new Array(1000).fill({}))
  addCopies(platform, 'orders', 'Full', [{ 'orders-lines': lines.map(({ rowId }) => rowId) }])
  const entry = { worksheetId: 'orders', event: 'RECORD_UPDATE', operationBy: 'grace' }
  const data = JSON.stringify({ 'orders-dueDate': { before: null, after: '2026-05-01' } })
  platform.db.insertAll(
    'recordLogs',
    range(250).map((n) => ({
      ...entry,
      id: `log-${n}`,
      recordId: 'Full-0',
      data,
      operationAt: new Date().toISOString(),
    })),
  )
})

/** Records like the oldest one of a worksheet, but for some values. */
function addCopies({ db }: Platform, worksheetId: string, title: string, values: FieldValues[]) {
  // Needs a seeded worksheet: without a record there would be nothing to copy, and reading its
  // fields would throw.
  const [oldest] = openTable(db, worksheetId).newestFirst.slice(-1)
  const copies = values.map((fields, n): StoredRecord => {
    const id = `${title}-${n}`
    // The given values come last and win, even a null. The first copy titled Full gets the id
    // Full-0, which the logs and the path of the second test use.
    return { ...oldest!, id, rowId: `row-${id}`, title, fields: { ...oldest!.fields, ...fields } }
  })
  addRecords(db, worksheetId, copies)
  return copies
}

test('a calendar shows what takes place on its days, as it is now, however many records are newer', async () => {
  const path = '/m/pages/worksheets/worksheet-table/index?appId=meetings&worksheetId=dates'
  const page = await app.enter('grace', { path })
  await button(page, today.format('YYYY-MM-DD')).click()
  await top(page).getByRole('button', { name: 'Long project (Day 91 of 181)' }).waitFor()
  await top(page).getByRole('button', { name: 'Tax return' }).click()
  await top(page).getByLabel('What', { exact: true }).fill('Tax paid')
  await button(page, 'Save').click()
  await button(page, 'Back').click()
  await top(page).getByRole('button', { name: 'Tax paid' }).waitFor()
})

test('a record tells all of its log, and that its table is full', async () => {
  const path = '/m/pages/worksheets/worksheet-form/index?appId=orders&worksheetId=orders&recordId=Full-0'
  const page = await app.enter('grace', { path })
  await top(page).getByText('Up to 1000 Rows').waitFor()
  expect(await top(page).getByRole('button', { name: 'new data' }).count()).toBe(0)

  await button(page, 'More').click()
  await button(page, 'View logs').click()
  const entries = page.getByRole('dialog').getByRole('listitem')
  // Each try scrolls to the last entry loaded so far, which lets more follow, until the last one
  // is the creation.
  await expect
    .poll(async () => {
      await entries.last().scrollIntoViewIfNeeded()
      return entries.last().innerText()
    })
    .toContain('Created this record')
  // The 250 inserted entries and the one for the creation.
  expect(await entries.count()).toBe(251)
})
