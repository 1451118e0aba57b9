/*
 * Tries out charts and custom pages through the server's routes, signed in as people with
 * different rights. Each test begins with a demo of its own, so that worksheets deleted in one are
 * there again in the next. Two tests start a second demo, because what they need is written
 * straight into the database while it is seeded. Where they can, the tests work out the expected
 * figures from the records that the same server lists.
 */
import { sumBy } from 'es-toolkit'
import { beforeEach, expect, test } from 'vitest'
import type { CustomPage } from '../../src/api/types/reports.ts'
import type { Section, WorksheetRecord } from '../../src/api/types/worksheets.ts'
import type { ChartSeries, ReportModel } from '../../src/core/charts/reportModel.ts'
import { seedDemo } from '../demo/seed.ts'
import { startDemo } from '../testClient.ts'
import { addReport, readReport } from './stored.ts'

const base = '/worksheet/api/v1/t'

let demo: ReturnType<typeof startDemo>
let grace: Awaited<ReturnType<typeof demo.signIn>>
type Call = typeof grace
beforeEach(async () => {
  demo = startDemo()
  grace = await demo.signIn('grace', 'harbour')
})

/**
 * Asks as grace unless another caller is given, and passes on only the data, so a test of the
 * status has to call the route itself.
 */
const getData = async (id: string, as: Call = grace) =>
  (await as(`POST ${base}/reports/${id}/get_data`, {})).body.data

test('a chart says what its records come to', async () => {
  const { records } = (await grace(`GET ${base}/worksheets/orders/records`)).body.data as {
    records: WorksheetRecord[]
  }
  const totalOf = (some: WorksheetRecord[]) => sumBy(some, ({ fields }) => fields['orders-total'] as number)
  // The value of a select is a list of option keys, even where one is chosen.
  const open = records.filter(({ fields }) => !(fields['orders-status'] as string[]).includes('paid'))
  // The chart has two series: the sum of the totals first, the number of records second. Sums of
  // fractions may differ in their last digits by the order of adding, so only the count is
  // compared exactly.
  const [amount, count] = (await getData('orders-open')).map as ChartSeries[]
  expect(amount!.value[0]!.v).toBeCloseTo(totalOf(open))
  expect(count!.value[0]!.v).toBe(open.length)
  // A single figure on a page has one value as its `map`, not a list of series.
  expect((await getData('overview-open')).map.value).toBeCloseTo(totalOf(open))

  const { map, valueMap } = await getData('orders-by-customer')
  const [best] = map[0].value
  // The chart names a customer by `rowId`, so the records are matched by that, and `valueMap` must
  // lead from it to the title.
  const own = records.filter(
    ({ fields }) => (fields['orders-customer'] as WorksheetRecord[])[0]?.rowId === best.x,
  )
  expect(best.v).toBeCloseTo(totalOf(own))
  expect(valueMap['orders-customer'][best.x]).toBe(
    (own[0]!.fields['orders-customer'] as WorksheetRecord[])[0]!.title,
  )
})

test('a chart gives nothing away', async () => {
  // He may not read what orders cost.
  const xiaoming = await demo.signIn('xiaoming', 'harbour')
  // The request itself succeeds: what is kept from him shows as a null `map`, not as a refusal.
  expect(await getData('orders-by-month', xiaoming)).toMatchObject({ map: null })
  expect(await getData('orders-by-channel')).toMatchObject({ map: null })
  // The limit is on fields, not on the worksheet: a chart that needs none of the withheld ones
  // still gives him all five series.
  expect((await getData('orders-by-status', xiaoming)).map).toHaveLength(5)

  const stranger = await demo.signIn('ivy')
  // A stranger gets 404 everywhere, not 403, which would tell that there is something to see.
  for (const route of [
    `POST ${base}/reports/orders-by-status/get_data`,
    `POST ${base}/reports/overview-status/get_data`,
    `GET ${base}/worksheets/orders/reports`,
    `GET ${base}/custom_pages/sales-overview`,
  ]) {
    expect((await stranger(route, route.startsWith('POST') ? {} : undefined)).status).toBe(404)
  }
})

test('a chart by a link says so when the linked worksheet was deleted', async () => {
  // The orders are still there, but the field that the chart groups them by now leads to no
  // worksheet.
  await grace(`DELETE ${base}/worksheets/customers`)
  expect(await getData('orders-by-customer')).toMatchObject({ map: null })
})

test('a chart of a view that is gone doesn’t count all records', async () => {
  const { signIn } = startDemo({
    seed(platform) {
      seedDemo(platform)
      const report = readReport(platform.db, 'orders-by-status')!
      // A working chart is stored again under another id with a view that doesn't exist, so
      // nothing but the view can be the reason for the null `map`.
      addReport(platform.db, { ...report, id: 'of-a-view', viewId: 'gone' }, 9)
    },
  })
  const data = await getData('of-a-view', await signIn('grace', 'harbour'))
  expect(data).toMatchObject({ map: null })
})

test('a chart outlives its worksheet and says so, as does a list of records on a page', async () => {
  const readLists = async () => {
    const { components } = (await grace(`GET ${base}/custom_pages/sales-overview`)).body.data as CustomPage
    // Lists the worksheet of each block whose view is flagged as deleted. A worksheet shown in two
    // blocks comes twice.
    return components.flatMap(({ worksheetId, viewDeletedFlag }) => (viewDeletedFlag ? worksheetId : []))
  }
  // One list is out of reach before anything is deleted, so it is in both results.
  expect(await readLists()).toEqual(['returns'])
  for (const id of ['customers', 'orders']) await grace(`DELETE ${base}/worksheets/${id}`)
  expect(await readLists()).toEqual(['customers', 'customers', 'returns'])
  // The chart can still be asked for after its worksheet has gone, and answers without figures.
  expect((await getData('overview-status')).map).toBeNull()
})

test('a copied application has charts and pages of its own records', async () => {
  // Copies an application and gives the entries of all sections of the copy, worksheets and pages
  // alike.
  async function copy(applicationId: string) {
    const { id } = (await grace(`POST ${base}/applications/${applicationId}/copy`, {})).body.data
    const sections = (await grace(`GET ${base}/applications/${id}/sections`)).body.data.records as Section[]
    return sections.flatMap(({ worksheets }) => worksheets)
  }
  const orders = (await copy('orders')).find(({ name }) => name === 'Orders')!
  const reports = (await grace(`GET ${base}/worksheets/${orders.id}/reports`)).body.data
    .records as ReportModel[]
  // All six charts must have moved to the copied worksheet. One that still named "orders" would
  // show the records of the original.
  expect(reports.map(({ worksheetId }) => worksheetId)).toEqual(Array(6).fill(orders.id))
  // The copied worksheet has no records, so its first chart has a series without points.
  expect((await getData(reports[0]!.id)).map[0].value).toEqual([])

  const entries = await copy('invoices')
  const [page, purchases] = ['PAGE', 'WORKSHEET'].map((type) => entries.find((entry) => entry.type === type)!)
  const { components } = (await grace(`GET ${base}/custom_pages/${page!.id}`)).body.data as CustomPage
  const lists = components.filter(({ type }) => type === 'VIEW')
  // Only the list of the worksheet that was copied along gets a new id. The others belong to
  // worksheets outside the application and still name those.
  expect(lists.map(({ worksheetId }) => worksheetId)).toEqual([
    'customers',
    'customers',
    purchases!.id,
    'returns',
  ])
  // The view was copied with its worksheet, and the block names the new one.
  expect(lists[2]!.viewDeletedFlag).toBe(false)
  const [graph] = components.filter(({ type }) => type === 'SUMMARY_GRAPH')
  // The graph on the page has a report of its own, which gives the same figure as the original.
  expect(graph!.reportId).not.toBe('overview-open')
  expect((await getData(graph!.reportId!)).map).toEqual((await getData('overview-open')).map)
})

test('nobody gets a page by copying its application that their role keeps from them', async () => {
  const { signIn } = startDemo({
    seed(platform) {
      seedDemo(platform)
      // A null under the page's id takes the page from everyone with this role.
      const rights = JSON.stringify({ 'sales-overview': null })
      platform.db.insert('roles', { id: 'buyer', applicationId: 'invoices', name: 'Buyer', rights })
      platform.db.insert('roleMembers', { roleId: 'buyer', userId: 'xiaoming' })
    },
  })
  const call = await signIn('xiaoming', 'harbour')
  const { id } = (await call(`POST ${base}/applications/invoices/copy`, {})).body.data
  const { records } = (await call(`GET ${base}/worksheets?applicationId=${id}`)).body.data
  // Only the worksheet has come along: the copy must not hold the page that the role keeps from
  // him, though he made the copy himself.
  expect(records.map(({ type }: { type: string }) => type)).toEqual(['WORKSHEET'])
})
