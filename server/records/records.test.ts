/*
 * Tests how records are listed, saved, calculated and kept from people by role, all through the
 * HTTP routes of a demo platform. Before each test a new demo starts and an administrator-like
 * default caller is stored in a shared variable, which the helpers use unless they are given
 * another one. A test that starts a demo of its own must therefore pass its caller along or
 * replace the shared one. Most tests save through create or edit and then read back through list
 * or open, because a list gives just the number of an order's rows while an opened record holds
 * the rows themselves.
 */
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { beforeEach, describe, expect, it } from 'vitest'
import type { WorksheetRecord } from '../../src/api/types/worksheets.ts'
import type { FilterCondition } from '../../src/core/conditions/index.ts'
import type { DefaultValueSetting, FieldValues, MemberValue } from '../../src/core/fields/types.ts'
import { compare } from '../demo/applications/worksheet.ts'
import { seedDemo } from '../demo/seed.ts'
import { seedWith, startDemo, withRows } from '../testClient.ts'
import { leaveOrganizations } from '../users/cancellation.ts'
import type { RoleRights } from '../worksheets/rights.ts'

const base = '/worksheet/api/v1/t/worksheets'

let demo: ReturnType<typeof startDemo>
let call: Awaited<ReturnType<typeof demo.signIn>>
// The helpers take the shared caller as a default parameter, which JavaScript evaluates at the
// time of the call. Assigning a new caller within a test thus redirects them, and this hook puts a
// new demo in place before the next test.
beforeEach(async () => {
  demo = startDemo()
  call = await demo.signIn('grace', 'harbour')
})

type Call = typeof call

/**
 * A refused request doesn't throw here: the status is passed on with an undefined total and an
 * empty list, so tests of refusals can use the same helper.
 */
async function list(worksheetId: string, query: Record<string, string> = {}, as: Call = call) {
  const { status, body } = await as(`GET ${base}/${worksheetId}/records?${new URLSearchParams(query)}`)
  return { status, total: body.data?.total, records: (body.data?.records ?? []) as WorksheetRecord[] }
}

/**
 * On success the result of withRows is dropped and the reply is returned, so callers that read
 * rows from it rely on withRows filling in the record it was handed. A refusal has no record and
 * skips that step.
 */
async function create(worksheetId: string, fields: FieldValues, as: Call = call) {
  const form = { applicationId: 'orders', fields, viewId: '' }
  const reply = await as(`POST ${base}/${worksheetId}/records`, form)
  if (reply.status === 200) await withRows(as, worksheetId, reply.body.data)
  return reply
}

/**
 * Returns the reply whatever its status. A test that goes on to read the record sees the old
 * values if the save was refused.
 */
const edit = (worksheetId: string, id: string, fields: FieldValues, as: Call = call) =>
  as(`PUT ${base}/${worksheetId}/records/${id}`, { applicationId: 'orders', fields })

/**
 * The plain reply goes through withRows, so that linked rows can be read as records with fields of
 * their own.
 */
async function open(worksheetId: string, id: string, as: Call = call): Promise<WorksheetRecord> {
  return withRows(as, worksheetId, (await as(`GET ${base}/${worksheetId}/records/${id}`)).body.data)
}

/** The demo with one field defined in another way. */
const startDemoWith = (...change: Parameters<typeof seedWith>) => startDemo({ seed: seedWith(...change) })

/**
 * Builds the filters parameter with one condition. Without texts the value is an empty list, as
 * for EMPTY; a null text stands for a condition whose value nobody has filled in yet.
 */
function where(componentId: string, filterType: string, ...texts: (string | null)[]): string {
  const value = { type: 'STATIC', value: texts.map((text) => ({ text })) }
  return JSON.stringify([{ componentId, filterType, spliceType: 'AND', value } as FilterCondition])
}

describe('a list', () => {
  it('comes page by page, the newest record first', async () => {
    // 45 customers in pages of 20 make 20, 20 and 5, while the total stays 45 on every page.
    const pages = await Promise.all(['1', '2', '3'].map((page) => list('customers', { page, size: '20' })))
    expect(pages.map(({ records, total }) => [records.length, total])).toEqual([
      [20, 45],
      [20, 45],
      [5, 45],
    ])
    const ids = pages.flatMap(({ records }) => records.map(({ id }) => id))
    // 45 different ids over three pages show that no record is repeated and none is skipped where
    // one page ends and the next begins.
    expect(new Set(ids).size).toBe(45)
    expect([ids[0], ids[44]]).toEqual(['customers-45', 'customers-1'])
  })

  it('says of many links what they are called, and only how many where others lead to them', async () => {
    const orders = (await list('orders', { size: '64' })).records.map(({ rowId }) => rowId)
    // Links all 64 orders to one customer and that customer to a visit, so the same orders are
    // seen once as direct links and once through another record.
    await edit('customers', 'customers-1', { 'customers-orders': orders })
    await edit('visits', 'visits-1', { 'visits-customer': ['row-customers-1'] })

    const customer = (await list('customers')).records.find(({ id }) => id === 'customers-1')!
    const links = customer.fields['customers-orders'] as WorksheetRecord[]
    expect(links).toHaveLength(64)
    // The exact keys matter: a direct link in a list carries no fields, which keeps a customer
    // with 64 orders small.
    expect(Object.keys(links[0]!)).toEqual(['id', 'rowId', 'title'])
    const visit = (await list('visits')).records.find(({ id }) => id === 'visits-1')!
    const [visited] = visit.fields['visits-customer'] as WorksheetRecord[]
    // One step further away the orders are reduced to their number, so links that lead to links
    // don't grow without end.
    expect(visited!.fields['customers-orders']).toBe(64)
  })

  // The columns are what is searched for, the worksheet, the query and the expected total. “some”
  // is for totals that would change with the demo's data: more than none and fewer than all.
  it.each([
    ['a part of a text, in any case', 'customers', { keywords: ' kopi SENJA ' }, 1],
    ['the label of a choice', 'orders', { keywords: '自提' }, 'some'],
    ['a condition', 'movements', { filters: where('movements-quantity', 'GREATER', '2390') }, 'some'],
    ['a condition without a value', 'customers', { filters: where('customers-name', 'CONTAIN', null) }, 45],
    [
      'a part of a field, in any case',
      'customers',
      { filters: where('customers-name', 'CONTAIN', 'toKO') },
      2,
    ],
    ['a person', 'tasks', { filters: where('tasks-people', 'CONTAIN', 'oscar') }, 'some'],
    [
      'a field of a linked record',
      'orders',
      { filters: where('orders-customerPhone', 'CONTAIN', '85261') },
      64,
    ],
    ['a record’s row id', 'customers', { filters: where('rowId', 'EQUAL', 'row-customers-7') }, 1],
  ])('is found by %s', async (_, worksheetId, query, expected) => {
    const { total } = await list(worksheetId, query as Record<string, string>)
    // The total without a query is the yardstick for “some”. A filter that was ignored would give
    // just this number and fail.
    const all = (await list(worksheetId)).total
    if (expected === 'some') {
      expect(total).toBeGreaterThan(0)
      expect(total).toBeLessThan(all)
    } else {
      expect(total).toBe(expected)
    }
  })

  it('is found by each region that its place lies in', async () => {
    const count = async (operator: string, code: string) =>
      (await list('customers', { filters: where('customers-area', operator, code) })).total
    // The codes are nested: 440305 lies in 440300, and both it and 440106 lie in 440000. Asking
    // for the outer code must count the places of the inner ones, so the widest count is the sum
    // of the two, and NOT_EQUAL leaves the rest of the 45.
    const [tianhe, nanshan] = [await count('EQUAL', '440106'), await count('EQUAL', '440305')]
    expect(await count('EQUAL', '440300')).toBe(nanshan)
    expect(await count('EQUAL', '440000')).toBe(tianhe + nanshan)
    expect(await count('NOT_EQUAL', '440000')).toBe(45 - tianhe - nanshan)
  })

  it('has no rating without a star, also when somebody has taken theirs back', async () => {
    const count = async (operator: string) =>
      (await list('customers', { filters: where('customers-rating', operator) })).total
    const before = await count('EMPTY')
    const rated = (await list('customers', { filters: where('customers-rating', 'EQUAL', '3') })).records[0]!
    // A rating taken back arrives as 0, not as null. It has to count as empty, so one record moves
    // from NOT_EMPTY to EMPTY and the two counts still add up to 45.
    await edit('customers', rated.id, { 'customers-rating': 0 })
    expect([await count('EMPTY'), await count('NOT_EMPTY')]).toEqual([before + 1, 45 - before - 1])
  })

  it('is found by what its card shows', async () => {
    const { id, fields } = (await list('customers')).records[0]!
    const limit = fields['customers-creditLimit'] as number
    // Writes the values as a card does: a number with commas between its thousands, and a date
    // with slashes, as in 2024/02/29 for 2024-02-29. The stored forms have neither.
    const shown = [limit.toLocaleString('en'), String(fields['customers-since']).replaceAll('-', '/')]
    for (const keywords of shown) {
      const { records } = await list('customers', { keywords })
      expect(records.map((record) => record.id)).toContain(id)
      // The upper bound shows that the text narrowed the list, since all 45 customers would
      // contain the record too.
      expect(records.length).toBeLessThan(20)
    }
  })

  it('is found by the day that its reader’s calendar showed when it was made', async () => {
    const { createdAt } = (await list('customers')).records[0]!.fields
    // These two never have the same day.
    const [east, west] = ['Pacific/Kiritimati', 'Pacific/Pago_Pago']
    // The Swedish locale writes a date as YYYY-MM-DD, the form that the filter takes. The two
    // zones lie 25 hours apart. The day is the newest record's day in the east, and in the west
    // none of the records has reached it yet.
    const day = new Intl.DateTimeFormat('sv', { timeZone: east }).format(new Date(createdAt as string))
    const filters = encodeURIComponent(where('createdAt', 'EQUAL', day))
    // Calls the route directly, because the list helper has no way to send the time zone header.
    const count = async (timeZone = '') =>
      (await call(`GET ${base}/customers/records?filters=${filters}`, undefined, { 'x-time-zone': timeZone }))
        .body.data.total
    expect(await count(east)).toBeGreaterThan(0)
    expect(await count(west)).toBe(0)
  })

  it('follows the filters and the order of its view', async () => {
    // No order is asked for in the request, so both the limit of 20 and the rising stock have to
    // come from the view.
    const low = (await list('products', { viewId: 'products-view-2' })).records
    const stocks = low.map(({ fields }) => fields['products-stock'] as number)
    expect(stocks.every((stock) => stock <= 20)).toBe(true)
    expect(stocks).toEqual(stocks.toSorted((a, b) => a - b))

    const mine = (await list('customers', { viewId: 'customers-view-2' })).total
    const priya = await demo.signIn('priya', 'harbour')
    // The view depends on its reader. If it gave either of them the whole worksheet, the sum would
    // be 45 or more.
    expect(mine + (await list('customers', { viewId: 'customers-view-2' }, priya)).total).toBeLessThan(45)
  })

  it('finds a count of nothing as 0', async () => {
    // A customer without orders has nothing to count. A filter for 0 must still find it, so a
    // missing count may not be treated as an empty value here.
    const { id } = (await create('customers', { 'customers-name': 'Nobody yet' })).body.data
    const filters = where('customers-orderCount', 'EQUAL', '0')
    const found = (await list('customers', { filters })).records.map((record) => record.id)
    expect(found).toContain(id)
  })

  it('of a view that is gone isn’t that of the whole worksheet', async () => {
    expect((await list('customers', { viewId: 'gone' })).status).toBe(404)
  })

  it('refuses filters that it can’t read', async () => {
    // The first text isn't JSON at all. The second is, but its componentId is a number and the
    // rest of the condition is absent, so parsing alone isn't enough of a check.
    expect((await list('customers', { filters: '{"x":' })).status).toBe(400)
    expect((await list('customers', { filters: '[{"componentId":1}]' })).status).toBe(400)
  })
})

it('keeps what an editor sends and shows it as a record, also after a restart', async () => {
  // The database has to be a file, since the second demo is to read what the first one wrote. The
  // folder is removed in the finally block, also when an expectation fails.
  const folder = mkdtempSync(join(tmpdir(), 'records-'))
  const database = join(folder, 'platform.sqlite')
  try {
    const first = startDemo({ database })
    const before = await first.signIn('grace', 'harbour')
    // Values come in the forms that editors send: a choice as an object with a new key, a rating
    // as text, a member as an id. The name holds markup that must come back unchanged as text, and
    // the limit of 0 must not be mistaken for empty.
    const sent = {
      'customers-name': '<img src=x onerror=alert(1)>',
      'customers-category': [{ key: 'new-kind', value: 'Museum', color: '#FA6F32', position: 5 }],
      'customers-phone': '+85261230000',
      'customers-since': '2024-02-29',
      'customers-rating': '4',
      'customers-creditLimit': 0,
      'customers-manager': ['priya'],
      'customers-email': null,
    }
    const created: WorksheetRecord = (await create('customers', sent, before)).body.data
    // The first demo gives up the file before the second one opens it.
    first.close()

    const second = startDemo({ database })
    const after = await second.signIn('grace', 'harbour')
    const again = await open('customers', created.id, after)
    // Comparing with the fields of the first reply shows that what the author was told on saving
    // is what was stored.
    expect(again).toMatchObject({ title: sent['customers-name'], fields: created.fields })
    expect(again.fields).toMatchObject({
      'customers-category': ['new-kind'],
      'customers-since': '2024-02-29',
      'customers-rating': 4,
      'customers-creditLimit': 0,
      'customers-manager': [{ id: 'priya', nickname: 'Priya Shah' }],
    })
    const worksheet = (await after(`GET ${base}/customers`)).body.data
    // Saving the record has also added its new choice to the end of the field's own options, so
    // that its key can be given a label later.
    expect(worksheet.components[1].extra.options.at(-1)).toMatchObject({ key: 'new-kind', value: 'Museum' })
    second.close()
  } finally {
    rmSync(folder, { recursive: true })
  }
})

// Each value has the wrong shape or can't exist: a word for a number, 29 February in a year that
// isn't a leap year, a bare id where members come as a list.
it.each([
  ['customers', 'customers-creditLimit', 'much'],
  ['customers', 'customers-since', '2023-02-29'],
  ['customers', 'customers-manager', 'priya'],
  ['customers', 'customers-area', 'Kowloon'],
  ['visits', 'visits-result', ['won']],
])('refuses a value that can’t be one: %s %s', async (worksheetId, field, value) => {
  const { status, body } = await create(worksheetId, { [field]: value })
  expect([status, body.fieldErrors[0].field]).toEqual([400, field])
})

// These values have the right shape but point to something that isn't there. One unknown member is
// enough to refuse the list, although the other one exists.
it.each([
  ['customers', 'customers-manager', ['priya', 'ivy'], 'Looked after by'],
  ['staff', 'staff-department', ['gone'], 'Department'],
  ['orders', 'orders-customer', ['row-customers-99'], 'Customer'],
  ['orders', 'orders-papers', ['gone'], 'Papers'],
])('refuses what isn’t there, and names the field: %s %s', async (worksheetId, field, value, name) => {
  const { status, body } = await create(worksheetId, { [field]: value })
  expect([status, body.fieldErrors[0].field]).toEqual([400, field])
  // The reply has the field's id for the form and its label in the message for the person who
  // reads it.
  expect(body.fieldErrors[0].message).toContain(`“${name}”`)
})

it('keeps the names of people who have left', async () => {
  // Replaces the shared demo, and the caller below, so that the helpers work on this one. Two
  // people leave in different ways: one through leaveOrganizations, the other by losing the
  // membership row alone.
  demo = startDemo({
    seed(platform) {
      seedDemo(platform)
      leaveOrganizations(platform, 'priya')
      platform.db.run(`DELETE FROM memberships WHERE userId = 'xiaoming'`)
    },
  })
  call = await demo.signIn('grace', 'harbour')
  const { records } = await list('customers', { size: '45' })
  // Keeps one customer for each first manager. Later records overwrite earlier ones, which doesn't
  // matter, as any customer of the person will do.
  const managers = new Map(
    records.map(({ id, fields }) => [(fields['customers-manager'] as MemberValue[])[0]?.id, { id, fields }]),
  )
  const { id, fields } = managers.get('priya')!
  expect(fields['customers-manager']).toMatchObject([{ nickname: 'user logged out' }])
  // Without a membership the person's own name is still shown. After leaveOrganizations a general
  // text takes its place, in records and in the chart's labels alike.
  expect(managers.get('xiaoming')!.fields['customers-manager']).toMatchObject([{ nickname: '李小明' }])

  const chart = await call('POST /worksheet/api/v1/t/reports/customers-by-kind/get_data', {})
  expect(chart.body.data.valueMap['customers-manager'].priya).toBe('user logged out')

  // Somebody who has left may stay in a field that already holds them, or the record couldn't be
  // saved with a second manager. A new record can't take them on.
  expect((await edit('customers', id, { 'customers-manager': ['priya', 'budi'] })).status).toBe(200)
  expect((await create('customers', { 'customers-manager': ['priya'] })).status).toBe(400)
})

describe('a change', () => {
  it('leaves alone what isn’t sent, so two people lose nothing', async () => {
    const colleague = await demo.signIn('budi', 'harbour')
    const before = await open('customers', 'customers-3')
    // Each save sends a single field and neither person has read the other's change. Both values
    // survive because a field that is absent from the request is left as it is.
    await edit('customers', 'customers-3', { 'customers-contact': 'Ah Fai' })
    await edit('customers', 'customers-3', { 'customers-note': 'Call first' }, colleague)
    const after = await open('customers', 'customers-3')
    expect(after.fields).toMatchObject({
      'customers-name': before.fields['customers-name'],
      'customers-contact': 'Ah Fai',
      'customers-note': 'Call first',
      lastModifiedBy: [{ id: 'budi' }],
    })
  })

  it('is sent again after a lost answer, and stays as it was saved', async () => {
    const row = { operateType: 'CREATE', 'orderLines-price': 5, 'orderLines-quantity': 1 }
    const send = async (address: string, ...rowIds: string[]) => {
      const lines = rowIds.map((rowId) => ({ ...row, rowId }))
      const fields = { 'orders-address': address, 'orders-lines': lines }
      // Both requests carry the same key and run at the same time, with different contents. One
      // record may come of it, and both replies must describe that one, so the second address and
      // its shorter list of rows are dropped.
      const reply = await call(`POST ${base}/orders/records`, { fields }, { 'idempotency-key': 'k1' })
      return reply.body.data as WorksheetRecord
    }
    const [first, second] = await Promise.all([send('Twice', 'T_1', 'T_2'), send('Twice, changed', 'T_1')])
    expect(second).toEqual(first)
    expect((await list('orders', { keywords: 'Twice' })).total).toBe(1)

    // What was changed since then is an edit, which knows the rows by the ids that they were sent with.
    const lines = [
      { ...row, rowId: 'T_1', 'orderLines-quantity': 3 },
      { rowId: 'T_2', operateType: 'DELETE' },
    ]
    // T_1 is sent as CREATE again but has to change the row that was saved under that id. With T_2
    // deleted that leaves 5 × 3 = 15. A second T_1 next to the old one would make it 20.
    await edit('orders', first.id, { 'orders-address': 'Changed', 'orders-lines': lines })
    const { fields } = await open('orders', first.id)
    expect(fields).toMatchObject({ 'orders-address': 'Changed', 'orders-subtotal': 15 })
  })

  it('has what a program gives where its author may write nothing, whatever they send', async () => {
    // “Kiosk” has five letters, so the formula gives 5 × 100 = 500. The 999,999 that was sent is
    // passed over without an error, because the seller may not write this field.
    const formula = 'return <customers-name>.length * 100'
    const defaultValue = { type: 'FORMULA' as const, formula, customFormulaFlag: true }
    const changed = startDemoWith('customers', 'customers-creditLimit', { defaultValue })
    const seller = await changed.signIn('priya', 'harbour')
    const sent = { 'customers-name': 'Kiosk', 'customers-creditLimit': 999_999 }
    const { data } = (await create('customers', sent, seller)).body
    expect(data.fields['customers-creditLimit']).toBe(500)
  })

  it('can’t take a unique value from another record', async () => {
    const check = async (value: string) =>
      (
        await call(`POST ${base}/customers/records/check_field_unique`, {
          componentId: 'customers-name',
          type: 'TEXT',
          value,
          worksheetId: 'customers',
        })
      ).body.data
    // False means that the value is taken, true that it is free.
    expect([await check('Studio Nine'), await check('Studio Ten')]).toEqual([false, true])
    // The space at the end doesn't make it another name. The edit after it succeeds because
    // customers-44 holds the name itself, and a record is no conflict to itself.
    expect((await create('customers', { 'customers-name': 'Studio Nine ' })).status).toBe(400)
    expect((await edit('customers', 'customers-44', { 'customers-name': 'Studio Nine' })).status).toBe(200)
  })
})

it('knows a phone number in each of its writings', async () => {
  const grace = await startDemoWith('customers', 'customers-phone', { unique: true }).signIn(
    'grace',
    'harbour',
  )
  const save = (name: string, phone: string) =>
    create('customers', { 'customers-name': name, 'customers-phone': phone }, grace)
  // The stored form drops the spaces and the 0 after the country code. The unique check compares
  // that form, so the same number in another writing is refused below.
  expect((await save('Melati', '+62 0812 3456 789')).body.data.fields['customers-phone']).toBe(
    '+628123456789',
  )
  expect((await save('Again', '+628123456789')).status).toBe(400)

  const find = async (query: Record<string, string>) =>
    (await list('customers', query, grace)).records.map(({ title }) => title)
  // The second writing has no country code at all and still has to lead to the stored number, in
  // the keyword search as well as in a filter.
  for (const text of ['+62 812 3456 789', '0812-3456789']) {
    const value = { type: 'STATIC', value: [{ text }] }
    const filters = [{ componentId: 'customers-phone', filterType: 'EQUAL', spliceType: 'AND', value }]
    expect(await find({ keywords: text })).toEqual(['Melati'])
    expect(await find({ filters: JSON.stringify(filters) })).toEqual(['Melati'])
  }
})

it('calculates with a field that nobody is shown', async () => {
  const grace = await startDemoWith('orderLines', 'orderLines-discount', { readable: false }).signIn(
    'grace',
    'harbour',
  )
  // The sum is 100 × 2 × 0.9 = 180. If the hidden discount were lost on the way in, it would be
  // 200.
  const line = { 'orderLines-price': 100, 'orderLines-quantity': 2, 'orderLines-discount': 0.1 }
  const lines = [{ rowId: 'new', operateType: 'CREATE', ...line }]
  const { id, fields } = (await create('orders', { 'orders-lines': lines }, grace)).body.data
  expect(fields['orders-subtotal']).toBe(180)
  // Sends nothing about the lines, so the server has to calculate again from the stored discount,
  // which the form was never given.
  await edit('orders', id, { 'orders-address': 'Pier 7' }, grace)
  expect((await open('orders', id, grace)).fields['orders-subtotal']).toBe(180)
})

it('lets rows exchange unique values, but not share one', async () => {
  const grace = await startDemoWith('orderLines', 'orderLines-price', { unique: true }).signIn(
    'grace',
    'harbour',
  )
  const newLine = (rowId: string, price: number) => ({
    rowId,
    operateType: 'CREATE',
    'orderLines-price': price,
  })
  const lines = [newLine('a', 1001), newLine('b', 1002)]
  const { id, fields } = (await create('orders', { 'orders-lines': lines }, grace)).body.data
  // Gives the saved rows new prices in their order, all within one save of the order.
  const setPrices = (...prices: number[]) => {
    const changes = (fields['orders-lines'] as WorksheetRecord[]).map(({ rowId }, index) => ({
      rowId,
      operateType: 'UPDATE',
      'orderLines-price': prices[index],
    }))
    return edit('orders', id, { 'orders-lines': changes }, grace)
  }
  // The calls run one after the other. In the first, each row takes the price that the other still
  // holds in the database, so uniqueness has to be judged by the state after the whole save. In
  // the second, both rows end up with 1003, which is refused.
  expect([(await setPrices(1002, 1001)).status, (await setPrices(1003, 1003)).status]).toEqual([200, 400])
})

it('fills in what a new record copies from its own sums, where nobody has sent that', async () => {
  const extra = [{ componentId: 'orders-subtotal' }]
  // The address copies the subtotal, which itself depends on the lines. The server must work out
  // 100 × 2 first and then fill in the text, written with two decimals.
  const defaultValue = { type: 'CUSTOM' as const, custom: '<orders-subtotal>', extra }
  const grace = await startDemoWith('orders', 'orders-address', { defaultValue }).signIn('grace', 'harbour')
  const line = { rowId: 'new', operateType: 'CREATE', 'orderLines-price': 100, 'orderLines-quantity': 2 }
  const { fields } = (await create('orders', { 'orders-lines': [line] }, grace)).body.data
  expect(fields['orders-address']).toBe('200.00')
})

it('keeps the price that a product had when it was ordered, even none', async () => {
  // Turns the price into a field that takes its value from the linked product and stores it, so
  // the line holds a copy that later changes to the product don't reach.
  const grace = await startDemoWith('orderLines', 'orderLines-price', {
    type: 'REFERENCE_FIELD',
    referenceRecordId: 'orderLines-product',
    referenceComponentId: 'products-price',
    extra: { type: 'STORAGE' },
  }).signIn('grace', 'harbour')
  for (const number of [1, 2])
    await edit('products', `products-${number}`, { 'products-price': number }, grace)
  const line = { operateType: 'CREATE', rowId: 'new', 'orderLines-product': ['row-products-1'] }
  const { id, fields } = (await create('orders', { 'orders-lines': [line] }, grace)).body.data
  const [{ rowId }] = fields['orders-lines']
  // Saves the order with the given changes and returns the price of its first line as it is then
  // stored.
  const priceAfter = async (changes: FieldValues) => {
    await edit('orders', id, changes, grace)
    return ((await open('orders', id, grace)).fields['orders-lines'] as WorksheetRecord[])[0]!.fields[
      'orderLines-price'
    ]
  }

  // The product now costs 999, and saving the order for another reason must not fetch that.
  // Choosing a product is what takes a new price, as the next steps show with 2.
  await edit('products', 'products-1', { 'products-price': 999 }, grace)
  expect(await priceAfter({ 'orders-address': 'Pier 7' })).toBe(1)
  const order = (number: number) =>
    priceAfter({
      'orders-lines': [{ operateType: 'UPDATE', rowId, 'orderLines-product': [`row-products-${number}`] }],
    })
  expect(await order(2)).toBe(2)
  // The product has no price when it is chosen, so the line has none either. That is a stored
  // result too: the price of 3 that the product gets afterwards may not slip in with the next
  // save.
  await edit('products', 'products-3', { 'products-price': null }, grace)
  expect(await order(3)).toBeUndefined()
  await edit('products', 'products-3', { 'products-price': 3 }, grace)
  expect(await priceAfter({ 'orders-address': 'Pier 8' })).toBeUndefined()
})

it('counts the days that are left anew each day', async () => {
  // The demo reads this variable through a function each time it asks for the time, so assigning
  // to it moves the clock.
  let now = '2024-03-01T00:00:00Z'
  const startValue = {
    type: 'CUSTOM',
    custom: '<visits-start>',
    extra: [{ componentId: 'visits-start' }],
  } as const
  const count = { dataType: 'DATE', computeSort: 'DATE_TARGET_MINUS_NOW', unit: 'DAY', startValue } as const
  const seed = seedWith('visits', 'visits-result', { type: 'FORMULA', extra: count })
  demo = startDemo({ seed, now: () => new Date(now) })
  const made = await create(
    'visits',
    { 'visits-start': '2024-03-05 00:00' },
    await demo.signIn('grace', 'harbour'),
  )
  const { id, fields } = made.body.data
  // From 1 to 5 March are 4 days. With the clock on 3 March it is 2, without any save in between,
  // so the stored figure can't be what the filter and the list go by.
  expect(fields['visits-result']).toBe(4)

  now = '2024-03-03T00:00:00Z'
  const filters = where('visits-result', 'EQUAL', '2')
  const { records } = await list('visits', { filters }, await demo.signIn('grace', 'harbour'))
  expect(records).toMatchObject([{ id, fields: { 'visits-result': 2 } }])
})

it('compares moments by the clock of whoever wrote them', async () => {
  const grace = await startDemoWith('visits', 'visits-end', { unique: true }).signIn('grace', 'harbour')
  await create('visits', { 'visits-end': '2024-03-05 10:00' }, grace)
  const ask = async (value: string) =>
    (await grace(`POST ${base}/visits/records/check_field_unique`, { componentId: 'visits-end', value })).body
      .data
  // False means taken: 10:00 with another offset counts as the 10:00 that was saved, though it is
  // a different moment. The clock reading is compared, not the point in time. One minute later is
  // free.
  expect(await ask('2024-03-05T10:00:00-05:00')).toBe(false)
  expect(await ask('2024-03-05T10:01:00+08:00')).toBe(true)
})

describe('an order', () => {
  // The amounts are 68 × 3 × 0.9 = 183.6 and 0.1 × 3 = 0.3. The second price is sent as text, and
  // in plain floating point the product would be 0.30000000000000004.
  const newOrder = {
    'orders-customer': ['row-customers-7'],
    'orders-orderDate': '2024-01-31',
    'orders-lines': [
      {
        rowId: 'T_1',
        operateType: 'CREATE',
        'orderLines-price': 68,
        'orderLines-quantity': 3,
        'orderLines-discount': 0.1,
      },
      { rowId: 'T_2', operateType: 'CREATE', 'orderLines-price': '0.1', 'orderLines-quantity': 3 },
    ],
  }
  const amounts = (order: WorksheetRecord) =>
    (order.fields['orders-lines'] as WorksheetRecord[]).map(({ fields }) => fields['orderLines-amount'])

  it('gets its number and its sums', async () => {
    const order: WorksheetRecord = (await create('orders', newOrder)).body.data
    // The demo has 64 orders, so the next number is 65.
    expect(order.title).toBe('SO-0065')
    expect(amounts(order)).toEqual([183.6, 0.3])
    // The tax is 5% of 183.9, which is 9.195 and is rounded to 9.2. The phone number comes from
    // the linked customer and isn't sent.
    expect(order.fields).toMatchObject({
      'orders-subtotal': 183.9,
      'orders-tax': 9.2,
      'orders-total': 193.1,
      'orders-customerPhone': (await open('customers', 'customers-7')).fields['customers-phone'],
    })
    // In the list the same field holds the number of lines.
    expect((await list('orders', { size: '1' })).records[0]?.fields['orders-lines']).toBe(2)
  })

  it('takes rows that were added, changed and deleted, and leaves the others', async () => {
    const order: WorksheetRecord = (await create('orders', newOrder)).body.data
    const [first, second] = order.fields['orders-lines'] as WorksheetRecord[]
    // The second line becomes 0.1 × 10 = 1. T_3 comes as an update although the server has never
    // seen it, and has to be added with 7 × 1. Together that makes 8.
    const lines = [
      { ...first, operateType: 'DELETE' },
      { ...second, ...second!.fields, 'orderLines-quantity': 10, operateType: 'UPDATE' },
      // Added and opened again before the record was saved.
      { rowId: 'T_3', operateType: 'UPDATE', 'orderLines-price': 7, 'orderLines-quantity': 1 },
    ]
    await edit('orders', order.id, { 'orders-lines': lines })
    const changed = await open('orders', order.id)
    expect([amounts(changed), changed.fields['orders-subtotal']]).toEqual([[1, 7], 8])

    const last = (changed.fields['orders-lines'] as WorksheetRecord[])[1]!
    const added = { rowId: 'T_4', operateType: 'CREATE', 'orderLines-price': 2, 'orderLines-quantity': 2 }
    // Sends the new row alone. Rows that aren't mentioned stay, so a missing row doesn't mean a
    // deletion; that takes an explicit DELETE.
    await edit('orders', order.id, { 'orders-lines': [added] })
    expect(amounts(await open('orders', order.id))).toEqual([1, 7, 4])

    const related = `get_reference_records?relatedRecordFlag=true&recordId=${order.id}&page=1&size=200`
    const { records } = (await call(`GET ${base}/orders/components/orders-lines/${related}`)).body.data
    expect(records).toHaveLength(3)
    // The page of related records has the rows in the same order as the order itself.
    expect(records[1].rowId).toBe(last.rowId)
  })

  it('has no more rows than the server can work through while others wait', async () => {
    // The whole request is refused with 413, the HTTP status for a body that is too large, rather
    // than cut down to fewer rows.
    const rows = Array.from({ length: 1001 }, (_, index) => ({ rowId: `T_${index}`, operateType: 'CREATE' }))
    expect((await create('orders', { 'orders-lines': rows })).status).toBe(413)
  })

  it('gets each new row once, and no row back that somebody else has deleted', async () => {
    const order: WorksheetRecord = (await create('orders', newOrder)).body.data
    const [first, second] = order.fields['orders-lines'] as WorksheetRecord[]
    await edit('orders', order.id, { 'orders-lines': [{ ...first, operateType: 'DELETE' }] })

    const added = { rowId: 'T_3', operateType: 'CREATE', 'orderLines-price': 2, 'orderLines-quantity': 2 }
    // This form was opened before the first row was deleted and sends it along without an
    // operateType. A row that is merely listed isn't created again.
    await edit('orders', order.id, { 'orders-lines': [first, second, added] })
    const corrected = { ...added, 'orderLines-quantity': 3 }
    // T_3 is sent as CREATE a second time with another quantity. It changes the row that it made
    // before, so there is one amount of 2 × 3 = 6.
    await edit('orders', order.id, { 'orders-lines': [first, second, corrected] })
    expect(amounts(await open('orders', order.id))).toEqual([0.3, 6])

    // Here the change itself would be lost, so it is refused: once the row is gone, and once the
    // update doesn't say which row it means.
    for (const gone of [{ ...first, 'orderLines-quantity': 5 }, { 'orderLines-quantity': 5 }]) {
      const changes = { 'orders-lines': [{ ...gone, operateType: 'UPDATE' }] }
      expect((await edit('orders', order.id, changes)).status).toBe(400)
    }
  })

  it('takes its rows along when it is deleted', async () => {
    const rows = (await list('orderLines')).total
    const [order] = (await list('orders', { size: '1' })).records
    await call(`DELETE ${base}/orders/records/batch_delete`, { recordIds: [order!.id], viewId: '' })
    expect((await call(`GET ${base}/orders/records/${order!.id}`)).status).toBe(404)
    // The list gives the number of the order's lines, and the total has to fall by exactly that:
    // none left behind and none of another order taken.
    expect((await list('orderLines')).total).toBe(rows - Number(order!.fields['orders-lines']))
  })
})

describe('a role', () => {
  it('can’t see, search or change what it isn’t given', async () => {
    const packer = await demo.signIn('xiaoming', 'harbour')
    const [order] = (await list('orders', { size: '1' }, packer)).records
    expect(Object.keys(order!.fields)).not.toContain('orders-total')
    // Leaving the field out of replies isn't enough. A filter that went through would let the
    // packer work out hidden totals by narrowing the limit.
    expect((await list('orders', { filters: where('orders-total', 'GREATER', '5') }, packer)).status).toBe(
      403,
    )

    expect((await edit('orders', order!.id, { 'orders-status': ['packed'] }, packer)).status).toBe(200)
    const refused = await edit('orders', order!.id, { 'orders-customer': ['row-customers-1'] }, packer)
    // One role may change the status but not the customer of the same order, and the refusal names
    // the field that was the reason.
    expect([refused.status, refused.body.fieldErrors[0].field]).toEqual([403, 'orders-customer'])
    expect((await create('orders', {}, packer)).status).toBe(403)
  })

  it('doesn’t empty what it never got to see', async () => {
    const packer = await demo.signIn('xiaoming', 'harbour')
    // Read by the default caller, since the packer could not filter by this field.
    const [order] = (await list('orders', { filters: where('orders-reason', 'NOT_EMPTY') })).records
    // The form sends null because it was given no value to show. The save must succeed for the
    // status and leave the hidden reason as it was.
    const form = { 'orders-status': ['packed'], 'orders-reason': null }
    expect((await edit('orders', order!.id, form, packer)).status).toBe(200)
    expect((await open('orders', order!.id)).fields['orders-reason']).toBe(order!.fields['orders-reason'])
  })

  it('changes only its own records where it is told so', async () => {
    const seller = await demo.signIn('priya', 'harbour')
    const { records } = await list('orders', { size: '10' }, seller)
    const results = await Promise.all(
      records.map(async ({ id, editFlag }) => [
        editFlag,
        (await edit('orders', id, { 'orders-address': 'Here' }, seller)).status,
      ]),
    )
    // Two of the ten newest orders are the seller's to change. The flag is checked against what
    // the server does, so that a form offers editing just where a save will work.
    expect(results.filter(([editFlag]) => editFlag)).toHaveLength(2)
    expect(results.every(([editFlag, status]) => status === (editFlag ? 200 : 403))).toBe(true)
  })

  it('changes the rows of a record only where it changes the record', async () => {
    // Opens the order as the default caller, who can see the rows, and returns the record id,
    // which the routes of the lines take in place of the row id.
    const rowOf = async (order: WorksheetRecord) =>
      ((await open('orders', order.id)).fields['orders-lines'] as WorksheetRecord[])[0]!.id
    const seller = await demo.signIn('priya', 'harbour')
    const { records } = await list('orders', { size: '10' }, seller)
    const [own, foreign] = [true, false].map((flag) => records.find(({ editFlag }) => editFlag === flag)!)
    const packer = await demo.signIn('xiaoming', 'harbour')
    // The worksheet of the lines is addressed directly here, and the right to the order still
    // decides. The allowed case deletes its row; the two refused cases share an order, whose row
    // must have outlasted the first attempt.
    for (const [person, order, status] of [
      [seller, own, 200],
      [seller, foreign, 403],
      [packer, foreign, 403],
    ] as [Call, WorksheetRecord, number][]) {
      const row = await rowOf(order)
      expect((await edit('orderLines', row, { 'orderLines-quantity': 3 }, person)).status).toBe(status)
      expect(
        (await person(`DELETE ${base}/orderLines/records/batch_delete`, { recordIds: [row] })).status,
      ).toBe(status)
    }
    expect((await create('orderLines', { 'orderLines-quantity': 3 }, packer)).status).toBe(403)
  })

  it('gets the default value in a field that it can’t fill in itself, and in texts that name the sum', async () => {
    const defaultValue: DefaultValueSetting = { type: 'CUSTOM', custom: 'In all <orders-total>', extra: [] }
    const { signIn } = startDemo({ seed: seedWith('orders', 'orders-reason', { defaultValue }) })
    const seller = await signIn('priya', 'harbour')
    const row = {
      rowId: 'T_1',
      operateType: 'CREATE',
      'orderLines-product': ['row-products-1'],
      'orderLines-quantity': 2,
    }
    const order = {
      'orders-customer': ['row-customers-1'],
      'orders-lines': [{ ...row, 'orderLines-price': 1 }],
    }
    const { status, body } = await create('orders', order, seller)
    expect(status).toBe(200)
    // The price of 1 is dropped, as the seller may not set it, and the product's own 68 gives 68 ×
    // 2 = 136. With 5% tax the total is 142.80, which the default text must name after the sums
    // are done.
    expect(body.data.fields).toMatchObject({ 'orders-subtotal': 136, 'orders-reason': 'In all 142.80' })
  })
})

describe('what a form fills in for somebody who may not', () => {
  // Kept as one object because a test below recognises this case by comparing with it.
  const lockedLines = { orders: { fields: { 'orders-lines': { create: false, edit: false } } } } as const
  /** The lines of orders come from a default value, and nobody adds any. */
  const startWith = (rights: RoleRights, defaultValue: DefaultValueSetting = {}) =>
    startDemo({
      seed(platform) {
        // Takes away the right to add lines, so that rows have to come from the default value.
        const extra = { allowCreateRecord: false }
        seedWith('orders', 'orders-lines', { defaultValue, extra })(platform)
        // Runs after the seeding and replaces all rights of the role, so an empty object leaves
        // none of the demo's own limits.
        platform.db.update('roles', 'seller', { rights: JSON.stringify(rights) })
      },
    }).signIn('priya', 'harbour')

  // The default line is 5 × 2, and the form sends it back as 1 × 3. With nothing locked that
  // counts: 3. With the price locked it is 5 × 3 = 15. With all lines locked the default stays:
  // 10.
  it.each<[locked: string, rights: RoleRights, sum: number]>([
    ['nothing', {}, 3],
    ['the price', { orderLines: { fields: { 'orderLines-price': { create: false } } } }, 15],
    ['all lines', lockedLines, 10],
  ])('is in a new record, with what they have changed there: locked is %s', async (_, rights, sum) => {
    const fields = { 'orderLines-price': 5, 'orderLines-quantity': 2 }
    const seller = await startWith(rights, { type: 'STATIC', value: [{ text: '1', fields }] })
    const line = { operateType: 'CREATE', 'orderLines-price': 1, 'orderLines-quantity': 3 }
    const { body } = await create('orders', { 'orders-lines': [{ ...line, rowId: 'T_0' }] }, seller)
    expect(body.data.fields['orders-subtotal']).toBe(sum)
    // T_0 stands for the default's first row, while this id belongs to none, so it would be an
    // added line. That is refused, except where the lines are locked and whatever is sent for them
    // is passed over.
    const more = await create('orders', { 'orders-lines': [{ ...line, rowId: 'T_other' }] }, seller)
    expect(more.status).toBe(rights === lockedLines ? 200 : 403)
  })

  it('follows what it was looked up by, and nothing else', async () => {
    const extra = [{ componentId: 'orders-address' }]
    const value = { type: 'CUSTOM', custom: '<orders-address>', extra }
    const conditions = [{ ...compare('products-name', 'EQUAL', ''), componentType: 'TEXT', value }]
    // The source is the field of the line that gets the value, and the target is the field of the
    // product that it is read from.
    const mappers = [{ sourceComponentId: 'orderLines-price', targetComponentId: 'products-price' }]
    const dynamic = { targetWorksheetId: 'products', conditions, mappers }
    const seller = await startWith(lockedLines, { type: 'DYNAMIC', dynamic, extra })

    const [first, second] = (await list('products', {}, seller)).records
    const pricesIn = (order: WorksheetRecord) =>
      (order.fields['orders-lines'] as WorksheetRecord[]).map((line) => line.fields['orderLines-price'])
    const order = (await create('orders', { 'orders-address': first!.title }, seller)).body.data
    expect(pricesIn(order)).toEqual([first!.fields['products-price']])

    const [line] = order.fields['orders-lines']
    // The lines are locked, so sending a deletion changes nothing as long as the address, by which
    // they were looked up, stays the same. A new address runs the lookup again and replaces the
    // line.
    const removal = { 'orders-lines': [{ ...line, operateType: 'DELETE' }] }
    await edit('orders', order.id, removal, seller)
    expect(pricesIn(await open('orders', order.id, seller))).toEqual([first!.fields['products-price']])
    await edit('orders', order.id, { ...removal, 'orders-address': second!.title }, seller)
    expect(pricesIn(await open('orders', order.id, seller))).toEqual([second!.fields['products-price']])
  })

  // The worksheet is the part of the id before the dash: “products-stock” hides that field within
  // “products”.
  const hide = (id: string): RoleRights => ({ [id.split('-')[0]!]: { fields: { [id]: { read: false } } } })

  it('has in looked-up rows also what its form wasn’t told', async () => {
    const condition = { ...compare('products-barcode', 'EQUAL', 'HT-1016'), componentType: 'TEXT' }
    const mappers = [{ sourceComponentId: 'orderLines-quantity', targetComponentId: 'products-stock' }]
    const dynamic = { targetWorksheetId: 'products', conditions: [condition], mappers }
    const seller = await startWith(hide('products-stock'), { type: 'DYNAMIC', dynamic })
    const { id, rowId } = (await list('products', { keywords: 'HT-1016' }, seller)).records[0]!
    // The looked-up row is named after the product's row id. The form knew the price but not the
    // quantity, which comes from the hidden stock, so the server has to add it before it
    // calculates stock × 2.
    const line = { operateType: 'CREATE', rowId: `T_${rowId}`, 'orderLines-price': 2 }
    const { fields } = (await create('orders', { 'orders-lines': [line] }, seller)).body.data
    // Opened by the default caller, as the seller isn't shown the stock.
    const stock = (await open('products', id)).fields['products-stock']
    expect(fields['orders-subtotal']).toBe(Number(stock) * 2)
  })

  const copy = (custom: string) => ({ type: 'CUSTOM' as const, custom, extra: [] })
  // Gives the barcode of the product whose name equals the order's address. It names a single
  // target field, in place of mappers that fill in whole rows.
  const lookup = () => {
    const conditions = [{ ...compare('products-name', 'EQUAL', ''), value: copy('<orders-address>') }]
    const dynamic = { targetWorksheetId: 'products', targetComponentId: 'products-barcode', conditions }
    return { type: 'DYNAMIC' as const, dynamic, extra: [{ componentId: 'orders-address' }] }
  }
  const jacket = { 'orders-address': 'Rain jacket, size M' }
  const fifty = [{ rowId: 'row-orderLines-1', operateType: 'UPDATE', 'orderLines-quantity': 50 }]

  // The columns are the case, the default value of the reason, the seller's rights, what the
  // seller sends and the reason afterwards. Where the last is missing, the reason must end up
  // empty.
  it.each<[what: string, DefaultValueSetting, RoleRights, changes: FieldValues, expected?: string]>([
    ['a lookup in a closed worksheet', lookup(), { products: null }, jacket, 'HT-1016'],
    ['a lookup of a hidden field', lookup(), hide('products-barcode'), jacket, 'HT-1016'],
    ['a lookup by a hidden field', lookup(), hide('products-name'), jacket, 'HT-1016'],
    ['a hidden field', copy('<orders-address>'), hide('orders-reason'), { 'orders-address': null }],
    [
      'a hidden field of another record',
      copy('<customers-creditLimit~orders-customer>'),
      hide('customers-creditLimit'),
      { 'orders-customer': ['row-customers-2'] },
      '60000',
    ],
    [
      'the same, though they send what a locked field held before',
      copy('<customers-creditLimit~orders-customer>'),
      { ...hide('customers-creditLimit'), orders: { fields: { 'orders-reason': { edit: false } } } },
      { 'orders-customer': ['row-customers-2'], 'orders-reason': 'as before' },
      '60000',
    ],
    [
      'a sum of hidden figures',
      copy('<orders-subtotal>'),
      hide('orderLines-price'),
      { 'orders-lines': fifty },
      '10582.50',
    ],
    [
      'but not where they have filled it in',
      copy('<orders-subtotal>'),
      hide('orderLines-price'),
      { 'orders-lines': fifty, 'orders-reason': 'typed' },
      'typed',
    ],
    [
      'nor where they have left it as it was on purpose',
      copy('<orders-subtotal>'),
      hide('orderLines-price'),
      { 'orders-lines': fifty, 'orders-reason': 'as before' },
      'as before',
    ],
    [
      'nor where the hidden sum stays the same',
      copy('<orders-subtotal>'),
      hide('orderLines-price'),
      { 'orders-lines': [{ rowId: 'row-orderLines-2', operateType: 'UPDATE', 'orderLines-discount': null }] },
      'as before',
    ],
  ])('follows a change where the form can’t tell: %s', async (_, defaultValue, rights, changes, expected) => {
    const { signIn } = startDemo({
      seed(platform) {
        seedWith('orders', 'orders-reason', { defaultValue })(platform)
        platform.db.update('roles', 'seller', { rights: JSON.stringify(rights) })
      },
    })
    const [seller, grace] = [await signIn('priya', 'harbour'), await signIn('grace', 'harbour')]
    // Puts in a known value first. A reason that follows the default replaces it, and one that is
    // left alone still says “as before”.
    await edit('orders', 'orders-1', { 'orders-reason': 'as before' }, grace)
    await edit('orders', 'orders-1', changes, seller)
    // Read by the first user, because in some of the cases the seller can't see the reason.
    expect((await open('orders', 'orders-1', grace)).fields['orders-reason']).toBe(expected)
  })

  it('stays kept back where another record has it already', async () => {
    const defaultValue = copy('<customers-creditLimit~orders-customer>')
    const { signIn } = startDemo({
      seed(platform) {
        seedWith('orders', 'orders-reason', { defaultValue, unique: true })(platform)
        platform.db.update('roles', 'seller', { rights: JSON.stringify(hide('orders-reason')) })
      },
    })
    const seller = await signIn('priya', 'harbour')
    const order = { 'orders-customer': ['row-customers-2'] }
    await create('orders', order, seller)
    // Both orders get the same reason from the same customer, so the second breaks the unique
    // rule. The pattern ends with the field's name: the refusal may not disclose the hidden value
    // that clashed.
    expect((await create('orders', order, seller)).body.message).toMatch(/: Reason for a large order$/)
  })

  it('links a new record back to the one that it was made for', async () => {
    // The seller may not fill in this link in a new record, yet a visit made from a customer's
    // page has to belong to that customer, so the link that is sent is kept.
    const rights = { visits: { fields: { 'visits-customer': { create: false } } } } as const
    const seller = await startWith(rights)
    const { body } = await create('visits', { 'visits-customer': ['row-customers-9'] }, seller)
    expect(body.data.fields['visits-customer']).toMatchObject([{ id: 'customers-9' }])
  })
})

/** The demo's figures are made up together with its records; saving a record calculates them again. */
it.each(['orders', 'staff', 'requests'])(
  'the figures of "%s" are those that the platform calculates',
  async (id) => {
    const { records } = (await call(`GET ${base}/${id}/records?size=100`)).body.data
    expect(records.length).toBeGreaterThan(4)
    for (const record of records) {
      // Saves without any field, which makes the server calculate the record again and leaves
      // everything else alone.
      const saved = await call(`PUT ${base}/${id}/records/${record.id}`, { fields: {} })
      const again = await open(id, record.id)
      expect(saved.status).toBe(200)
      expect(again.title).toBe(record.title)
      for (const [field, value] of Object.entries(record.fields)) {
        // Compares numbers. A field with linked rows is a count in the list but an array in the
        // opened record, so those are skipped. The name goes into the comparison so that a failure
        // tells which field differs.
        if (typeof value === 'number' && !Array.isArray(again.fields[field])) {
          expect([field, again.fields[field]]).toEqual([field, value])
        }
      }
    }
  },
)

// The last column works out the expected code from the opened record, so that ids and owners
// needn't be written down here.
it.each<[what: string, codedId: string, read: (count: WorksheetRecord) => unknown]>([
  ['the product’s barcode of today', 'stockCounts-code', () => '4890000000017'],
  ['its record', 'rowId', ({ rowId }) => rowId],
  ['whoever the record belongs to', 'ownerBy', ({ fields }) => fields.ownerBy],
])('a code says %s', async (_, referenceComponentId, read) => {
  const { signIn } = startDemoWith('stockCounts', 'stockCounts-label', { referenceComponentId })
  call = await signIn('grace', 'harbour')
  const { fields } = await open('stockCounts', 'stockCounts-2')
  const [product] = fields['stockCounts-product'] as WorksheetRecord[]
  // The barcode changes after the count was made, and the record is opened again without being
  // saved. The label has to follow the product as it is now.
  await edit('products', product!.id, { 'products-barcode': '4890000000017' })
  const count = await open('stockCounts', 'stockCounts-2')
  expect(count.fields['stockCounts-label']).toEqual(read(count))
})
