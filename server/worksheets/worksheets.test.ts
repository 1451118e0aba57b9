/*
 * Runs worksheets, their views and the limits of roles through the HTTP routes of a demo server. A
 * new demo is started and signed in to before each test, so tests may delete or rename what they
 * like. The helpers unwrap answers and can act as another user, which is how the role tests
 * compare what different people see. Expected ids, names and numbers come from the demo's seed
 * data, so a change there can break tests here.
 */
import { beforeEach, describe, expect, it } from 'vitest'
import type { Section, Worksheet, WorksheetView } from '../../src/api/types/worksheets.ts'
import type { Component } from '../../src/core/fields/types.ts'
import { seedWith, startDemo, withRows } from '../testClient.ts'

const base = '/worksheet/api/v1/t'

let demo: ReturnType<typeof startDemo>
/**
 * The default caller, who may administer the application in these tests; others sign in where a
 * test needs fewer rights.
 */
let call: Awaited<ReturnType<typeof demo.signIn>>
beforeEach(async () => {
  demo = startDemo()
  call = await demo.signIn('grace', 'harbour')
})

type Call = typeof call
const names = (items: { name: string }[]) => items.map(({ name }) => name)

/**
 * Sections come in their order, which the tests rely on: index 0 is the main section of the orders
 * application and index 1 the warehouse.
 */
async function listSections(as: Call = call, applicationId = 'orders'): Promise<Section[]> {
  return (await as(`GET ${base}/applications/${applicationId}/sections`)).body.data.records
}

async function openWorksheet(id: string, as: Call = call): Promise<Worksheet> {
  return (await as(`GET ${base}/worksheets/${id}`)).body.data
}

/**
 * The empty `sectionId` leaves the choice to the server, and the tests expect the new worksheet at
 * the end of the first section.
 */
const form = {
  applicationId: 'orders',
  sectionId: '',
  name: 'Suppliers 供应商',
  icon: 'iconfont if-chouti',
  type: 0,
  iconColor: '#0F72BF',
}

describe('worksheets', () => {
  // Falls back to an empty list, so an absent link shows up as a failed comparison, not as a
  // thrown error.
  const columnsOf = (fields: Component[] = [], id: string) =>
    fields.find((field) => field.id === id)?.referenceWorksheetComponents ?? []

  it('describe what they link to, and of the worksheets behind that only what is shown or calculated with', async () => {
    const customers = columnsOf((await openWorksheet('orders')).components, 'orders-customer')
    // One step away, a column is described even though this one isn't expected in the list two
    // steps away.
    expect(customers.map(({ id }) => id)).toContain('customers-note')
    // An exact list in exact order: a further column that slips through from the worksheet two
    // steps away fails the test.
    expect(columnsOf(customers, 'customers-orders').map(({ id }) => id)).toEqual([
      'orders-number',
      'orders-customer',
      'orders-total',
      'orders-status',
      'orders-dueDate',
    ])
  })

  it('tell what a field shows in the end, however far away it is', async () => {
    // Makes the link from customers back to orders show a column that itself shows a field of the
    // customer. The path is then orders, customer, that customer's orders, and the phone number of
    // their customer.
    const changes = { referenceShowComponentIds: ['orders-customerPhone'] }
    // The seed can't be changed once the demo runs, so this test replaces the one from
    // `beforeEach` and signs in again.
    demo = startDemo({ seed: seedWith('customers', 'customers-orders', changes) })
    const { components } = await openWorksheet('orders', await demo.signIn('grace', 'harbour'))
    const farOrders = columnsOf(columnsOf(components, 'orders-customer'), 'customers-orders')
    const phone = farOrders.find(({ id }) => id === 'orders-customerPhone')
    // The column must carry the field at the end of the path, or the client couldn't tell that it
    // shows a telephone number.
    expect(phone?.referenceComponent).toMatchObject({ id: 'customers-phone', type: 'TELEPHONE' })
  })

  it('are created ready for use, renamed, hidden, moved and deleted', async () => {
    await call(`POST ${base}/worksheets`, form)
    // The id is read from the list, at the place where a new worksheet is expected: last in the
    // first section.
    const { id } = (await listSections())[0]!.worksheets.at(-1)!
    const created = await openWorksheet(id)
    expect(created.views).toHaveLength(1)
    // `toMatchObject` also compares the length of arrays, so beside the system columns there must
    // be exactly one field, the title.
    expect(created.components.filter(({ systemFlag }) => !systemFlag)).toMatchObject([
      { type: 'TEXT', titleFlag: true },
    ])
    expect(names((await listSections())[0]!.worksheets).at(-1)).toBe(form.name)

    // `views: null` is sent on purpose: saving the name must leave the views alone, which is
    // checked after the move.
    await call(`PUT ${base}/worksheets/${id}`, { name: 'Makers', icon: form.icon, hide: true, views: null })
    await call(`POST ${base}/worksheets/${id}/move`, {
      applicationId: 'orders',
      sectionId: 'orders-warehouse',
    })
    // The new name and the hidden state must survive the move to the other section.
    expect((await listSections())[1]!.worksheets.at(-1)).toMatchObject({ name: 'Makers', hide: true })
    expect((await openWorksheet(id)).views).toHaveLength(1)

    await call(`DELETE ${base}/worksheets/${id}`, { applicationId: 'orders' })
    expect((await call(`GET ${base}/worksheets/${id}`)).status).toBe(404)
  })

  it('offer no field whose worksheet was deleted', async () => {
    await call(`DELETE ${base}/worksheets/customers`)
    const { components, worksheetPermission } = await openWorksheet('orders')
    // The link stays in the list but is marked unreadable, since nothing is left for it to lead
    // to.
    expect(components.find(({ id }) => id === 'orders-customer')).toMatchObject({ readable: false })
    // The permissions must agree with the field itself, as the client gets both.
    expect(worksheetPermission?.componentPermissions).toContainEqual(
      expect.objectContaining({ componentId: 'orders-customer', readFlag: false }),
    )
  })

  it('are found by a part of their name, unless their section is hidden', async () => {
    // Ends with an open `search=`, so a term can be appended; left empty, it finds everything the
    // caller is offered.
    const search = `GET ${base}/worksheets?applicationId=orders&page=1&size=10000&subWorksheetFlag=false&search=`
    // The capitals find "Visits", so case doesn't matter.
    expect(names((await call(`${search}VISIT`)).body.data.records)).toEqual(['客户拜访 Visits'])
    const seller = await demo.signIn('priya', 'harbour')
    const offered = names((await seller(search)).body.data.records)
    // What the administrator finds and the seller doesn't. Comparing the two lists keeps the test
    // independent of the other worksheets in the seed.
    const hidden = names((await call(search)).body.data.records).filter((name) => !offered.includes(name))
    expect(hidden).toEqual(['Prices of last year'])
  })

  it('are copied with their views, rows and newest records', async () => {
    const { id } = (
      await call(`POST ${base}/worksheets/orders/copy`, { sectionId: 'orders-main', copyRecordFlag: true })
    ).body.data
    const [original, copy] = [await openWorksheet('orders'), await openWorksheet(id)]
    expect(names(copy.views)).toEqual(names(original.views))

    // Takes two requests, because the list only serves to find the id; the record is then read by
    // itself and its sub-form rows are added.
    const newest = async (worksheetId: string) => {
      const { records } = (await call(`GET ${base}/worksheets/${worksheetId}/records?size=1`)).body.data
      const { data } = (await call(`GET ${base}/worksheets/${worksheetId}/records/${records[0].id}`)).body
      return withRows(call, worksheetId, data)
    }
    const [first, second] = [await newest('orders'), await newest(id)]
    // An equal title shows that the newest record was copied with its number, not given a new one.
    expect(second.title).toBe(first.title)
    const [rows, copiedRows] = [first, second].map(({ fields }) => fields['orders-lines'] as unknown[])
    // Only the number of rows is compared here; that they are separate rows is shown at the end by
    // deleting the copy.
    expect(copiedRows).toHaveLength(rows!.length)
    // Its own records count on from the copied ones.
    await call(`POST ${base}/worksheets/${id}/records`, { applicationId: 'orders', fields: {} })
    // The counter of the copy has to start after the highest copied number. If it began anew,
    // numbers would appear twice.
    expect((await newest(id)).title).toBe('SO-0065')
    // The copy has rows of its own.
    await call(`DELETE ${base}/worksheets/${id}`, {})
    // If both worksheets shared one row worksheet, deleting the copy would take the original's
    // rows along.
    expect((await newest('orders')).fields['orders-lines']).toEqual(rows)
  })

  it('go along when an application is copied, with their links among each other', async () => {
    const { id } = (await call(`POST ${base}/applications/orders/copy`, { applicationGroupId: 'sales' })).body
      .data
    const [main, warehouse] = await listSections(call, id)
    expect(names(warehouse!.worksheets)).toContain('Products')
    // Relies on orders and customers being the first two worksheets of the main section.
    const [orders, customers] = main!.worksheets
    const copy = await openWorksheet(orders!.id)
    const link = copy.components.find((component) => component.id === 'orders-customer')
    // The link must lead to the copied customers. With the old id, the new application would still
    // depend on the original.
    expect(link?.referenceWorksheetId).toBe(customers!.id)
    // Here no records come along, unlike in the worksheet copy above, which asked for them with
    // `copyRecordFlag`.
    expect((await call(`GET ${base}/worksheets/${orders!.id}/records`)).body.data.total).toBe(0)
  })

  it('choose from their own views and offer their actions when they are copied', async () => {
    const viewId = 'customers-view-2'
    // A link may be limited to the records of one view. The seed sets the second view of
    // customers, whose copy gets a new id.
    const own = startDemo({ seed: seedWith('orders', 'orders-customer', { extra: { viewId } }) })
    const grace = await own.signIn('grace', 'harbour')
    const read = async (path: string) => (await grace(`GET ${base}/${path}`)).body.data
    const copy = async (path: string) => (await grace(`POST ${base}/${path}/copy`, {})).body.data.id

    const [main] = await listSections(grace, await copy('applications/orders'))
    const [orders, customers] = main!.worksheets
    const { components } = await read(`worksheets/${orders!.id}`)
    const link = components.find(({ id }: { id: string }) => id === 'orders-customer')
    // Index 1 is the copy of that second view, so the setting must have been translated to the new
    // id.
    expect(link.extra.viewId).toBe((await read(`worksheets/${customers!.id}`)).views[1].id)

    // The entries are awaited in turn: the original's actions are read before its copy is made.
    const [offered, copied] = [
      await read('worksheets/inquiries/actions'),
      await read(`worksheets/${await copy('worksheets/inquiries')}/actions`),
    ]
    expect(names(copied.records)).toEqual(names(offered.records))
    own.close()
  })
})

/** How many there are of each kind that can be made by a tap. */
async function count() {
  const read = async (path: string) => (await call(`GET ${base}/${path}`)).body.data
  const sections = await listSections()
  // The keys are the kinds named in the table below, which looks up its count by them. Sections
  // and worksheets are those of the orders application alone, so copying an application raises
  // just the number of applications.
  return {
    applications: (await read('applications')).total,
    groups: (await read('application_groups')).total,
    sections: sections.length,
    worksheets: sections.flatMap(({ worksheets }) => worksheets).length,
    views: (await openWorksheet('products')).views.length,
    records: (await read('worksheets/products/records?viewId=products-view-1&size=1')).total,
  }
}

// Each row gives the kind that should grow by one, the path and the body. A new route that creates
// something belongs here, too.
it.each([
  ['sections', 'applications/orders/sections', { name: 'New' }],
  ['groups', 'application_groups', { name: 'New' }],
  ['worksheets', 'worksheets', form],
  ['worksheets', 'worksheets/products/copy', { sectionId: '' }],
  ['views', 'worksheets/products/views', { name: 'New', type: 'TABLE' }],
  ['records', 'worksheets/products/records/batch_copy', { recordIds: ['products-1'] }],
  ['applications', 'applications/orders/copy', {}],
] as const)('adds to the %s once by %s, however often the answer is lost', async (kind, path, body) => {
  const before = await count()
  const send = (key: string) => call(`POST ${base}/${path}`, body, { 'idempotency-key': key })
  // Both requests carry the key "k1", as when a client never got the answer and tries again.
  const [first, again] = [await send('k1'), await send('k1')]
  // The second answer must equal the first, including any id in it, so the client can go on as if
  // nothing had happened.
  expect([first.status, again.body]).toEqual([200, first.body])
  // Compares all counts, so the test also fails when something of another kind is added on the
  // side.
  expect(await count()).toEqual({ ...before, [kind]: before[kind] + 1 })
})

it('adds views and keeps their order', async () => {
  const view = {
    applicationId: 'orders',
    name: 'View 4',
    type: 'TABLE',
    filters: [],
    rowHeight: 36,
    hideComponentIds: [],
  }
  expect((await call(`POST ${base}/worksheets/customers/views`, view)).body.code).toBe(200)
  // The new view was added last, so reversing puts it first. The list differs from the stored
  // order, so a route that did nothing would fail.
  const viewIds = (await openWorksheet('customers')).views.map(({ id }) => id).reverse()
  await call(`PUT ${base}/worksheets/customers/views/batch_sort`, { viewIds })
  const sorted: WorksheetView[] = (await openWorksheet('customers')).views
  expect(sorted.map(({ id }) => id)).toEqual(viewIds)
  // Shows both that the view was added at the end and that sorting moved it.
  expect(sorted[0]?.name).toBe('View 4')
})

describe('roles', () => {
  it('see and change what they are left', async () => {
    const packer = await demo.signIn('xiaoming', 'harbour')
    const application = (await packer(`GET ${base}/applications/orders`)).body.data
    expect(application.applicationPermission).toMatchObject({ adminFlag: false, roleType: 'CUSTOM' })
    const sections = await listSections(packer)
    // The first section has an empty name, and it is listed all the same.
    expect(names(sections)).toEqual(['', 'Warehouse 仓库'])
    // Worksheets that the role doesn't see are left out of the list.
    expect(names(sections[0]!.worksheets)).toEqual(['Orders', 'Customers'])
    // 404 and not 403: the answer doesn't tell that the worksheet exists.
    expect((await packer(`GET ${base}/worksheets/visits`)).status).toBe(404)

    const { components, worksheetPermission } = await openWorksheet('orders', packer)
    // The field is still listed, marked unreadable.
    expect(components.find(({ id }) => id === 'orders-total')?.readable).toBe(false)
    expect(worksheetPermission?.createFlag).toBe(false)
    // What can't be read can't be changed either, so both flags are false.
    expect(worksheetPermission?.componentPermissions).toContainEqual(
      expect.objectContaining({ componentId: 'orders-total', readFlag: false, editFlag: false }),
    )
  })

  it('read only, also in worksheets that are made later', async () => {
    await call(`POST ${base}/worksheets`, form)
    // The id is made after the role was stored, so the role can't name it; what applies is its "*"
    // entry.
    const { id } = (await listSections())[0]!.worksheets.at(-1)!
    const reader = await demo.signIn('chikeung', 'harbour')
    expect((await openWorksheet(id, reader)).worksheetPermission?.createFlag).toBe(false)
    // The flag alone only guides the client. The server has to refuse the request itself, with
    // 403, since this reader does see the worksheet.
    expect((await reader(`POST ${base}/worksheets/${id}/records`, { fields: {} })).status).toBe(403)
  })

  it('don’t get to see hidden worksheets, by their address either', async () => {
    const seller = await demo.signIn('priya', 'harbour')
    // The worksheet, its records and its switches are separate routes, and each must hide it by
    // itself.
    for (const path of ['oldPrices', 'oldPrices/records', 'oldPrices/function_switchs']) {
      expect((await seller(`GET ${base}/worksheets/${path}`)).status).toBe(404)
      // The same addresses work for the administrator, which proves that the 404 comes from the
      // rights and not from a wrong path.
      expect((await call(`GET ${base}/worksheets/${path}`)).status).toBe(200)
    }
  })

  it('leave the worksheets themselves to administrators', async () => {
    const seller = await demo.signIn('priya', 'harbour')
    // Creating, renaming and deleting are each tried, as each route needs its own check. The
    // seller can open orders, so the refusal is 403.
    expect((await seller(`POST ${base}/worksheets`, form)).status).toBe(403)
    expect((await seller(`PUT ${base}/worksheets/orders`, { name: 'Mine' })).status).toBe(403)
    expect((await seller(`DELETE ${base}/worksheets/orders`, {})).status).toBe(403)
  })
})
