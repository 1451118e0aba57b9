/*
 * Checks over HTTP what people get to see and change of the workshop, depending on the way by
 * which they come: as members, through a task, by a shared link or through a public form. Each
 * test starts its own platform with seedWorkshop, apart from the table of cases, which shares one.
 * Answers are boiled down to short strings by describeRecord and columnsOf, so that one comparison
 * shows both what is missing and what is too much. Most expectations follow from the roles, links
 * and step in the workshop's data.
 */
import { describe, expect, it } from 'vitest'
import type { Component, LinkedRecord } from '../src/core/fields/types.ts'
import { rowIdOf } from './demo/applications/worksheet.ts'
import type { Platform } from './platform.ts'
import { openTable } from './records/table.ts'
import { startDemo } from './testClient.ts'
import { readWorksheet } from './worksheets/stored.ts'
import { systemColumnIds } from './worksheets/systemColumns.ts'
import { seedWorkshop } from './testWorkshop.ts'

const members = '/worksheet/api/v1/t'
const guests = '/worksheet/api/v1/public'
const tasks = '/workflow/api/v1/t/approval_processes'

/**
 * The stored list is replaced as a whole, so the fields that exist already have to be written back
 * with the new ones.
 */
function addFields({ db }: Platform, worksheetId: string, added: Component[]) {
  const components = JSON.stringify([...readWorksheet(db, worksheetId)!.components, ...added])
  db.update('worksheets', worksheetId, { components })
}

/**
 * Bringing a seed means that the platform is filled anew instead of starting from the copied demo
 * data.
 */
const startWorkshop = () => startDemo({ seed: seedWorkshop })

/** The title of a record and the fields that it comes with, such as «Ada» phone city. */
function describeRecord({ title = '', fields = {} }: Partial<LinkedRecord> = {}) {
  // System columns would come with the records as well and only blur the comparison.
  const names = Object.keys(fields as object).filter((id) => !systemColumnIds.includes(id))
  // "jobs-name" becomes "name". A title that is kept back leaves out the «», and a record that
  // didn't come at all gives an empty string, which is what the cases expect for a refusal.
  return [title && `«${title}»`, ...names.map((id) => id.split('-')[1])].filter(Boolean).join(' ')
}

describe('a way in', () => {
  // One platform serves all cases below. What a case saves is still there for the next one.
  const demo = startWorkshop()
  // Leads to the rows in the sub-form of a job, so the same question can be put under the prefixes
  // of members and guests.
  const rowsPath = (job: string) =>
    `worksheets/jobs/components/jobs-items/get_reference_records?relatedRecordFlag=true&recordId=${job}`

  // Like the three functions after it, this returns a way to call, two paths to read and a way to
  // save, so that the test needn't know who is asking. It reads jobs-1 but saves to jobs-2, which
  // keeps the record that later cases read as it was seeded.
  async function member(person: string, organization = 'harbour') {
    const call = await demo.signIn(person, organization)
    const save = (fields: object) => call(`PUT ${members}/worksheets/jobs/records/jobs-2`, { fields })
    return {
      call,
      record: `${members}/worksheets/jobs/records/jobs-1`,
      rows: `${members}/${rowsPath('jobs-1')}`,
      save,
    }
  }

  async function handler(person: string) {
    const call = await demo.signIn(person, 'harbour')
    const { records } = (await call(`GET ${tasks}?status=PENDING`)).body.data
    // The task for jobs-2, whose process started last, comes first in the list. Reading goes to
    // the task for jobs-1 and saving to the other one.
    const [second, first] = records.map(({ id }: { id: string }) => id)
    const save = (fields: object) => call(`POST ${tasks}/${second}/filling`, { fields })
    // The rows come from the members' route, but with the task's id: priya has no right to them by
    // her role, so the task has to open them.
    return {
      call,
      record: `${tasks}/${first}/show_record`,
      rows: `${members}/${rowsPath('jobs-1')}&approvalId=${first}`,
      save,
    }
  }

  async function applicant(person: string) {
    // xiaoming started the process on jobs-1 and priya the one on jobs-2, so the first entry of
    // the list is the process in question.
    const call = await demo.signIn(person, 'harbour')
    const { records } = (await call(`GET ${tasks}?applicantByFlag=true`)).body.data
    const [{ id }] = records
    // Tries to fill in the task as the applicant, who isn't necessarily its handler. Both cases
    // expect this to be refused.
    const save = (fields: object) => call(`POST ${tasks}/${id}/filling`, { fields })
    const path = `${members}/${rowsPath('jobs-1')}&approvalId=${id}`
    return { call, record: `${tasks}/${id}/show_record`, rows: path, save }
  }

  function visitor(shareId: string, alias = '') {
    // Shared links offer no way to save here, so a visitor tries the members' route without a
    // token.
    const save = (fields: object) => demo.call(`PUT ${members}/worksheets/jobs/records/jobs-2`, { fields })
    // The alias that proves knowledge of the code travels as the worksheetId. Without one the
    // parameter is sent empty.
    const link = `shareId=${shareId}&worksheetId=${alias}`
    return {
      call: demo.call,
      record: `${guests}/records/jobs-1?${link}`,
      rows: `${guests}/${rowsPath('jobs-1')}&${link}`,
      save,
    }
  }

  // Counts the rounds. In round 1 the client is emptied and the new row is called "New 1"; in
  // round 2 the client is Ada again and the row is "New 2". The row's name has to differ each time
  // because the name of an item is unique.
  let age = 0
  /** New values each time: what is there already isn't refused. */
  const changes = () => ({
    name: { 'jobs-name': `Name ${++age}` },
    price: { 'jobs-price': age },
    client: { 'jobs-client': age % 2 ? [] : [rowIdOf('clients', 1)] },
    items: { 'jobs-items': [{ rowId: `T_${age}`, operateType: 'CREATE', 'items-name': `New ${age}` }] },
  })

  // What somebody without limits sees. The sub-form isn't among the fields of the job, since its
  // rows are asked for separately.
  const all = {
    job: '«Job 1» name price label clerk client payer',
    item: '«Item 1» name cost helper part',
    client: '«Ada» name phone city agent debts',
    part: '«Wheel» name stock supplier',
    written: 'name price client items',
  }
  // The expectation for those who are refused everywhere, reading as well as saving.
  const nothing = { job: '', item: '', client: '', part: '', written: '' }
  /** What the columns of the two fields show that lead to clients, and of the one that leads to parts. */
  const shared = { ...all, client: '«Ada» name phone city agent', part: '«Wheel» name stock', written: '' }
  // The role of xiaoming hides the price, and the label with it, because the barcode is made from
  // the price. It also hides the cost of items and all parts. The cases add what is left of the
  // client, who has no title there because the name is hidden.
  const narrow = { job: '«Job 1» name clerk client payer', item: '«Item 1» name helper part', part: '' }

  // Each case holds a name, a function that signs in and the expected result. The function runs
  // inside the test, so a failed sign-in counts against that case alone.
  it.each([
    ['a manager', () => member('budi'), all],
    ['a member, while they work for somebody else', () => member('chikeung', 'logistics'), all],
    [
      'a narrow role',
      () => member('xiaoming'),
      { ...narrow, client: 'phone city agent debts', written: 'client' },
    ],
    ['a collaborator who only reads', () => member('oscar'), { ...all, written: '' }],
    ['a role that sees none of it', () => member('priya'), nothing],
    [
      'the same person as handler of a task',
      () => handler('priya'),
      { ...shared, job: 'name clerk client payer', written: 'name client items' },
    ],
    [
      'whoever started a process',
      () => applicant('xiaoming'),
      { ...narrow, job: 'name clerk client payer', client: 'phone city agent debts', written: '' },
    ],
    ['whoever started one and lost the worksheet since', () => applicant('priya'), nothing],
    ['a visitor', () => visitor('open'), shared],
    ['a visitor without the code', () => visitor('locked'), nothing],
    ['a visitor with the code', () => visitor('locked', 'letMeIn'), shared],
    [
      'a visitor by the link of a narrow role',
      () => visitor('narrow'),
      { ...narrow, item: '«Item 1» name helper', client: 'phone city agent', written: '' },
    ],
  ])('shows a record, its rows and what they link to %s', async (_, enter, expected) => {
    const { call, record, rows, save } = await enter()
    const { data } = (await call(`GET ${record}`)).body
    // A task wraps the record in taskRecord, while the other ways give it directly. After a
    // refusal there is neither.
    const job = data?.taskRecord ?? data
    // A refused request has no data, so the row becomes undefined and is described as an empty
    // string.
    const [row] = (await call(`GET ${rows}`)).body.data?.records ?? []
    const written: string[] = []
    // Every change is sent by itself: if they went together, one forbidden field could decide over
    // the rest. The names are gathered in the order of changes.
    for (const [name, fields] of Object.entries(changes())) {
      if ((await save(fields)).status === 200) written.push(name)
    }
    // The client is read from the job and the part from its row, so both show what a link reveals
    // and not what the worksheets themselves would.
    expect({
      job: describeRecord(job),
      item: describeRecord(row),
      client: describeRecord(job?.fields['jobs-client']?.[0]),
      part: describeRecord(row?.fields['items-part']?.[0]),
      written: written.join(' '),
    }).toEqual(expected)
  })
})

// xiaoming may change jobs but delete no items. The same request goes out twice, first from
// xiaoming and then from budi, and the items are counted after each: 2 remain, then 1. The order
// matters, since budi's request removes the row.
it('whoever may change a record deletes only such rows of it as their role lets them', async () => {
  const demo = startWorkshop()
  const rows = [{ rowId: rowIdOf('items', 1), operateType: 'DELETE' }]
  // grace does the counting because she runs the application, so no limits of a role distort the
  // number.
  const count = async () =>
    (await (await demo.signIn('grace', 'harbour'))(`GET ${members}/worksheets/items/records?page=1&size=9`))
      .body.data.total
  const counts = []
  for (const person of ['xiaoming', 'budi']) {
    const call = await demo.signIn(person, 'harbour')
    await call(`PUT ${members}/worksheets/jobs/records/jobs-1`, { fields: { 'jobs-items': rows } })
    counts.push(await count())
  }
  expect(counts).toEqual([2, 1])
})

// xiaoming sees no parts, so to that role the link in items-1 looks empty and is saved back empty.
// The rename has to take effect while the hidden link stays, which grace, who sees both, then
// confirms.
it('a link to what somebody doesn’t see outlives their changes', async () => {
  const { signIn } = startWorkshop()
  const record = `${members}/worksheets/items/records/items-1`
  // The new name mustn't be that of another item, since names of items are unique and the seed has
  // taken "Item 1" and "Item 2".
  const fields = { 'items-name': 'Item 3', 'items-part': [] }
  expect((await (await signIn('xiaoming', 'harbour'))(`PUT ${record}`, { fields })).status).toBe(200)
  const { data } = (await (await signIn('grace', 'harbour'))(`GET ${record}`)).body
  expect([data.title, data.fields['items-part'][0]?.title]).toEqual(['Item 3', 'Wheel'])
})

/**
 * Tells which columns a worksheet offers, whereas describeRecord tells which fields come with a
 * record.
 */
const columnsOf = ({ components = [] }: { components?: Component[] }) =>
  components
    .filter(({ readable, systemFlag }) => readable && !systemFlag)
    .map(({ id = '' }) => id.split('-')[1])

// Both links lead to jobs, but one counts as shared by xiaoming and the other by grace. Hiding the
// worksheet closes the first with a 404, while the one from grace, who runs the application, stays
// open.
it('a link shows no worksheet that is hidden from who shared it', async () => {
  const { call, signIn } = startWorkshop()
  const grace = await signIn('grace', 'harbour')
  const { name, icon } = (await grace(`GET ${members}/worksheets/jobs`)).body.data
  // Name and icon are sent back as they were read, so that hiding is the only change.
  await grace(`PUT ${members}/worksheets/jobs`, { name, icon, hide: true })
  const open = async (id: string) => (await call(`GET ${guests}/record_shares/${id}`)).status
  expect([await open('narrow'), await open('open')]).toEqual([404, 200])
})

// The form is open to anybody, so the fields that hold members are left out throughout: clerk in
// jobs, helper in items and agent in clients. The test goes from the columns to the linked
// records, then to single lookups, and finally sends the form in.
it('a form offers what its fields and those of its rows lead to, and nobody who works here', async () => {
  const { call, signIn } = startWorkshop()
  const ask = async (path: string) => (await call(`GET ${guests}/${path}`)).body.data
  const list = async (path: string) =>
    (await ask(`worksheets/${path}/get_reference_records?publicFormId=form-1`)).records.map(describeRecord)
  // A filter by owner would tell about people even if the column itself isn't shown, so it has to
  // be refused with a 403.
  const kept = new URLSearchParams({
    publicFormId: 'form-1',
    filters: JSON.stringify([{ componentId: 'ownerBy', filterType: 'NOT_EMPTY' }]),
  })
  const links = `GET ${guests}/worksheets/jobs/components/jobs-client/get_reference_records`
  // Fetches a single record by its id. Parts can be reached because the rows of the form link to
  // them, while the jobs and items that are there already stay closed.
  const scan = async (worksheetId: string, id: string) =>
    (await call(`GET ${guests}/records/${id}?publicFormId=form-1&worksheetId=${worksheetId}`)).status
  // Asks whether a value is still unused. This route takes the share's id "form", not the "form-1"
  // of the lists above.
  const isFree = async (worksheetId: string, componentId: string, value: string) => {
    const question = { shareId: 'form', worksheetId, componentId, value }
    return (await call(`POST ${guests}/records/check_field_unique`, question)).body.data
  }

  expect(columnsOf(await ask('worksheets/get_public_form?shareId=form'))).toEqual([
    'name',
    'price',
    'label',
    'client',
    'payer',
    'items',
  ])
  expect(columnsOf(await ask('worksheets/items?publicFormId=form-1'))).toEqual(['name', 'cost', 'part'])
  // The phone comes from the client field and the city from the payer field: both lead to clients,
  // and what they show is taken together.
  expect(await list('jobs/components/jobs-client')).toEqual(['«Ada» name phone city'])
  expect(await list('items/components/items-part')).toEqual(['«Wheel» name stock'])
  expect((await call(`${links}?${kept}`)).status).toBe(403)
  expect(
    await Promise.all([scan('parts', rowIdOf('parts', 1)), scan('jobs', 'jobs-1'), scan('items', 'items-1')]),
  ).toEqual([200, 404, 404])
  // "Item 1" is taken by the seed and "Item 9" is free, which is why the row below can use it.
  expect(await Promise.all(['Item 1', 'Item 9'].map((name) => isFree('items', 'items-name', name)))).toEqual([
    false,
    true,
  ])

  // The helper is required but not offered by the form, so the row goes without one and must still
  // be accepted.
  const row = {
    rowId: 'T_1',
    operateType: 'CREATE',
    'items-name': 'Item 9',
    'items-part': [rowIdOf('parts', 1)],
  }
  const fields = { 'jobs-name': 'From outside', 'jobs-items': [row] }
  expect((await call(`PUT ${guests}/records`, { shareId: 'form', fields })).status).toBe(200)
  const grace = await signIn('grace', 'harbour')
  // Records come newest first, so the row just sent stands at the front.
  const [newest] = (await grace(`GET ${members}/worksheets/items/records`)).body.data.records
  expect(describeRecord(newest)).toBe('«Item 9» name part')
})

// The link "open" shares jobs-1, whose only row is items-1. The part of that row is shown, but the
// same question about items-2, a row of jobs-2, gets no data.
it('a link leads to the links of its rows, and not to those of others', async () => {
  const { call } = startWorkshop()
  const ask = async (recordId: string) => {
    const query = new URLSearchParams({ shareId: 'open', relatedRecordFlag: 'true', recordId })
    const path = 'worksheets/items/components/items-part/get_reference_records'
    return (await call(`GET ${guests}/${path}?${query}`)).body.data?.records.map(describeRecord)
  }
  expect(await Promise.all([ask('items-1'), ask('items-2')])).toEqual([['«Wheel» name stock'], undefined])
})

// jobs-stock leads through the client to clients-stock, and from there through the wish to the
// stock of a part. The view hides the field jobs-client, the first step on that way, yet the
// shared record still has to explain and show what lies behind it.
it('a shared field tells what it shows, however far away that is, also where the link to it is hidden', async () => {
  const { call, signIn } = startDemo({
    seed(platform) {
      seedWorkshop(platform)
      const through = (referenceRecordId: string, referenceComponentId: string) =>
        ({ type: 'REFERENCE_FIELD', referenceRecordId, referenceComponentId }) as const
      addFields(platform, 'clients', [
        { id: 'clients-wish', type: 'REFERENCE_RECORD', referenceWorksheetId: 'parts' },
        { id: 'clients-stock', ...through('clients-wish', 'parts-stock') },
      ])
      addFields(platform, 'jobs', [
        { id: 'jobs-wish', ...through('jobs-client', 'clients-wish') },
        { id: 'jobs-stock', ...through('jobs-client', 'clients-stock') },
      ])
      // Gives Ada, the only client, a part to wish for. The seeded records have no value for the
      // field that was just added.
      openTable(platform.db, 'clients').newestFirst[0]!.fields['clients-wish'] = [rowIdOf('parts', 1)]
      // The share "open" belongs to this view, so what is hidden here is hidden from its visitors.
      const settings = JSON.stringify({ hideComponentIds: ['jobs-client', 'jobs-items'] })
      platform.db.update('views', 'jobs-view-1', { settings })
    },
  })
  const get = async (path: string) => (await call(`GET ${guests}/${path}`)).body.data
  const { components } = await get('record_shares/open')
  const stock = components.find(({ id }: Component) => id === 'jobs-stock')
  // Each referenceComponent is one step further: first the stock in clients, then the number field
  // in parts.
  expect(stock.referenceComponent.referenceComponent).toMatchObject({ id: 'parts-stock', type: 'DIGIT' })
  const { fields } = await get('records/jobs-1?shareId=open')
  expect(describeRecord(fields['jobs-wish'][0])).toBe('«Wheel» name')

  // Whose role doesn't see the parts isn't shown links to them, here or there.
  const xiaoming = await signIn('xiaoming', 'harbour')
  const shown = columnsOf((await xiaoming(`GET ${members}/worksheets/jobs`)).body.data)
  // The wish is itself a link to parts and disappears for xiaoming. The stock is a value that
  // passes through, and its column stays.
  expect([shown.includes('wish'), shown.includes('stock')]).toEqual([false, true])
})

// priya has no rights of her own to jobs, so every 200 below is owed to the task on jobs-1.
// Worksheets can be read for their fields, but not their lists of records. Rows and links open for
// jobs-1 and items-1, and stay closed for jobs-2 and items-2, although she has a task there too.
it('a task leads to its own record, and to the choices of the fields that it opens', async () => {
  const { signIn } = startWorkshop()
  const call = await signIn('priya', 'harbour')
  const approvalId = (await call(`GET ${tasks}?status=PENDING`)).body.data.records[1].id
  // The query comes after the task's id and can replace it, as the last two cases do with an empty
  // and a foreign one.
  const ask = async (path: string, query: Record<string, string> = {}) =>
    (await call(`GET ${members}/worksheets/${path}?${new URLSearchParams({ approvalId, ...query })}`)).status
  const linked = { relatedRecordFlag: 'true' }
  // Builds the path from the field alone: "jobs-client" gives
  // "jobs/components/jobs-client/get_reference_records".
  const links = (field: string) => `${field.split('-')[0]}/components/${field}/get_reference_records`

  // Without a recordId the question is about the choices for a field. The step opens jobs-client
  // and the items, but doesn't name jobs-payer, which therefore gives a 404.
  for (const [status, ...question] of [
    [200, 'jobs'],
    [200, 'items'],
    [404, 'jobs/records'],
    [404, 'items/records'],
    [404, 'jobs/records/jobs-1'],
    [200, links('jobs-items'), { ...linked, recordId: 'jobs-1' }],
    [404, links('jobs-items'), { ...linked, recordId: 'jobs-2' }],
    [200, links('items-part'), { ...linked, recordId: 'items-1' }],
    [404, links('items-part'), { ...linked, recordId: 'items-2' }],
    [200, links('jobs-client')],
    [404, links('jobs-payer')],
    [200, links('items-part')],
    [404, 'jobs', { approvalId: '' }],
    [404, 'jobs', { approvalId: 'of somebody else' }],
  ] as [number, string, Record<string, string>?][]) {
    // The question stands on both sides so that a failure shows which case it was.
    expect([...question, await ask(...question)]).toEqual([...question, status])
  }
})

// The approval and the change go out together, the approval first, without waiting for its answer.
// The step marks jobs-client as editable, so the 403 is down to the decision and not to the field.
it('whoever has decided changes nothing more, not even at the same moment', async () => {
  const { signIn } = startWorkshop()
  const call = await signIn('priya', 'harbour')
  const { id: approvalId } = (await call(`GET ${tasks}?status=PENDING`)).body.data.records[1]
  const links = `POST ${members}/worksheets/jobs/components/jobs-client/update_reference_records`
  const change = { approvalId, recordId: 'jobs-1', deleteReferenceRecordIds: [rowIdOf('clients', 1)] }
  const answers = await Promise.all([call(`POST ${tasks}/${approvalId}/pass`, {}), call(links, change)])
  expect(answers.map(({ status }) => status)).toEqual([200, 403])
})

// Asks the same things as grace, who sees everything, and as xiaoming, whose role hides the price
// and the names of clients. Search, filters, logs and copies each have to respect that, since any
// of them could give away a hidden value indirectly.
it('nobody learns elsewhere what their role keeps from them', async () => {
  const { signIn } = startWorkshop()
  const [grace, xiaoming] = await Promise.all(
    ['grace', 'xiaoming'].map((person) => signIn(person, 'harbour')),
  )
  const readBy = async (call: typeof grace, path: string) =>
    (await call!(`GET ${members}/worksheets/${path}`)).body.data

  // Both jobs link to Ada, so grace finds 2. For xiaoming the client's name is hidden, and a
  // search for it has to find nothing rather than show that there is a match.
  const found = [grace, xiaoming].map(async (call) => (await readBy(call, 'jobs/records?keywords=ada')).total)
  expect(await Promise.all(found)).toEqual([2, 0])

  // Which jobs have a price: the label says it.
  const labelled = JSON.stringify([{ componentId: 'jobs-label', filterType: 'NOT_EMPTY' }])
  // The filter names a field that xiaoming can't read, so the request is refused and has no total,
  // which is different from finding 0.
  const filtered = [grace, xiaoming].map(async (call) => {
    return (await readBy(call, `jobs/records?filters=${encodeURIComponent(labelled)}`))?.total
  })
  expect(await Promise.all(filtered)).toEqual([2, undefined])

  // The entry is about the price. Afterwards grace counts one entry more than xiaoming, whose log
  // leaves it out.
  const data = { componentId: 'jobs-price', newValue: 'offer.pdf' }
  await grace!(`POST ${members}/worksheets/jobs/records/jobs-1/logs`, {
    event: 'RECORD_EXPORT_ATTACHMENT',
    data,
  })
  const logs = [grace, xiaoming].map(
    async (call) => (await readBy(call, 'jobs/records/jobs-1/get_operation_logs')).total,
  )
  expect(await Promise.all(logs)).toEqual([2, 1])

  // The copy has a new id, but the limits of the role have to apply to it as well: price, label
  // and cost are missing from what xiaoming reads.
  const copy = (await grace!(`POST ${members}/worksheets/jobs/copy`, { copyRecordFlag: true })).body.data.id
  const [job] = (await readBy(xiaoming, `${copy}/records`)).records
  // Fields keep their ids in a copied worksheet, so "jobs-items" still works under the new id.
  const rows = `${copy}/components/jobs-items/get_reference_records?relatedRecordFlag=true&recordId=${job.id}`
  expect(describeRecord(job)).toBe('«Job 2» name clerk client payer items')
  expect(describeRecord((await readBy(xiaoming, rows)).records[0])).toBe('«Item 2» name helper part')

  const application = (await grace!(`POST ${members}/applications/workshop/copy`, {})).body.data.id
  const { records } = (await grace!(`GET ${members}/worksheets?applicationId=${application}`)).body.data
  // The worksheets of a copied application have new ids, so this one is found by its name.
  const jobs = records.find(({ name }: { name: string }) => name === 'Jobs').id
  expect(columnsOf(await readBy(xiaoming, jobs))).toEqual(['name', 'clerk', 'client', 'payer', 'items'])
})

// priya reaches jobs-1 through her task and items-1 as a row of it, without naming the task in the
// request. A part is merely linked from there, and its log stays closed to her.
it('a record’s log learns who has taken its files along, also from a task', async () => {
  const { signIn } = startWorkshop()
  const [grace, priya] = await Promise.all(['grace', 'priya'].map((person) => signIn(person, 'harbour')))
  const tell = async (place: string, componentId: string) => {
    const data = { componentId, oldValue: 'offer.pdf', newValue: 'offer.pdf' }
    const event = 'RECORD_EXPORT_ATTACHMENT'
    return (await priya!(`POST ${members}/worksheets/${place}/logs`, { event, data })).status
  }
  expect(await tell('jobs/records/jobs-1', 'jobs-name')).toBe(200)
  expect(await tell('items/records/items-1', 'items-name')).toBe(200)
  // No task of hers leads there.
  expect(await tell('parts/records/parts-1', 'parts-name')).toBe(404)

  // grace reads the log, because priya's own role doesn't see the record. The newest entry comes
  // first.
  const log = await grace!(`GET ${members}/worksheets/jobs/records/jobs-1/get_operation_logs`)
  expect(log.body.data.records[0]).toMatchObject({
    operationBy: { nickname: expect.stringContaining('Priya') },
    detail: 'Downloaded a file: offer.pdf',
  })
})
