/*
 * Drives the demo server through its routes to check that a link shown by two records stays the
 * same on both sides, and that sums, texts, titles and logs resting on it follow each save.
 * `beforeEach` starts a new demo and signs grace in, and the helpers read records through whatever
 * `call` holds at that moment. A test that needs another seed must therefore replace `call` before
 * it uses them. The last group makes one database write after another fail, to show that a save
 * leaves no part of itself behind.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import type { WorksheetRecord } from '../../../src/api/types/worksheets.ts'
import type { LinkedRecord } from '../../../src/core/fields/types.ts'
import { Database } from '../../base/database.ts'
import { compare } from '../../demo/applications/worksheet.ts'
import { seedDemo } from '../../demo/seed.ts'
import { seedWith, startDemo, withRows } from '../../testClient.ts'
import { readWorksheet } from '../../worksheets/stored.ts'

const base = '/worksheet/api/v1/t/worksheets'

/**
 * Some tests replace only `call` and leave this at the demo from `beforeEach`. Signing in through
 * `demo` there would reach other data than the helpers read.
 */
let demo: ReturnType<typeof startDemo>
let call: Awaited<ReturnType<typeof demo.signIn>>
beforeEach(async () => {
  demo = startDemo()
  call = await demo.signIn('grace', 'harbour')
})
// The spy on `Database.prototype` reaches every demo, not just the one of its test. Left in place
// by a check that failed halfway, it would make later tests fail, too.
afterEach(() => vi.restoreAllMocks())

async function open(worksheetId: string, number: number) {
  return (await call(`GET ${base}/${worksheetId}/records/${worksheetId}-${number}`)).body.data.fields
}

/**
 * A field that is absent counts as an empty list, so a record without links can be compared like
 * any other.
 */
const idsOf = (links: LinkedRecord[] = []) => links.map(({ id = '' }) => id)
const customerOf = async (order: number) => idsOf((await open('orders', order))['orders-customer'])
const ordersOf = async (customer: number) => idsOf((await open('customers', customer))['customers-orders'])
/**
 * Some seeds put another summary into this field, so this may also be a sum of money.
 */
const countOf = async (customer: number) =>
  Number((await open('customers', customer))['customers-orderCount'])
/**
 * Takes what follows the first hyphen: 'customers-7' gives 7. The id of the worksheet must not
 * hold a hyphen itself.
 */
const numberIn = (id = '') => Number(id.split('-')[1])

/**
 * Takes the entry at the head of the log as the newest, so it has to be read before anything else
 * is saved to that record.
 */
async function lastEntry(worksheetId: string, number: number): Promise<string> {
  const path = `${base}/${worksheetId}/records/${worksheetId}-${number}/get_operation_logs`
  return (await call(`GET ${path}`)).body.data.records[0].detail
}

/**
 * Works from the page of customer 2, whichever order is meant. It takes record ids and sends row
 * ids: 'orders-64' goes out as 'row-orders-64'. The default for `as` is read at each call, so it
 * follows a replaced `call`.
 */
const change = (added: string[], removed: string[] = [], as = call) =>
  as(`POST ${base}/customers/components/customers-orders/update_reference_records`, {
    componentId: 'customers-orders',
    recordId: 'customers-2',
    newReferenceRecordIds: added.map((id) => `row-${id}`),
    deleteReferenceRecordIds: removed.map((id) => `row-${id}`),
  })

describe('a link that both records show', () => {
  it('moves from one record to another, with the sums and the logs of all three', async () => {
    // Who had the order must be read before the move, since afterwards the order names only
    // customer 2.
    const former = numberIn((await customerOf(64))[0])
    const [before, count] = [await ordersOf(2), await countOf(former)]
    // The same order is sent twice, and must still be linked and counted once.
    expect((await change(['orders-64', 'orders-64'])).status).toBe(200)
    expect(await ordersOf(2)).toEqual([...before, 'orders-64'])
    expect(await customerOf(64)).toEqual(['customers-2'])
    expect(await ordersOf(former)).not.toContain('orders-64')
    expect([await countOf(2), await countOf(former)]).toEqual([before.length + 1, count - 1])
    // An order has room for one customer, so `mirrorLinks` changes two records besides customer 2:
    // the order, and the customer that loses it. Each gets its own entry. The name of the former
    // customer is left open, as it depends on the seed.
    expect([
      await lastEntry('customers', 2),
      await lastEntry('customers', former),
      await lastEntry('orders', 64),
    ]).toEqual([
      'Orders: + SO-0064',
      'Orders: − SO-0064',
      expect.stringMatching(/^Customer: .+ → Peak Outdoor Supplies$/),
    ])

    // Now the same link is changed from the order's side. Its customer goes from 2 to 9, so
    // `mirrorLinks` takes the order out of customer 2 and adds it to customer 9.
    await call(`PUT ${base}/orders/records/orders-64`, { fields: { 'orders-customer': ['row-customers-9'] } })
    expect(await ordersOf(2)).toEqual(before)
    expect(await ordersOf(9)).toContain('orders-64')
    expect(await countOf(9)).toBe((await ordersOf(9)).length)

    await change([], before)
    expect(await ordersOf(2)).toEqual([])
  })

  it('takes over anew what the other record is, also when it is made from there', async () => {
    // With this seed the order keeps the phone number that its customer had when they were linked.
    const seed = seedWith('orders', 'orders-customerPhone', { extra: { type: 'STORAGE' } })
    call = await startDemo({ seed }).signIn('grace', 'harbour')
    const phoneOf = async (order: number) => (await open('orders', order))['orders-customerPhone']
    const phone = (await open('customers', 2))['customers-phone']
    // If both numbers were the same from the start, the match after the change would prove
    // nothing.
    expect(await phoneOf(64)).not.toBe(phone)
    await change(['orders-64'])
    expect(await phoneOf(64)).toBe(phone)
    // When the linked record is deleted, `write` in `mirrorLinks` drops no values taken over from
    // it, so the number outlives its customer.
    await call(`DELETE ${base}/customers/records/batch_delete`, { recordIds: ['customers-2'] })
    expect(await phoneOf(64)).toBe(phone)
  })

  it('goes with a deleted record, and is no longer summed up', async () => {
    const former = numberIn((await customerOf(64))[0])
    const count = await countOf(former)
    await call(`DELETE ${base}/orders/records/batch_delete`, { recordIds: ['orders-64'] })
    expect(await countOf(former)).toBe(count - 1)
  })

  it('can’t be made to what isn’t there, or moved by people who may not change both records', async () => {
    expect((await change(['orders-999'])).status).toBe(404)
    expect((await change(['orders-64'], [], await demo.signIn('chikeung', 'harbour'))).status).toBe(403)

    const priya = await demo.signIn('priya', 'harbour')
    const { records } = (await priya(`GET ${base}/orders/records?size=64`)).body.data
    // The rest of the test needs at least one order that priya may read but not change.
    const foreign = idsOf(records.filter(({ editFlag }: WorksheetRecord) => !editFlag))
    const order = foreign[0]!
    const customer = await customerOf(numberIn(order))
    expect((await change([order], [], priya)).status).toBe(403)
    expect(await customerOf(numberIn(order))).toEqual(customer)
    // Grace makes the link first, so that there is one to remove. Removing it would take the order
    // away from its customer, and `mirrorLinks` demands the right to change the order for that.
    await change([order])
    expect((await change([], [order], priya)).status).toBe(403)
    expect(await ordersOf(2)).toContain(order)
  })

  it('stays with the old record when that is copied', async () => {
    const orders = await ordersOf(2)
    const path = `${base}/customers/records`
    expect((await call(`POST ${path}/batch_copy`, { recordIds: ['customers-2'] })).status).toBe(200)
    const [copy] = (await call(`GET ${path}`)).body.data.records
    const { fields } = (await call(`GET ${path}/${copy.id}`)).body.data
    // An order can't belong to both customers. If the copy had kept the links, it would have taken
    // the orders from the original.
    expect(idsOf(fields['customers-orders'])).toEqual([])
    expect(await ordersOf(2)).toEqual(orders)
  })
})

it('to a deleted record counts for none, also where that record knew nothing of it', async () => {
  // The subtotal becomes a count of the lines that have a product: 2 for the new order, and 1 once
  // products-2 is deleted.
  const summary = { referenceComponentId: 'orderLines-product', extra: { type: 'COUNT_NON_NULL' } } as const
  call = await startDemo({ seed: seedWith('orders', 'orders-subtotal', summary) }).signIn('grace', 'harbour')
  const lines = [1, 2].map((number) => ({
    operateType: 'CREATE',
    rowId: `new ${number}`,
    'orderLines-product': [`row-products-${number}`],
  }))
  const order = (await call(`POST ${base}/orders/records`, { fields: { 'orders-lines': lines } })).body.data
  await call(`DELETE ${base}/products/records/batch_delete`, { recordIds: ['products-2'] })
  const { fields } = (await call(`GET ${base}/orders/records/${order.id}`)).body.data
  expect([order.fields['orders-subtotal'], fields['orders-subtotal']]).toEqual([2, 1])

  const [customer] = (await open('inquiries', 1))['inquiries-customer']
  await call(`DELETE ${base}/customers/records/batch_delete`, { recordIds: [customer.id] })
  // The link must count as empty for filters as well, not just look empty when the record is
  // opened.
  const filters = JSON.stringify([{ componentId: 'inquiries-customer', filterType: 'EMPTY' }])
  const { body } = await call(`GET ${base}/inquiries/records?${new URLSearchParams({ filters })}`)
  expect(idsOf(body.data.records)).toContain('inquiries-1')
})

it('tells when the other record was made, and by whom', async () => {
  const startWith = async (...field: Parameters<typeof seedWith>) =>
    (call = await startDemo({ seed: seedWith(...field) }).signIn('grace', 'harbour'))
  // `createdAt` lies on the record itself, beside its `fields`. The filter should let all orders
  // of customer 1 through, so the count must equal the number of links.
  const selectRecordFilters = [compare('createdAt', 'GREATER', '2020-01-01')]
  await startWith('customers', 'customers-orderCount', {
    extra: { type: 'COUNT_NON_NULL', selectRecordFilters },
  })
  await call(`PUT ${base}/customers/records/customers-1`, { fields: { 'customers-name': 'Renamed' } })
  expect(await countOf(1)).toBe((await ordersOf(1)).length)

  await startWith('staff', 'staff-customerCategory', { referenceComponentId: 'createdBy' })
  // A save that sends no fields is enough to bring the value in.
  await call(`PUT ${base}/staff/records/staff-5`, { fields: {} })
  expect((await open('staff', 5))['staff-customerCategory']).toMatchObject([{ id: 'budi' }])
})

describe('a save', () => {
  // `draftRows` passes over rows without an `operateType`, and keeps the `rowId` of a new row as
  // its `creationKey`.
  const line = { 'orderLines-price': 10, 'orderLines-quantity': 3, operateType: 'CREATE', rowId: 'new' }
  const create = () =>
    call(`POST ${base}/orders/records`, {
      fields: { 'orders-customer': ['row-customers-9'], 'orders-lines': [line] },
    })

  it('is whole or leaves nothing, wherever its work ends', async () => {
    vi.spyOn(console, 'error').mockReturnValue()
    const look = async () => ({
      customer: await open('customers', 9),
      orders: (await call(`GET ${base}/orders/records`)).body.data.total,
      log: await lastEntry('customers', 9),
    })
    const before = await look()
    const write = Database.prototype.run
    let ends = 0
    // Each round lets one more write through: with `ends` at 3, three succeed and the fourth
    // throws. The loop stops at the first round in which the save needs no more writes than it is
    // allowed.
    for (let made; made?.status !== 200; ends++) {
      let left = ends
      const writing = vi.spyOn(Database.prototype, 'run').mockImplementation(function (
        this: Database,
        ...of
      ) {
        // Just one write fails in a round. `left` is below zero from then on, so whatever the
        // server still writes after the error goes through.
        if (left-- === 0) throw new Error('The work ends here')
        return write.apply(this, of)
      })
      made = await create()
      // In the round that succeeds, `left` may have come down to exactly 0, and the next write
      // would throw.
      writing.mockRestore()
      // The number also shows that the failed rounds used none up.
      if (made.status === 200) expect(made.body.data.title).toBe('SO-0065')
      else expect(await look()).toEqual(before)
    }
    // `ends` goes up once more after the successful round, so this asks for at least four writes.
    // With fewer, the loop would have tested little.
    expect(ends).toBeGreaterThan(4)
    expect(await countOf(9)).toBe(before.customer['customers-orders'].length + 1)
    expect(await lastEntry('customers', 9)).toBe('Orders: + SO-0065')
  })

  it('reaches what is summed up of sums', async () => {
    demo = startDemo({
      seed(platform) {
        seedDemo(platform)
        // The customer now sums up order totals, which themselves rest on the lines: a change has
        // to climb from line to order to customer.
        const sum = { referenceComponentId: 'orders-total', extra: { type: 'SUM' } }
        const components = readWorksheet(platform.db, 'customers')!.components.map((field) =>
          field.id === 'customers-orderCount' ? { ...field, ...sum } : field,
        )
        platform.db.update('worksheets', 'customers', { components: JSON.stringify(components) })
      },
    })
    call = await demo.signIn('grace', 'harbour')
    const { id, fields } = await withRows(call, 'orders', (await create()).body.data)
    const before = await countOf(9)
    const [{ rowId } = {}] = fields['orders-lines'] as LinkedRecord[]
    // An `UPDATE` must name a stored row, or `draftRows` refuses it. The price isn't sent and
    // stays at 10.
    const changed = { rowId, operateType: 'UPDATE', 'orderLines-quantity': 13 }
    await call(`PUT ${base}/orders/records/${id}`, { fields: { 'orders-lines': [changed] } })
    // Ten more pieces at 10 each make 100 on the line. The expected rise is that of the order's
    // total, 105.
    expect((await countOf(9)) - before).toBeCloseTo(105)
  })

  it('brings along what its author can’t read, unless they wrote something else', async () => {
    // The text reads the credit limit of whichever customer `orders-customer` leads to, so another
    // customer means another text.
    const custom = '<ownerBy>: up to <customers-creditLimit~orders-customer>'
    const rights = { customers: { fields: { 'customers-creditLimit': { read: false } } } }
    demo = startDemo({
      seed(platform) {
        seedDemo(platform)
        const components = readWorksheet(platform.db, 'orders')!.components.concat({
          id: 'limit',
          type: 'TEXT',
          defaultValue: { type: 'CUSTOM', custom, extra: [] },
        })
        platform.db.update('worksheets', 'orders', { components: JSON.stringify(components) })
        platform.db.update('roles', 'packer', { rights: JSON.stringify(rights) })
      },
    })
    call = await demo.signIn('grace', 'harbour')
    const packer = await demo.signIn('xiaoming', 'harbour')
    // The result is read as grace whoever has saved, so that the rights of the packer don't colour
    // it.
    const limitAfter = async (as: typeof call, fields: object) => {
      await as(`PUT ${base}/orders/records/orders-3`, { fields })
      return (await open('orders', 3)).limit
    }
    const [second, fifth] = [2, 5].map((number) => ({ 'orders-customer': [`row-customers-${number}`] }))
    const limitOf = async (number: number) => (await open('customers', number))['customers-creditLimit']
    expect(await limitAfter(call, { ...second, limit: 'none' })).toBe('none')
    expect(await limitAfter(packer, fifth!)).toBe(`李小明: up to ${await limitOf(5)}`)
    expect(await limitAfter(packer, { ...second, limit: 'ask Grace' })).toBe('ask Grace')
    // A form that can read it has decided by itself.
    expect(await limitAfter(call, fifth!)).toBe('ask Grace')

    const limitOfNew = async (fields: object) =>
      (await packer(`POST ${base}/orders/records`, { fields })).body.data.fields.limit
    expect(await limitOfNew(fifth!)).toBe(`李小明: up to ${await limitOf(5)}`)
    // An empty text is also an answer. The field was sent, so the platform doesn't put its default
    // there.
    expect(await limitOfNew({ ...fifth, limit: '' })).toBeUndefined()
  })

  it('reaches what rows and texts say of a linked record', async () => {
    // Shared by a sum and a field that shows the stock directly, so both ways of reading a linked
    // record are tried.
    const link = { referenceRecordId: 'orderLines-product', referenceComponentId: 'products-stock' }
    const template = '<orderLines-product>'
    demo = startDemo({
      seed(platform) {
        seedDemo(platform)
        const components = readWorksheet(platform.db, 'orderLines')!.components.concat(
          { id: 'stock', type: 'SUMMARY', ...link, extra: { type: 'SUM' } },
          { id: 'label', type: 'TEXT_COMB', defaultValue: { type: 'CUSTOM', custom: template, extra: [] } },
          { id: 'shown', type: 'REFERENCE_FIELD', ...link },
          {
            id: 'caller',
            type: 'TEXT_COMB',
            defaultValue: { type: 'CUSTOM', custom: '<orders-customerPhone>', extra: [] },
          },
        )
        platform.db.update('worksheets', 'orderLines', { components: JSON.stringify(components) })
        // This sum is two steps away from the product: stock, then `shown` in the line, then the
        // order.
        const order = readWorksheet(platform.db, 'orders')!.components.concat({
          id: 'allShown',
          type: 'SUMMARY',
          referenceRecordId: 'orders-lines',
          referenceComponentId: 'shown',
          extra: { type: 'SUM' },
        })
        platform.db.update('worksheets', 'orders', { components: JSON.stringify(order) })
      },
    })
    call = await demo.signIn('grace', 'harbour')
    const product = { 'orderLines-product': ['row-products-3'] }
    const fields = { 'orders-lines': [{ ...line, ...product }], 'orders-customer': ['row-customers-9'] }
    const { id } = (await call(`POST ${base}/orders/records`, { fields })).body.data
    // The order isn't saved again from here on. What its line and its sum say next can come only
    // from the saves of the product and the customer.
    await call(`PUT ${base}/products/records/products-3`, {
      fields: { 'products-name': 'Kite', 'products-stock': 7 },
    })
    const phone = { 'customers-phone': '+85261234567' }
    await call(`PUT ${base}/customers/records/customers-9`, { fields: phone })
    const saved = (await call(`GET ${base}/orders/records/${id}`)).body.data
    const order = (await withRows(call, 'orders', saved)).fields
    expect(order['orders-lines']).toMatchObject([
      { fields: { stock: 7, label: 'Kite', caller: '+85261234567' } },
    ])
    expect(order.allShown).toBe(7)
  })

  it('reaches records that are called like a linked one', async () => {
    // Lines now take their title from the product, so renaming it must rename lines that nobody
    // has touched. At least one seeded line has to lead to products-3.
    const seed = seedWith('orderLines', 'orderLines-product', { titleFlag: true })
    call = await startDemo({ seed }).signIn('grace', 'harbour')
    await call(`PUT ${base}/products/records/products-3`, { fields: { 'products-name': 'Kite' } })
    const named = (await call(`GET ${base}/orderLines/records?size=200`)).body.data.records
    expect(named.map(({ title }: WorksheetRecord) => title)).toContain('Kite')
  })
})
