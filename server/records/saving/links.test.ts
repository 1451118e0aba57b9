import { beforeEach, describe, expect, it } from 'vitest'
import type { LinkedRecord } from '../../../src/core/fields/types.ts'
import { startDemo } from '../../testClient.ts'

const base = '/worksheet/api/v1/t/worksheets'

let demo: ReturnType<typeof startDemo>
let call: Awaited<ReturnType<typeof demo.signIn>>
beforeEach(async () => {
  demo = startDemo()
  call = await demo.signIn('grace', 'harbour')
})

async function open(worksheetId: string, number: number) {
  return (await call(`GET ${base}/${worksheetId}/records/${worksheetId}-${number}`)).body.data.fields
}

const idsOf = (links: LinkedRecord[] = []) => links.map(({ id = '' }) => id)
const customerOf = async (order: number) => idsOf((await open('orders', order))['orders-customer'])
const ordersOf = async (customer: number) => idsOf((await open('customers', customer))['customers-orders'])

const change = (added: string[], removed: string[] = [], as = call) =>
  as(`POST ${base}/customers/components/customers-orders/update_reference_records`, {
    componentId: 'customers-orders',
    recordId: 'customers-2',
    newReferenceRecordIds: added.map((id) => `row-${id}`),
    deleteReferenceRecordIds: removed.map((id) => `row-${id}`),
  })

describe('a link that both records show', () => {
  it('changes on both sides, and is summed up anew on the other one', async () => {
    const [former] = await customerOf(64)
    const before = await ordersOf(2)
    expect((await change(['orders-64', 'orders-64'])).status).toBe(200)
    expect(await ordersOf(2)).toEqual([...before, 'orders-64'])
    expect(await customerOf(64)).toEqual(['customers-2'])
    expect(await ordersOf(Number(former!.split('-')[1]))).not.toContain('orders-64')

    await call(`PUT ${base}/orders/records/orders-64`, { fields: { 'orders-customer': ['row-customers-9'] } })
    expect(await ordersOf(2)).toEqual(before)
    const customer = await open('customers', 9)
    expect(idsOf(customer['customers-orders'])).toContain('orders-64')
    expect(customer['customers-orderCount']).toBe(customer['customers-orders'].length)

    await change([], before)
    expect(await ordersOf(2)).toEqual([])
  })

  it('goes with a deleted record, and is no longer summed up', async () => {
    const [customer] = await customerOf(64)
    const number = Number(customer!.split('-')[1])
    const before = await open('customers', number)
    await call(`DELETE ${base}/orders/records/orders-64`)
    expect((await open('customers', number))['customers-orderCount']).toBe(before['customers-orderCount'] - 1)
  })

  it('can’t be made to what isn’t there, or by people who may only read', async () => {
    expect((await change(['orders-999'])).status).toBe(404)
    expect((await change(['orders-64'], [], await demo.signIn('chikeung', 'harbour'))).status).toBe(403)
  })
})
