/*
 * Plays a guest without a session and signed-in members against the demo server, and checks what
 * links, printed codes and public forms give to outsiders. Each test starts a demo of its own,
 * often with rows changed in `seed` before the first request. The usual path is that a member asks
 * `getShareUrl` for a link, switches it on with a PUT, and the guest then reads through it. Where
 * ends or tries matter, the test holds the clock in a variable that the server reads through
 * `now`.
 */
import { expect, it } from 'vitest'
import type { BusinessRule } from '../../src/core/rules/index.ts'
import type { LinkedRecord } from '../../src/core/fields/types.ts'
import { compare } from '../demo/applications/worksheet.ts'
import { seedDemo } from '../demo/seed.ts'
import { seedWith, startDemo } from '../testClient.ts'
import { leaveOrganizations } from '../users/cancellation.ts'
import { readWorksheet } from '../worksheets/stored.ts'
import { addShare } from './store.ts'

/**
 * The plain `call` of a demo goes to these paths as a guest, while callers from `signIn` use the
 * member paths below.
 */
const guests = '/worksheet/api/v1/public'
const members = '/worksheet/api/v1/t'

/**
 * The function that `signIn` resolves to, derived from the test client so that it follows any
 * change there.
 */
type Call = Awaited<ReturnType<ReturnType<typeof startDemo>['signIn']>>

/**
 * Takes the id from a second reading of the worksheet, as its last view. That holds only while new
 * views are appended and no other view is added to the same worksheet in between, so calls for one
 * worksheet have to be awaited in turn.
 */
async function addView(call: Call, worksheetId: string, view: object): Promise<string> {
  await call(`POST ${members}/worksheets/${worksheetId}/views`, view)
  return (await call(`GET ${members}/worksheets/${worksheetId}`)).body.data.views.at(-1).id
}

it('a link shows the shared fields of the shared records, and nothing else', async () => {
  const { call } = startDemo()
  const get = async (path: string) => (await call(`GET ${guests}${path}`)).body.data
  const place = await get('/record_shares/shared-request')
  // The view hides the price, and nobody outside learns who keeps the record.
  expect(place.components.map((field: { name: string }) => field.name)).not.toContain('Our price')
  const record = await get('/records/inquiries-1?shareId=shared-request')
  expect(record.title).toBe('Northwind Bikes')
  // Compares the exact set, so a field too many fails just like a missing one. Sorting leaves the
  // order out of it.
  expect(Object.keys(record.fields).sort()).toEqual(
    ['clerk', 'customer', 'day', 'mail', 'name', 'pictures', 'route', 'status', 'weight'].map(
      (name) => `inquiries-${name}`,
    ),
  )
  // A linked record carries fields of its own, and these are limited as well: three of the
  // customer's, compared in their order.
  expect(Object.keys(record.fields['inquiries-customer'][0].fields)).toEqual([
    'customers-name',
    'customers-contact',
    'customers-rating',
  ])

  // The names only tell a reader what each path tries, since just the values are requested. They
  // cover records, worksheets, links and printed codes, so a new way to read as a guest deserves a
  // path here.
  const refusals = {
    'another record of the worksheet': '/records/inquiries-2?shareId=shared-request',
    'a record of another worksheet': '/records/customers-1?shareId=shared-request',
    'another worksheet': '/worksheets/orders?recordShareId=shared-request',
    'links of another record':
      '/worksheets/inquiries/components/inquiries-parcels/get_reference_records?shareId=shared-request&recordId=inquiries-2',
    'a field that the view hides':
      '/worksheets/inquiries/components/inquiries-price/get_reference_records?shareId=shared-request&recordId=inquiries-1',
    'no link at all': '/records',
    'a forged code': '/records/inquiries-1?worksheetId=inquiries&componentId=inquiries-name',
    'a code of a deleted record': '/records/gone?worksheetId=inquiries&componentId=inquiries-code',
  }
  const answers = await Promise.all(Object.values(refusals).map((path) => call(`GET ${guests}${path}`)))
  // The expected list is built from the answers, so a further path needs no change here. Each has
  // to be a 404, which doesn't tell a guest whether the record exists.
  expect(answers.map(({ status }) => status)).toEqual(answers.map(() => 404))
})

it('a shared record keeps what the rules of its form hide, also where they ask for what isn’t shared', async () => {
  // One rule with three kinds of target: a plain field, a field that links to a record, and a
  // single column within the rows of `orders-lines`. Each is read by another way below.
  const businessRules: BusinessRule[] = [
    {
      enable: true,
      conditions: [compare('orders-delivery', 'EQUAL', 'pickUp')],
      actions: [
        {
          type: 'HIDE',
          componentIds: [
            { componentId: 'orders-address' },
            { componentId: 'orders-customer' },
            { componentId: 'orders-lines', childComponentIds: ['orderLines-price'] },
          ],
        },
      ],
    },
  ]
  const { call, signIn } = startDemo({
    seed(platform) {
      seedDemo(platform)
      // Has to follow `seedDemo`, because it updates a row that the seed makes. It replaces
      // whatever rules the worksheet had.
      platform.db.update('worksheets', 'orders', { businessRules: JSON.stringify(businessRules) })
    },
  })
  const grace = await signIn('grace', 'harbour')
  // Hides the very field that the rule asks about. The server must still judge the rule by the
  // stored value, though the guest never gets it.
  const view = { name: 'For outside', type: 'TABLE', hideComponentIds: ['orders-delivery'] }
  const viewId = await addView(grace, 'orders', view)
  const place = new URLSearchParams({ worksheetId: 'orders', viewId, recordId: 'orders-1', type: 'RECORD' })
  const { id } = (await grace(`GET ${members}/record_shares/getShareUrl?${place}`)).body.data
  // A link starts switched off, so without this the guest would read nothing.
  await grace(`PUT ${members}/record_shares/${id}`, { enableFlag: true })
  const get = async (path: string) =>
    (await call(`GET ${guests}/${path}?shareId=${id}&recordId=orders-1`)).body.data
  const readShared = async (delivery: string) => {
    // The address is sent again each time. If it is missing afterwards, the rule has hidden it,
    // and not an earlier change emptied it.
    const fields = { 'orders-delivery': [delivery], 'orders-address': 'Pier 7' }
    await grace(`PUT ${members}/worksheets/orders/records/orders-1`, { fields })
    const page = (await get('records/orders-1')).fields
    // The two answers come in the order of the names, whichever request ends first.
    const [customers, lines] = await Promise.all(
      ['customer', 'lines'].map((name) =>
        get(`worksheets/orders/components/orders-${name}/get_reference_records`),
      ),
    )
    return [page['orders-address'], customers.total, lines.records[0].fields['orderLines-price']]
  }
  expect(await readShared('delivery')).toEqual(['Pier 7', 1, 75])
  // The row itself stays: reading `records[0].fields` would throw if the lines were gone. Only its
  // price is missing, while the linked customer drops from a total of 1 to 0.
  expect(await readShared('pickUp')).toEqual([undefined, 0, undefined])
})

it('a printed code shows what its field names, or else what every role may read, whoever has left', async () => {
  const { call } = startDemo({
    seed(platform) {
      seedDemo(platform)
      // Has to come before the leaving, so that the owner of every application is somebody who is
      // gone when the code is scanned.
      platform.db.run(`UPDATE applications SET ownerBy = 'chikeung'`)
      leaveOrganizations(platform, 'chikeung')
    },
  })
  // Relies on the naming of the demo: for `customers` it asks for the record `customers-1` by the
  // field `customers-code`.
  const scan = async (worksheetId: string) => {
    const query = `worksheetId=${worksheetId}&componentId=${worksheetId}-code`
    return (await call(`GET ${guests}/records/${worksheetId}-1?${query}`)).body.data.fields
  }
  // Not sorted, so the order of the fields counts too.
  expect(Object.keys(await scan('inquiries'))).toEqual(
    ['name', 'route', 'day', 'status'].map((name) => `inquiries-${name}`),
  )
  const customer = await scan('customers')
  expect(customer).toHaveProperty('customers-contact')
  for (const withheld of ['creditLimit', 'visits'])
    expect(customer).not.toHaveProperty(`customers-${withheld}`)
})

it('a search finds nothing by a title that the view hides', async () => {
  const { call, signIn } = startDemo()
  const grace = await signIn('grace', 'harbour')
  // Makes a view of its own for each call, shares it as a whole and searches it as a guest. The
  // share is asked for without a `recordId`, which stands for the whole view.
  const findBy = async (hideComponentIds: string[]) => {
    const view = { name: 'For outside', type: 'TABLE', hideComponentIds }
    const viewId = await addView(grace, 'inquiries', view)
    const place = new URLSearchParams({ worksheetId: 'inquiries', viewId, type: 'VIEW' })
    const share = (await grace(`GET ${members}/record_shares/getShareUrl?${place}`)).body.data
    await grace(`PUT ${members}/record_shares/${share.id}`, { enableFlag: true })
    return (await call(`GET ${guests}/records?shareId=${share.id}&viewId=${viewId}&keywords=pelangi`)).body
      .data.total
  }
  // The same keyword finds one record while the name is shown and none once it is hidden.
  // Otherwise a guest could guess at hidden titles by the number of hits. The calls run one after
  // the other, as `addView` needs.
  expect([await findBy([]), await findBy(['inquiries-name'])]).toEqual([1, 0])
})

it('a link with a code shows no records without it, and its tries are limited', async () => {
  let time = new Date('2024-05-06T08:00Z')
  // `now` reads the variable at each call, so assigning `time` moves the server's clock.
  const { app, call, signIn } = startDemo({ now: () => time })
  // Goes to the app directly and gives a plain response, whose body has to be read with `json()`.
  const open = (code = '') => app.request(`${guests}/record_shares/locked-customers?password=${code}`)
  const list = (worksheetId: string) =>
    call(`GET ${guests}/records?shareId=locked-customers&viewId=customers-view-3&worksheetId=${worksheetId}`)

  // A change that says nothing of the code leaves it, and one that makes no sense is refused.
  const grace = await signIn('grace', 'harbour')
  const change = async (settings: object) =>
    (await grace(`PUT ${members}/record_shares/locked-customers`, settings)).status
  // The first change names no code. Had it cleared the stored one, the next check would not find
  // `passwordRequired`. A code that is a number instead of a text gets a 400.
  expect([await change({ enableFlag: true }), await change({ password: 12345 })]).toEqual([200, 400])

  expect((await (await open()).json()).data).toEqual({ passwordRequired: true, name: 'Customers' })
  expect((await list('customers')).status).toBe(403)
  // Wrong by its first letter only, so capitals count. This failed try starts the wait that the
  // next line runs into.
  expect((await open('pier7')).status).toBe(400)
  // Even the right one has to wait now.
  expect((await open('Pier7')).status).toBe(429)
  // One second is enough for the next try. Without it the right code would be refused again with
  // 429.
  time = new Date(time.getTime() + 1000)
  // The worksheet goes by another name here, given only in answer to the right code. Listing by
  // `customers` was refused above, while listing by this name finds all 45 records.
  const { worksheetId } = (await (await open('Pier7')).json()).data
  expect((await list(worksheetId)).body.data.total).toBe(45)

  // Who knew the code before has to learn the new one.
  await change({ password: 'Pier8' })
  // The name learned with the old code stops working as soon as the code changes, so nobody keeps
  // access by having opened the link earlier.
  expect((await list(worksheetId)).status).toBe(403)
})

it('a link ends when it is switched off, when its time is over, and with the right of who shared it', async () => {
  let time = new Date('2024-05-06T08:00Z')
  const { call, signIn } = startDemo({ now: () => time })
  const grace = await signIn('grace', 'harbour')
  const place = { applicationId: 'orders', worksheetId: 'orders', viewId: 'orders-view-1', type: 'RECORD' }
  const query = new URLSearchParams({ ...place, recordId: 'orders-3' })
  const share = (await grace(`GET ${members}/record_shares/getShareUrl?${query}`)).body.data
  const isOpen = async () => (await call(`GET ${guests}/record_shares/${share.id}`)).status === 200
  // Starts from the share as it was first read, not from its latest state. Whatever `settings`
  // doesn't name is sent with its first value.
  const change = (settings: object) =>
    grace(`PUT ${members}/record_shares/${share.id}`, { ...share, ...settings })

  expect(await isOpen()).toBe(false)
  await change({ enableFlag: true, validTime: '2024-05-06 09:00' })
  expect(await isOpen()).toBe(true)
  // The end itself is already outside: `hasRunOut` asks whether the end is after now, and at 09:00
  // exactly it isn't.
  time = new Date('2024-05-06T09:00Z')
  expect(await isOpen()).toBe(false)
  // Null takes the end away, which opens the link again though the clock has passed 09:00.
  await change({ enableFlag: true, validTime: null })
  expect(await isOpen()).toBe(true)
  await change({ enableFlag: false })
  expect(await isOpen()).toBe(false)

  const oscar = await signIn('oscar', 'harbour')
  // Oscar gets a 404 for the link, not a 403, and can't switch it on.
  expect((await oscar(`PUT ${members}/record_shares/${share.id}`, { enableFlag: true })).status).toBe(404)
})

it('a link that was switched off still ends when it should, to the second', async () => {
  let time = new Date('2024-05-06T08:00Z')
  const { call, signIn } = startDemo({ now: () => time })
  const grace = await signIn('grace', 'harbour')
  const place = new URLSearchParams({ worksheetId: 'orders', viewId: 'orders-view-1', type: 'VIEW' })
  const read = async () => (await grace(`GET ${members}/record_shares/getShareUrl?${place}`)).body.data
  const { id } = await read()
  // Returns the share as read afresh after the change, not the answer to the PUT, so the checks
  // see what was stored.
  const change = async (settings: object) => {
    await grace(`PUT ${members}/record_shares/${id}`, settings)
    return read()
  }
  const isOpen = async () => (await call(`GET ${guests}/record_shares/${id}`)).status === 200

  await change({ enableFlag: true, validTime: '2024-05-06 09:00:30' })
  // This time names the same minute without its seconds. The stored 09:00:30 has to survive that,
  // and must not become 09:00:00.
  await change({ enableFlag: false, validTime: '2024-05-06 09:00' })
  expect((await read()).validTime).toBe('2024-05-06T09:00:30.000Z')
  await change({ enableFlag: true, validTime: '2024-05-06 09:00' })
  // The last second in which the link is open. Had the seconds been lost, it would have closed at
  // 09:00:00.
  time = new Date('2024-05-06T09:00:29Z')
  expect(await isOpen()).toBe(true)
  time = new Date('2024-05-06T09:00:30Z')
  expect(await isOpen()).toBe(false)
  // A dialog that was opened before the end still names it. The next tap opens the link without one.
  const late = await change({ enableFlag: true, validTime: '2024-05-06 09:00' })
  // Switching on with an end that has passed leaves the link off and drops the end.
  expect(late).toMatchObject({ enableFlag: false, validTime: null })
  // Sending that state back unchanged opens nothing. Only the explicit `enableFlag: true` in the
  // next line does, now that no end stands in the way.
  expect((await change(late)).enableFlag).toBe(false)
  expect((await change({ ...late, enableFlag: true })).enableFlag).toBe(true)
})

it("a link of somebody who may read more isn't handed to those who may read less", async () => {
  const { signIn } = startDemo()
  const customers = 'type=VIEW&worksheetId=customers&viewId=customers-view-3'
  const request = 'type=RECORD&worksheetId=inquiries&viewId=inquiries-view-1&recordId=inquiries-1'
  // Gives only the status, which tells whether this person is handed the link at all.
  const ask = async (person: string, place: string) =>
    (await (await signIn(person, 'harbour'))(`GET ${members}/record_shares/getShareUrl?${place}`)).status
  // A place has one link whoever asks, as `shareOf` keeps it, so both persons ask for the same one
  // here.
  expect([await ask('priya', customers), await ask('xiaoming', customers)]).toEqual([200, 403])
  // Oscar reads the request, but not whose it is.
  expect([await ask('xiaoming', request), await ask('oscar', request)]).toEqual([200, 403])
})

it('who has a link from a colleague who may read less never reads more by it', async () => {
  const { call, signIn } = startDemo()
  const [xiaoming, grace] = [await signIn('xiaoming', 'harbour'), await signIn('grace', 'harbour')]
  const place = 'type=RECORD&worksheetId=orders&viewId=orders-view-1&recordId=orders-3'
  const idOf = async (member: typeof grace) =>
    (await member(`GET ${members}/record_shares/getShareUrl?${place}`)).body.data.id
  // Looks up the id before each change, because switching a link on can give it a new one.
  const set = async (member: typeof grace, enableFlag: boolean, settings = {}) =>
    member(`PUT ${members}/record_shares/${await idOf(member)}`, { enableFlag, ...settings })
  // Undefined stands for a link that doesn't open as well as for one that withholds the total. The
  // old link is therefore checked by its status further down.
  const totalBy = async (shareId: string) =>
    (await call(`GET ${guests}/records/orders-3?shareId=${shareId}`)).body.data?.fields['orders-total']

  await set(xiaoming, true)
  const old = await idOf(xiaoming)
  // Grace only sets an end on a link that is on already. It keeps its id and still shows what
  // Xiaoming may read, so the total stays hidden.
  await set(grace, true, { validTime: '2999-01-01 09:00' })
  expect(await idOf(grace)).toBe(old)
  expect(await totalBy(old)).toBeUndefined()

  // Off and on again makes the link hers. It then shows the total, and it needs a new id, or those
  // who hold the old one would suddenly read more.
  await set(grace, false)
  await set(grace, true)
  const wide = await idOf(grace)
  expect(await totalBy(wide)).toBeGreaterThan(0)
  expect((await call(`GET ${guests}/record_shares/${old}`)).status).toBe(404)

  // Priya sees the same: whoever has the link keeps it.
  const priya = await signIn('priya', 'harbour')
  await set(priya, false)
  await set(priya, true)
  expect(await idOf(priya)).toBe(wide)
})

it('a link to a view that is gone doesn’t open the whole worksheet, nor does a form that offers its records', async () => {
  const { call } = startDemo({
    seed(platform) {
      seedWith('inquiries', 'inquiries-customer', { extra: { viewId: 'customers-view-1' } })(platform)
      platform.db.run(`UPDATE publicForms SET settings = '{}'`)
      // `viewId` refers to no other table in the schema, so links to these views outlive them. The
      // worksheet's own links would go with it by the cascade.
      platform.db.run(`DELETE FROM views WHERE id IN ('products-view-1', 'customers-view-1')`)
    },
  })
  expect((await call(`GET ${guests}/records?shareId=open-products`)).status).toBe(404)
  const choices = `GET ${guests}/worksheets/inquiries/components/inquiries-customer/get_reference_records`
  // The link above is refused, but the form answers with an empty list. Without its view, the
  // field must not fall back to offering all customers.
  expect((await call(`${choices}?publicFormId=form-once-for-all`)).body.data.total).toBe(0)
})

it('a link whose sharer has left is closed, until somebody opens it as themselves', async () => {
  // `as const` keeps `type` the literal that `addShare` asks for, rather than any text.
  const place = { type: 'VIEW', worksheetId: 'customers', viewId: 'customers-view-1' } as const
  const { call, signIn } = startDemo({
    seed(platform) {
      seedDemo(platform)
      // Clears the way for the row below: the schema allows one share for each place, and
      // `shareOf` has to find this one.
      platform.db.run('DELETE FROM recordShares')
      // The given id wins over a new one, because `addShare` spreads the share last. The sharer
      // has to be there still, so the leaving comes after.
      addShare(platform.db, { ...place, recordId: '', id: 'left', sharedBy: 'chikeung', enableFlag: true })
      leaveOrganizations(platform, 'chikeung')
    },
  })
  const xiaoming = await signIn('xiaoming', 'harbour')
  const share = async () =>
    (await xiaoming(`GET ${members}/record_shares/getShareUrl?${new URLSearchParams(place)}`)).body.data
  // The row was stored as switched on, yet it reads as off once its sharer has left.
  expect((await share()).enableFlag).toBe(false)
  await xiaoming(`PUT ${members}/record_shares/left`, { ...(await share()), enableFlag: true })
  // Reads the id again, since the link may have got a new one when it was opened.
  const { id, enableFlag } = await share()
  expect(enableFlag).toBe(true)
  const { components } = (await call(`GET ${guests}/record_shares/${id}`)).body.data
  // The link now goes by what Xiaoming may read, which leaves out the credit limit.
  expect(components.map((field: { id: string }) => field.id)).not.toContain('customers-creditLimit')
})

it('the answer to a public form becomes one record, however often it arrives', async () => {
  const { call, signIn, solveCaptcha } = startDemo()
  // The key marks one submission: sending again under the same key means the same answer, and
  // another key a new one.
  const send = (form: object, key = 'first') =>
    call(`PUT ${guests}/records`, form, { 'idempotency-key': key })
  const books = { rowId: 'T_1', operateType: 'CREATE', 'parcels-content': 'Books', 'parcels-weight': 12 }
  const fields = {
    'inquiries-name': 'Ada',
    'inquiries-price': 1,
    'inquiries-parcels': [books],
    'inquiries-source': 'poster',
  }
  const answer = { shareId: 'a0d7f3e9c1b5280d6e4f1c9a7b3e5d20', fields }
  // An earlier state of the same answer, with a shorter name and a second parcel.
  const first = { 'inquiries-name': 'Ad', 'inquiries-parcels': [books, { ...books, rowId: 'T_2' }] }
  expect((await send({ ...answer, fields: { ...fields, ...first } })).status).toBe(200)
  // Takes the place of the first sending instead of adding a record. The title becomes `Ada`
  // rather than `Ad`, and the weight is 12 for the one parcel left, not 24 for two.
  expect((await send(answer)).status).toBe(200)

  const grace = await signIn('grace', 'harbour')
  const list = async () => (await grace(`GET ${members}/worksheets/inquiries/records`)).body.data
  const { total, records } = await list()
  expect(total).toBe(4)
  // What wasn't asked has its default value, whatever the visitor sent.
  expect(records[0]).toMatchObject({
    title: 'Ada',
    fields: {
      'inquiries-status': ['new'],
      'inquiries-weight': 12,
      'inquiries-source': 'poster',
      createdBy: [],
    },
  })
  // The visitor sent a price of 1, but it isn't kept.
  expect(records[0].fields['inquiries-price']).toBeUndefined()
  const log = await grace(`GET ${members}/worksheets/inquiries/records/${records[0].id}/get_operation_logs`)
  // The list has to match in length too: one entry, though the answer arrived twice.
  expect(log.body.data.records).toMatchObject([{ operationBy: { nickname: 'A visitor' } }])

  expect((await send({ ...answer, shareId: 'closed' }, 'second')).status).toBe(403)
  // This form wants a captcha, and the answer comes without one.
  expect((await send({ ...answer, shareId: 'no-programs' }, 'third')).status).toBe(400)
  const checked = { ...answer, shareId: 'no-programs', ...(await solveCaptcha('form')) }
  expect((await send(checked, 'fourth')).status).toBe(200)
  // The captcha is used up by now, but the key is that of an answer already taken, so a repeat
  // after a lost connection still succeeds.
  expect((await send(checked, 'fourth')).status).toBe(200)
  // One captcha, one answer.
  expect((await send(checked, 'fifth')).status).toBe(400)
  // One more than the four before: the refused answers and the repeat have added nothing.
  expect((await list()).total).toBe(5)
})

it('a form goes on without who released it, and the application’s owner gets the answers', async () => {
  const { call, signIn } = startDemo({
    seed(platform) {
      seedDemo(platform)
      // Done before Priya leaves, so that every form has been released by somebody who is gone.
      platform.db.run(`UPDATE publicForms SET releasedBy = 'priya'`)
      leaveOrganizations(platform, 'priya')
    },
  })
  const fields = { 'inquiries-name': 'Ada' }
  expect((await call(`PUT ${guests}/records`, { shareId: 'once-for-all', fields })).status).toBe(200)
  const grace = await signIn('grace', 'harbour')
  const [newest] = (await grace(`GET ${members}/worksheets/inquiries/records`)).body.data.records
  expect(newest).toMatchObject({ title: 'Ada', fields: { ownerBy: [{ id: 'grace' }] } })
})

it('a form offers no record that belongs to another one already', async () => {
  const { call, signIn } = startDemo({
    seed(platform) {
      seedDemo(platform)
      const settings = JSON.stringify({ title: 'New customer', submitType: 'UNLIMITED' })
      // `enable` is left out, and the schema's default of 1 makes the form take answers.
      platform.db.insert('publicForms', {
        id: 'new',
        shareId: 'new',
        worksheetId: 'customers',
        releasedBy: 'grace',
        settings,
      })
    },
  })
  const offered = async () => {
    // Choices are asked for by the form's own id, answers are sent with its `shareId`. Both are
    // `new` here.
    const path = 'worksheets/customers/components/customers-orders/get_reference_records?publicFormId=new'
    return (await call(`GET ${guests}/${path}`)).body.data.records.map(
      ({ title }: { title: string }) => title,
    )
  }
  const send = (name: string) => {
    const fields = { 'customers-name': name, 'customers-orders': ['row-orders-1'] }
    return call(`PUT ${guests}/records`, { shareId: 'new', fields })
  }

  expect(await offered()).toEqual([])
  // Leaving the order out of the choices isn't enough, since a visitor can send any id. The order
  // that has a customer already is refused on submission too.
  expect((await send('Thief')).status).toBe(403)
  const grace = await signIn('grace', 'harbour')
  // Unlinks the order from its customer. Only then is it free to be offered and taken.
  await grace(`PUT ${members}/worksheets/orders/records/orders-1`, { fields: { 'orders-customer': [] } })
  expect(await offered()).toEqual(['SO-0001'])
  expect((await send('Finder')).status).toBe(200)
  // Whoever makes a customer looks after them, if they work here.
  const [newest] = (await grace(`GET ${members}/worksheets/customers/records`)).body.data.records
  expect([newest.title, newest.fields['customers-manager']]).toEqual(['Finder', undefined])
})

it('a form looks up what its default values ask for, and learns nothing else by that', async () => {
  const text = { type: 'TEXT' as const, readable: true }
  const extra = [{ componentId: 'inquiries-name' }]
  // Its value is a placeholder for the name that the visitor enters, while the other condition
  // below is fixed.
  const condition = {
    componentId: 'customers-name',
    componentType: 'TEXT' as const,
    filterType: 'EQUAL' as const,
    value: { type: 'CUSTOM' as const, custom: '<inquiries-name>' },
  }
  const dynamic = {
    targetWorksheetId: 'customers',
    targetComponentId: 'customers-contact',
    conditions: [condition, compare('customers-creditLimit', 'GREATER', '0')],
  }
  const { call } = startDemo({
    seed(platform) {
      seedDemo(platform)
      const field = { ...text, id: 'contact', defaultValue: { type: 'DYNAMIC' as const, dynamic, extra } }
      const components = readWorksheet(platform.db, 'inquiries')!.components.concat(field)
      platform.db.update('worksheets', 'inquiries', { components: JSON.stringify(components) })
      const settings = JSON.stringify({ title: 'Ask us', submitType: 'UNLIMITED' })
      const place = { worksheetId: 'inquiries', releasedBy: 'grace', settings }
      platform.db.insert('publicForms', { id: 'ask', shareId: 'ask', ...place })
    },
  })
  // The condition as a form sends it: the placeholder is replaced by a static text, and the field
  // and filter type stay as they were, since `fillIn` matches by these two.
  const given = (name: string) => ({ ...condition, value: { type: 'STATIC', value: [{ text: name }] } })
  // Gives titles with fields where the server answers, or else the bare status, so that an empty
  // result and a refusal can be told apart.
  const ask = async (worksheetId: string, conditions: object[]) => {
    const filters = encodeURIComponent(JSON.stringify(conditions))
    const query = `page=1&size=200&publicFormId=ask&filters=${filters}`
    const { status, body } = await call(`GET ${guests}/worksheets/${worksheetId}/records?${query}`)
    return status === 200
      ? body.data.records.map(({ title, fields }: LinkedRecord) => [title, fields])
      : status
  }
  const solvent = dynamic.conditions[1]!
  // The title is empty because the customer's name isn't among what is taken over. Only the
  // contact is.
  expect(await ask('customers', [given('Zephyr Sailing'), solvent])).toEqual([
    ['', { 'customers-contact': expect.any(String) }],
  ])
  // A question asked in full that matches nobody gets an empty list, not a refusal.
  expect(await ask('customers', [given('Nobody'), solvent])).toEqual([])
  const rich = compare('customers-creditLimit', 'GREATER', '9')
  // Each of these leaves `fillIn` with fewer than the two conditions it needs. An empty name
  // counts as not filled in, and a limit of 9 instead of 0 differs from the stored wording.
  // Otherwise a visitor could list all customers or find out a credit limit by trying numbers.
  for (const others of [
    [],
    [solvent],
    [given(''), solvent],
    [given('Zephyr Sailing')],
    [given('Zephyr Sailing'), rich],
  ])
    expect(await ask('customers', others)).toBe(404)
  // The same conditions lead nowhere for a worksheet that no default value of the form asks.
  expect(await ask('staff', [given('Zephyr Sailing'), solvent])).toBe(404)

  // The other two are shown by a field that links to customers.
  const definition = await call(`GET ${guests}/worksheets/customers?publicFormId=ask`)
  expect(definition.body.data.components.map(({ id }: { id: string }) => id)).toEqual([
    'customers-name',
    'customers-contact',
    'customers-rating',
  ])
  // Guests may also turn the name of a region into its code.
  const region = await call(`GET /platform/api/v1/t/area/codec?keyword=${encodeURIComponent('深圳市南山区')}`)
  expect(region.body.data.code).toBe('440305')
})
