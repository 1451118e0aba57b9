/*
 * Tests the tools around single records against an in-process demo: the operation log, custom
 * actions, copying and printing. Each test starts its own demo, signs people in and gets back
 * callers that take a method with a path and return a status and a body. A test makes a change
 * through these callers and then reads it back, in several tests as two people, because a reader's
 * role decides what the log and the offered actions tell them. Extra roles, actions and default
 * values go in through the seed, before anybody signs in.
 */
import { expect, it } from 'vitest'
import type { Worksheet, WorksheetRecord } from '../../src/api/types/worksheets.ts'
import type { WorksheetAction } from '../../src/core/actions/index.ts'
import { addAction } from '../actions/actions.ts'
import { compare } from '../demo/applications/worksheet.ts'
import { seedDemo } from '../demo/seed.ts'
import { seedWith, startDemo, withRows } from '../testClient.ts'

/**
 * The worksheet's name occurs once in this path, so tests reach a sibling worksheet by replacing
 * it.
 */
const base = '/worksheet/api/v1/t/worksheets/inquiries'

it('the log tells who changed what', async () => {
  const { signIn } = startDemo()
  const grace = await signIn('grace', 'harbour')
  await grace(`PUT ${base}/records/inquiries-2`, {
    fields: { 'inquiries-status': ['lost'], 'inquiries-remarks': 'Too expensive' },
  })
  const log = (await grace(`GET ${base}/records/inquiries-2/get_operation_logs`)).body.data.records
  const entries = log.map((entry: { operationBy: { nickname: string }; detail: string }) => [
    entry.operationBy.nickname,
    entry.detail,
  ])
  // The newest entry comes first. Within an entry the fields don't follow the order of the
  // request: the status was sent before the remarks, yet the remarks are told first.
  expect(entries).toEqual([
    ['Grace Chan', 'Anything else?: nothing → Too expensive; Status: Won → Lost'],
    ['Budi Santoso', 'Created this record'],
  ])
})

it('the log keeps quiet about links to a worksheet that its reader doesn’t see', async () => {
  const { signIn } = startDemo()
  const [grace, oscar] = [await signIn('grace', 'harbour'), await signIn('oscar', 'harbour')]
  const fields = { 'inquiries-status': ['lost'], 'inquiries-customer': ['row-customers-3'] }
  // One save changes both a plain field and a link, so the same entry can be read with the link
  // and without it.
  await grace(`PUT ${base}/records/inquiries-2`, { fields })
  const [seen, told] = await Promise.all(
    [grace, oscar].map(async (call) => {
      const log = await call(`GET ${base}/records/inquiries-2/get_operation_logs`)
      return log.body.data.records[0].detail
    }),
  )
  expect(seen).toContain('Customer: nothing → Mrs. Wong’s Kitchen')
  // The whole text is compared here, so even a bare mention of the hidden field would fail.
  expect(told).toBe('Status: Won → Lost')
})

it('the log doesn’t take a link to a deleted record for none', async () => {
  const { signIn } = startDemo()
  const grace = await signIn('grace', 'harbour')
  const customers = base.replace('inquiries', 'customers')
  // The link is changed while its target still exists and the target is deleted afterwards. The
  // log therefore has to name a record that is gone, and must not say “nothing”, which would mean
  // that the field was empty. Link fields hold row ids (row-customers-3), while the delete takes
  // the record's id (customers-3).
  await grace(`PUT ${base}/records/inquiries-1`, { fields: { 'inquiries-customer': ['row-customers-3'] } })
  await grace(`DELETE ${customers}/records/batch_delete`, { recordIds: ['customers-3'] })
  const log = (await grace(`GET ${base}/records/inquiries-1/get_operation_logs`)).body.data.records
  expect(log.map(({ detail }: { detail: string }) => detail)).toContain(
    'Customer: 北京胡同酒店 → a deleted record',
  )
})

it('the log tells of rows that came, went or changed', async () => {
  const { signIn } = startDemo()
  const grace = await signIn('grace', 'harbour')
  const parcels = [
    { rowId: 'row-parcels-3', operateType: 'UPDATE', 'parcels-weight': 99 },
    { rowId: 'row-parcels-4', operateType: 'DELETE' },
    { rowId: 'new', operateType: 'CREATE', 'parcels-content': 'Kites', 'parcels-weight': 1 },
  ]
  await grace(`PUT ${base}/records/inquiries-3`, { fields: { 'inquiries-parcels': parcels } })
  const [entry] = (await grace(`GET ${base}/records/inquiries-3/get_operation_logs`)).body.data.records
  // A changed row shows its old and new figures in brackets, a deleted one has a minus sign and a
  // new one a plus. The anchors at both ends rule out any further row or field in the entry.
  expect(entry.detail).toMatch(/^Parcels: Buku pelajaran \(.+ → .*99.*\), − 展覽海報, \+ Kites$/)
})

it('the log keeps quiet about a row when its reader sees nothing of what changed there', async () => {
  const { signIn } = startDemo()
  const [grace, xiaoming] = [await signIn('grace', 'harbour'), await signIn('xiaoming', 'harbour')]
  const orders = base.replace('inquiries', 'orders')
  const order = (await grace(`GET ${orders}/records/orders-64`)).body.data
  const [line] = (await withRows(grace, 'orders', order)).fields['orders-lines'] as WorksheetRecord[]
  const count = async (call: typeof grace) =>
    (await call(`GET ${orders}/records/orders-64/get_operation_logs`)).body.data.total
  // The first user makes the change, then both readers count the entries that they get. The counts
  // have to wait for the save, or they could miss the new entry.
  const change = async (fields: object) => {
    const row = { rowId: line!.rowId, operateType: 'UPDATE', ...fields }
    await grace(`PUT ${orders}/records/orders-64`, { fields: { 'orders-lines': [row] } })
    return Promise.all([grace, xiaoming].map(count))
  }
  // Both begin with one entry. The price adds one for the first reader alone (2 and 1), the
  // quantity adds one for both (3 and 2), so the second reader lacks just the entry about the
  // price.
  expect(await change({ 'orderLines-price': 7 })).toEqual([2, 1])
  expect(await change({ 'orderLines-quantity': 77 })).toEqual([3, 2])
})

it('a custom action runs on records that it is meant for', async () => {
  const { signIn } = startDemo()
  const grace = await signIn('grace', 'harbour')
  const submit = (action: string, id: string) =>
    grace(`POST ${base}/actions/${action}/submit`, { recordIds: [id] })
  const run = async (action: string, id: string) => (await submit(action, id)).status
  const statusOf = async (id: string) =>
    (await grace(`GET ${base}/records/${id}`)).body.data.fields['inquiries-status']

  expect(await run('won', 'inquiries-1')).toBe(200)
  expect(await statusOf('inquiries-1')).toEqual(['won'])
  // A colleague whose page is older isn't told that they lack the right.
  expect((await submit('won', 'inquiries-1')).body.message).toMatch(/changed meanwhile/)
  // Neither refused action may leave a trace, which is why the status is read once more afterwards
  // and must still be the one from the seed.
  expect(await run('won', 'inquiries-3')).toBe(403)
  expect(await run('to-workshop', 'inquiries-3')).toBe(403)
  expect(await statusOf('inquiries-3')).toEqual(['new'])
})

it('an action runs after its own form has changed what it asks of a record', async () => {
  const price = 'inquiries-price'
  // The action is shown while the price is empty, and its own form requires a price. Saving that
  // form thus ends the condition under which the action was offered.
  const settings: WorksheetAction = {
    id: 'price',
    name: 'Price',
    icon: '',
    color: '',
    clickType: 'INPUT',
    showType: 'CONDITION',
    showFilters: [{ ...compare(price, 'EMPTY', ''), componentType: 'DIGIT' }],
    writeComponents: [{ componentId: price, type: 'REQUIRED' }],
  }
  const { signIn } = startDemo({
    seed(platform) {
      seedDemo(platform)
      addAction(platform.db, 'inquiries', 9, { settings, effect: { 'inquiries-status': ['quoted'] } })
    },
  })
  const grace = await signIn('grace', 'harbour')
  // Stands for the form's save: with 480 in the price, the EMPTY condition no longer holds by the
  // time the action is submitted, and the submit must still succeed.
  await grace(`PUT ${base}/records/inquiries-3`, { fields: { [price]: 480 } })
  const { status } = await grace(`POST ${base}/actions/price/submit`, { recordIds: ['inquiries-3'] })
  expect(status).toBe(200)
})

// The columns are the person, whether they can read the customer field, and the ids of the offered
// actions in their order.
it.each([
  ['grace', true, ['send-quote', 'won', 'add-customer', 'rate-customer', 'reopen', 'to-workshop']],
  // The warehouse may choose from the customers, and neither add nor change any.
  ['xiaoming', true, ['send-quote', 'won', 'reopen', 'to-workshop']],
  ['oscar', false, ['send-quote', 'won', 'reopen', 'to-workshop']],
])('%s is offered what their role can finish', async (person, seesCustomers, expected) => {
  const call = await startDemo().signIn(person, 'harbour')
  const { records } = (await call(`GET ${base}/actions?recordId=inquiries-1`)).body.data
  expect(records.map(({ id }: WorksheetAction) => id)).toEqual(expected)

  const { components, worksheetPermission } = (await call(`GET ${base}`)).body.data as Worksheet
  const isCustomer = (id?: string) => id === 'inquiries-customer'
  expect(components.find(({ id }) => isCustomer(id))?.readable).toBe(seesCustomers)
  const limits = worksheetPermission!.componentPermissions!.find(({ componentId }) => isCustomer(componentId))
  // For the first user the optional chain accepts a missing limit as well as one without the flag.
  // For the others the flag has to be false itself, so undefined isn't enough.
  expect(limits?.referenceWorksheetPermission?.createFlag).toBe(person === 'grace' ? undefined : false)
})

it('an action goes by what a record holds, also where its user doesn’t see that', async () => {
  const { signIn } = startDemo({
    seed(platform) {
      seedDemo(platform)
      // Hides the very fields that the actions' conditions and effects depend on, so the server
      // has to decide from the stored values instead of from what the user gets to see.
      const fields = { 'inquiries-status': { read: false }, 'inquiries-customer': { read: false } }
      const rights = JSON.stringify({ inquiries: { fields } })
      platform.db.insert('roles', { id: 'clerk', applicationId: 'shipping', name: 'Clerk', rights })
      platform.db.insert('roleMembers', { roleId: 'clerk', userId: 'priya' })
    },
  })
  const priya = await signIn('priya', 'harbour')
  const offers = async (id: string) => {
    const records: WorksheetAction[] = (await priya(`GET ${base}/actions?recordId=${id}`)).body.data.records
    // It fills in a record that she can't see to be there.
    expect(records.map((action) => action.id)).not.toContain('rate-customer')
    // An offer counts if it comes as ALWAYS. A condition on the status would be of no use to
    // somebody whose client isn't given the status.
    return records.some((action) => action.id === 'won' && action.showType === 'ALWAYS')
  }
  const run = async (id: string) =>
    (await priya(`POST ${base}/actions/won/submit`, { recordIds: [id] })).status
  // Only the first one has its quote.
  const ids = ['inquiries-1', 'inquiries-3']
  // The offers are read before anything runs, since running the action changes the status that the
  // offer depends on.
  expect(await Promise.all(ids.map(offers))).toEqual([true, false])
  expect(await Promise.all(ids.map(run))).toEqual([200, 403])
})

it('copies a record with rows of its own', async () => {
  const { signIn } = startDemo()
  const grace = await signIn('grace', 'harbour')
  expect((await grace(`POST ${base}/records/batch_copy`, { recordIds: ['inquiries-3'] })).status).toBe(200)
  // Lists begin with the newest record, so the first one is the copy.
  const [copy] = (await grace(`GET ${base}/records`)).body.data.records
  const readRows = async (id: string) =>
    (await withRows(grace, 'inquiries', (await grace(`GET ${base}/records/${id}`)).body.data)).fields[
      'inquiries-parcels'
    ] as WorksheetRecord[]
  const [copied, original] = [await readRows(copy.id), await readRows('inquiries-3')]
  expect(copy.title).toBe('Toko Buku Pelangi')
  expect(copied.map(({ title }) => title)).toEqual(['Buku pelajaran', '展覽海報'])
  // Equal titles with different row ids show that the rows were duplicated, not shared between the
  // two records.
  expect(copied[0]!.rowId).not.toBe(original[0]!.rowId)
})

it('copies a record without what the copier may not fill in, or what only one may hold', async () => {
  // The name is unique and here also has a default that copies the contact. The copy must leave
  // the name empty all the same, so the default may not step in for the value left out.
  const ofContact = { type: 'CUSTOM' as const, custom: '<customers-contact>' }
  const { signIn } = startDemo({ seed: seedWith('customers', 'customers-name', { defaultValue: ofContact }) })
  const priya = await signIn('priya', 'harbour')
  const customers = '/worksheet/api/v1/t/worksheets/customers/records'
  expect((await priya(`POST ${customers}/batch_copy`, { recordIds: ['customers-2'] })).status).toBe(200)
  // The first query gets the newest record, the copy. The second finds the original by its name,
  // which the copy doesn't have.
  const [copy, original] = await Promise.all(
    ['?size=1', '?size=1&keywords=Peak%20Outdoor'].map(
      async (query) => (await priya(`GET ${customers}${query}`)).body.data.records[0].fields,
    ),
  )
  expect(copy['customers-contact']).toBe(original['customers-contact'])
  expect(copy['customers-creditLimit']).toBeUndefined()
  expect(copy['customers-name']).toBeUndefined()

  const movements = '/worksheet/api/v1/t/worksheets/movements/records'
  expect((await priya(`POST ${movements}/batch_copy`, { recordIds: ['movements-1'] })).status).toBe(403)
})

it('prints and exports real files, which wait in the message centre', async () => {
  const { signIn, app } = startDemo()
  const grace = await signIn('grace', 'harbour')
  const options = { printType: ['PDF', 'WORD'], sendMessageFlag: true }
  const printed = (await grace(`POST ${base}/records/inquiries-3/print`, { templateId: options })).body.data
  expect(
    printed.map(({ name, extension }: { name: string; extension: string }) => [name, extension]),
  ).toEqual([
    ['Toko Buku Pelangi', 'pdf'],
    ['Toko Buku Pelangi', 'docx'],
  ])
  // The first four bytes tell the real format whatever the name says. A PDF begins with %PDF, and
  // a DOCX is a ZIP archive, which begins with PK and the bytes 3 and 4. Latin-1 turns each byte
  // into one character, so nothing is lost in the comparison.
  const start = async (address: string) =>
    Buffer.from(await (await app.request(address)).arrayBuffer())
      .subarray(0, 4)
      .toString('latin1')
  expect(
    await Promise.all(printed.map(({ url }: { url: { original: string } }) => start(url.original))),
  ).toEqual(['%PDF', 'PK\u0003\u0004'])

  const messages = (await grace('GET /tenant/api/v1/t/messages')).body.data.records
  expect(messages[0]).toMatchObject({ event: 'RECORD_EXPORT_PRINT' })
  expect(messages[0].detail).toContain(printed[0].url.original)
})
