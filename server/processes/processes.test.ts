/*
 * Plays processes through from the trigger to the decision, by calling the routes of a demo
 * platform as different people. A fresh demo starts before each test, and tests that need other
 * processes, rules or a database on disk replace it with their own. Helpers sign people in, create
 * records that set a process off and find the resulting task by the title of its record. Most
 * checks then compare status codes, the states of the handlers at the latest step, or the messages
 * people received.
 */
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { beforeEach, describe, expect, it, onTestFinished } from 'vitest'
import type { ApprovalTaskDetail, ProcessFlowTask } from '../../src/api/types/approvals.ts'
import type { BusinessRule } from '../../src/core/rules/businessRules.ts'
import { Database } from '../base/database.ts'
import { compare } from '../demo/applications/worksheet.ts'
import { leaveProcess } from '../demo/processes.ts'
import { seedDemo } from '../demo/seed.ts'
import { startDemo } from '../testClient.ts'
import { addProcess } from './store.ts'

const base = '/workflow/api/v1/t'
const records = '/worksheet/api/v1/t/worksheets'
/**
 * The default body of act, so a decision made without a body still brings a comment.
 */
const comment = { context: 'Fine with me' }

/**
 * The helpers read this variable when they are called. A test that replaces the demo has to sign
 * people in again afterwards, since earlier callers belong to the old one.
 */
let demo: ReturnType<typeof startDemo>
beforeEach(() => {
  demo = startDemo()
})

const enter = (person: string) => demo.signIn(person, 'harbour')
type Call = Awaited<ReturnType<typeof enter>>

/**
 * An empty status lifts the filter. With applicantByFlag 'true' the list holds the runs a person
 * started, not their tasks.
 */
async function list(as: Call, status: string, query: Record<string, string> = {}) {
  const { body } = await as(`GET ${base}/approval_processes?${new URLSearchParams({ status, ...query })}`)
  return body.data.records as ApprovalTaskDetail[]
}

/**
 * Takes the id of a task, or that of a run when its applicant asks.
 */
const open = async (as: Call, id: string) =>
  (await as(`GET ${base}/approval_processes/${id}`)).body.data as ApprovalTaskDetail

const act = (as: Call, id: string, action: string, body: object = comment) =>
  as(`POST ${base}/approval_processes/${id}/${action}`, body)

/** Who stands where at the latest step. */
const handlers = async (as: Call, id: string) =>
  ((await open(as, id)).processFlow?.processTasks.at(-1) as ProcessFlowTask).processHandlers.map(
    ({ approvalBy, status }) => `${approvalBy?.id} ${status}`,
  )

/** The newest open task about a record. */
async function taskOf(as: Call, detail: string, status = 'PENDING,FILLING') {
  // The list begins with the latest change, so the first match is the newest. Throwing here names
  // the missing record, where an undefined id would fail later and tell less.
  const found = (await list(as, status)).find((task) => task.detail === detail)
  if (!found) throw new Error(`Nothing to do about ${detail}`)
  return found.id
}

/**
 * Later fields win, so a test can replace the reason "Sailing", by which taskOf finds the task.
 * The result is the id of the record, not that of the run.
 */
async function askForLeave(as: Call, fields: object = {}, worksheetId = 'requests'): Promise<string> {
  const days = { 'requests-from': '2030-05-06', 'requests-until': '2030-05-07' }
  const answer = await as(`POST ${records}/${worksheetId}/records`, {
    fields: { 'requests-reason': 'Sailing', ...days, ...fields },
  })
  expect(answer.status).toBe(200)
  return answer.body.data.id
}

async function buy(as: Call): Promise<string> {
  const fields = { 'purchases-item': 'Kettle', 'purchases-amount': 200 }
  return (await as(`POST ${records}/purchases/records`, { fields })).body.data.id
}

/**
 * The file is uploaded in the person's own name, which matters because a signature uploaded by
 * somebody else is refused.
 */
async function sign(person: string) {
  return { signature: { id: await demo.upload(person, new File(['ink'], 'signature.png')) } }
}

/**
 * Fetches a single message per page, which is enough for the newest one. latestMessage fails if
 * nothing is unread.
 */
const unread = async (as: Call) =>
  (await as('GET /tenant/api/v1/t/messages?type=WORKFLOW&readFlag=false&page=1&size=1')).body.data
const latestMessage = async (as: Call) => (await unread(as)).records[0].detail

describe('a request', () => {
  it('reaches its approvers, is signed, and its applicant hears of it', async () => {
    const [chikeung, grace, budi, priya] = await Promise.all(
      ['chikeung', 'grace', 'budi', 'priya'].map(enter),
    )
    // The demo already has tasks waiting, so the test compares counts before and after instead of
    // expecting a fixed number.
    const before = (await grace!(`GET ${base}/approval_processes/statistic`)).body.data
    await askForLeave(chikeung!, { 'requests-deputy': ['priya'] })
    const after = (await grace!(`GET ${base}/approval_processes/statistic`)).body.data
    expect(after.waitingProcessed).toBe(before.waitingProcessed + 1)
    expect(await latestMessage(grace!)).toBe('黃志強 asks for your approval: Leave request · Sailing')

    const id = await taskOf(grace!, 'Sailing')
    // Looked up before the approval, which ends this task as APPROVED_END. After that, the default
    // statuses of taskOf would no longer find it.
    const budisId = await taskOf(budi!, 'Sailing')
    // No signature and a foreign signature both fail, and neither attempt may close the task: the
    // third one, with her own, must still succeed.
    expect((await act(grace!, id, 'pass')).status).toBe(400)
    const foreign = await sign('budi')
    expect((await act(grace!, id, 'pass', { ...comment, ...foreign })).status).toBe(400)
    expect((await act(grace!, id, 'pass', { ...comment, ...(await sign('grace')) })).status).toBe(200)

    // The run counts as approved while the deputy's copy is still unread, so a copy doesn't hold
    // up the end.
    const [launched] = await list(chikeung!, 'APPROVED', { applicantByFlag: 'true' })
    expect(await latestMessage(chikeung!)).toBe('已通過：Leave request · Sailing')
    // The flow opens with the request itself, followed by the approval and the copy. All have
    // ended by now.
    const flow = (await open(chikeung!, launched!.id)).processFlow!.processTasks
    expect(flow.map(({ name, status }) => [name, status])).toEqual([
      ['Leave request', 'END'],
      ['Office', 'END'],
      ['Stand-in', 'END'],
    ])
    expect(flow[1]!.processHandlers).toMatchObject([
      {
        approvalBy: { id: 'grace' },
        status: 'APPROVED',
        context: 'Fine with me',
        signature: { name: 'signature.png' },
      },
      { approvalBy: { id: 'budi' }, status: 'APPROVED_END' },
    ])

    // Budi was slower.
    expect(await act(budi!, budisId, 'refuse')).toMatchObject({
      status: 400,
      body: { message: 'This task has already been dealt with' },
    })

    // The default statuses leave copies out, so UNREAD is asked for by name. Looking at the record
    // is what turns it to READ.
    const copy = await taskOf(priya!, 'Sailing', 'UNREAD')
    await priya!(`GET ${base}/approval_processes/${copy}/show_record`)
    expect((await open(priya!, copy)).status).toBe('READ')
  })

  it('asks the same people in a copied worksheet, and nobody about copied records', async () => {
    const [grace, budi] = await Promise.all(['grace', 'budi'].map(enter))
    // A function, because the list has to be fetched again after the copy is made.
    const count = async () => (await list(budi!, 'PENDING,FILLING')).length
    const before = await count()
    const copy = (await grace!(`POST ${records}/requests/copy`, { copyRecordFlag: true })).body.data.id
    // Copying the records along must not start a process for them, so the count stays the same.
    expect(await count()).toBe(before)
    // The copied worksheet keeps the field ids of the original, so the same fields can be sent to
    // it.
    await askForLeave(grace!, {}, copy)
    await act(budi!, await taskOf(budi!, 'Sailing'), 'pass', { ...comment, ...(await sign('budi')) })
    expect((await list(grace!, 'APPROVED', { applicantByFlag: 'true' }))[0]!.detail).toBe('Sailing')
  })

  it('is decided by nobody but its handlers', async () => {
    const [chikeung, grace, priya] = await Promise.all(['chikeung', 'grace', 'priya'].map(enter))
    await askForLeave(chikeung!)
    const id = await taskOf(grace!, 'Sailing')
    // This is the id of the run, which the applicant may open but can't decide by.
    const [launched] = await list(chikeung!, 'PENDING', { applicantByFlag: 'true' })
    // The same person, signed in to another organization, from where the task is out of reach.
    const elsewhere = await demo.signIn('grace', 'bakery')
    for (const [as, task, status] of [
      [priya!, id, 404],
      [chikeung!, id, 404],
      [chikeung!, launched!.id, 403],
      [elsewhere, id, 404],
    ] as const) {
      // A task of somebody else answers 404, as if it didn't exist. The applicant does have a part
      // in the run but no task in it, hence 403 for the run's id.
      expect((await act(as, task, 'refuse')).status).toBe(status)
    }
    // Whoever started it reads it, and is offered no decision.
    expect((await open(chikeung!, launched!.id)).status).toBe('READ')
    // A refusal needs a comment with words in it and of limited length. Both failures leave the
    // task open for the valid refusal below.
    expect((await act(grace!, id, 'refuse', { context: '  ' })).status).toBe(400)
    expect((await act(grace!, id, 'refuse', { context: 'x'.repeat(2000) })).status).toBe(400)
    expect((await act(grace!, id, 'refuse')).status).toBe(200)
    expect((await open(chikeung!, launched!.id)).status).toBe('REJECTED')
  })

  it('survives a restart, and the departure of its handler and its applicant', async () => {
    const folder = mkdtempSync(join(tmpdir(), 'processes-'))
    // Registered before anything can fail, so the folder goes away even if the test doesn't pass.
    onTestFinished(() => rmSync(folder, { recursive: true, force: true }))
    const database = join(folder, 'platform')
    // A path keeps the data on disk, where the second demo finds it again.
    demo = startDemo({ database })
    await buy(await enter('xiaoming'))
    demo.close()

    const data = new Database(database)
    // Written straight into the tables while no demo is running, so no route gets to react to the
    // departures. The platform has to notice them by itself after the restart.
    data.run(`DELETE FROM memberships WHERE userId IN ('priya', 'budi') AND organizationId = 'harbour'`)
    data.run(`UPDATE users SET nickname = 'Somebody', cancelledAt = '2026-01-01' WHERE id = 'xiaoming'`)
    data.close()

    demo = startDemo({ database })
    const grace = await enter('grace')
    const id = await taskOf(grace, 'Kettle')
    expect(await latestMessage(grace)).toBe('Somebody asks for your approval: Purchase order · Kettle')
    // The step has lost its handler, so the task has passed to grace. The old seat stays in the
    // history as forwarded.
    expect(await handlers(grace, id)).toEqual(['priya FORWARDED_END', 'grace PENDING'])
    expect((await act(grace, id, 'pass')).status).toBe(200)

    // Both seats of a step have come to her, and her one vote counts for it.
    const shared = await taskOf(grace, '手持扫码枪 3 把')
    expect((await handlers(grace, shared)).filter((entry) => entry.endsWith('PENDING'))).toEqual([
      'grace PENDING',
    ])
    expect((await act(grace, shared, 'pass')).status).toBe(200)
    // One vote was enough to move the run on to its next step.
    expect((await open(grace, shared)).processFlow?.processTasks.at(-1)?.nodeId).toBe('purchase-order')
    demo.close()
  })

  it('starts when a record changes, also when only a row of its sub-form does', async () => {
    // One approval step is enough here, since the test is about what starts a run.
    const [step] = leaveProcess.steps
    demo = startDemo({
      seed(platform) {
        seedDemo(platform)
        const worksheetId = 'inquiries'
        addProcess(platform.db, {
          ...leaveProcess,
          ...{ id: 'change', worksheetId, triggerType: 'WORK_SHEET_UPDATE', steps: [step!] },
        })
      },
    })
    const grace = await enter('grace')
    // Limited to the process added above, so that other tasks waiting for the same person don't
    // count.
    const started = () => list(grace, 'PENDING', { processDefineId: 'change' })
    const save = async (change: object) => {
      // Each save sends the same row, changed just by what the caller passes. An empty change
      // therefore leaves the row as it was.
      const parcels = [{ rowId: 'row-parcels-1', operateType: 'UPDATE', ...change }]
      const body = { fields: { 'inquiries-parcels': parcels } }
      expect((await grace(`PUT ${records}/inquiries/records/inquiries-1`, body)).status).toBe(200)
    }
    // The demo's record gets its code with the first save, which changes it.
    await save({})
    // Closes the run started by the first save, so the counts below begin at zero.
    await act(grace, (await started())[0]!.id, 'refuse')
    // Nothing differs this time, so no run may start. The next save alters one cell of the row,
    // and exactly one must.
    await save({})
    expect(await started()).toHaveLength(0)
    await save({ 'parcels-content': 'Kites' })
    expect(await started()).toHaveLength(1)
  })

  it('goes by the title of its record, and ends when that is gone', async () => {
    const [grace, chikeung] = await Promise.all(['grace', 'chikeung'].map(enter))
    // Misspelled on purpose. The task is later found as "Sailing", which works only if its title
    // follows the corrected record.
    const recordId = await askForLeave(chikeung!, { 'requests-reason': 'Sialing' })
    const fields = { 'requests-reason': 'Sailing' }
    await chikeung!(`PUT ${records}/requests/records/${recordId}`, { fields })
    const id = await taskOf(grace!, 'Sailing')
    await chikeung!(`DELETE ${records}/requests/records/batch_delete`, { recordIds: [recordId] })
    // Deleting the record ends the run for its handler and its applicant alike, and a decision
    // comes too late. The title outlives the record in the applicant's list.
    expect((await open(grace!, id)).status).toBe('TERMINATE')
    expect((await act(grace!, id, 'refuse')).status).toBe(400)
    expect(await list(chikeung!, 'TERMINATE', { applicantByFlag: 'true' })).toMatchObject([
      { detail: 'Sailing' },
    ])
  })
})

describe('a handler', () => {
  it('writes what the step allows, and must fill in what it demands', async () => {
    const [grace, budi, priya, xiaoming, chikeung] = await Promise.all(
      ['grace', 'budi', 'priya', 'xiaoming', 'chikeung'].map(enter),
    )
    const recordId = await buy(xiaoming!)
    const check = await taskOf(priya!, 'Kettle')
    // Filling writes to the record through the task, so the permissions of the step apply.
    const save = (as: Call, id: string, fields: object) => act(as, id, 'filling', { fields })
    const { componentPermissions } = (await priya!(`GET ${base}/approval_processes/${check}/show_record`))
      .body.data
    const permissionOf = (componentId: string) =>
      componentPermissions.find((entry: { componentId: string }) => entry.componentId === componentId)
    // At this step the amount can be edited and is required, while the item can just be read. The
    // saves below try both limits.
    expect(permissionOf('purchases-amount')).toMatchObject({ editFlag: true, requiredFlag: true })
    expect(permissionOf('purchases-item')).toMatchObject({ readFlag: true, editFlag: false })

    // A field that the step doesn't open answers 403, and emptying a required one answers 400. The
    // valid amount of 180 is checked in the record at the end.
    expect((await save(priya!, check, { 'purchases-item': 'Teapot' })).status).toBe(403)
    expect((await save(priya!, check, { 'purchases-amount': null })).status).toBe(400)
    expect((await save(priya!, check, { 'purchases-amount': 180 })).status).toBe(200)
    const colleague = { ...comment, approvalBy: 'chikeung', type: 'ENDORSEMENT_END' }
    // This step doesn't let its handler add an approver, nor does the next one let its handler
    // pass the task on.
    expect((await act(priya!, check, 'endorsement', colleague)).status).toBe(403)
    // Saving the amount didn't decide the approval, so it still has to be passed.
    await act(priya!, check, 'pass')
    const budget = await taskOf(budi!, 'Kettle')
    expect((await act(budi!, budget, 'transfer', colleague)).status).toBe(403)
    await act(budi!, budget, 'pass')
    await act(grace!, await taskOf(grace!, 'Kettle'), 'pass')

    // Any of them fills it in. Then it is done for the others.
    const [first, second] = [await taskOf(xiaoming!, 'Kettle'), await taskOf(chikeung!, 'Kettle')]
    // The order number is required here, so an empty save can't complete the step.
    expect((await save(xiaoming!, first, {})).status).toBe(400)
    expect((await save(xiaoming!, first, { 'purchases-orderNumber': 'N-1' })).status).toBe(200)
    expect((await save(chikeung!, second, { 'purchases-orderNumber': 'N-2' })).status).toBe(400)
    // The slower colleague's task closes as not filled, and the record keeps N-1, not N-2.
    expect((await open(chikeung!, second)).status).toBe('FILLED_NOT')
    const record = (await grace!(`GET ${records}/purchases/records/${recordId}`)).body.data
    expect(record.fields).toMatchObject({ 'purchases-amount': 180, 'purchases-orderNumber': 'N-1' })
  })

  it('need not fill in what a rule of the worksheet hides', async () => {
    // Hides the amount whenever the item is "Kettle", which is what buy enters.
    const businessRules: BusinessRule[] = [
      {
        enable: true,
        conditions: [compare('purchases-item', 'EQUAL', 'Kettle')],
        actions: [{ type: 'HIDE', componentIds: [{ componentId: 'purchases-amount' }] }],
      },
    ]
    demo = startDemo({
      seed(platform) {
        seedDemo(platform)
        // The column holds the rules as JSON text.
        platform.db.update('worksheets', 'purchases', { businessRules: JSON.stringify(businessRules) })
      },
    })
    const [xiaoming, priya] = [await enter('xiaoming'), await enter('priya')]
    await buy(xiaoming)
    const fields = { 'purchases-amount': null }
    // The same empty amount is refused with 400 when no rule hides the field.
    expect((await act(priya, await taskOf(priya, 'Kettle'), 'filling', { fields })).status).toBe(200)
  })

  it('need not link records that a task can’t add', async () => {
    // Requires a field of linked records, which the save below leaves out and still succeeds.
    const steps = [{ ...leaveProcess.steps[0]!, fields: { 'customers-orders': 'REQUIRED' as const } }]
    demo = startDemo({
      seed(platform) {
        seedDemo(platform)
        addProcess(platform.db, { ...leaveProcess, id: 'customer', worksheetId: 'customers', steps })
      },
    })
    const grace = await enter('grace')
    await grace(`POST ${records}/customers/records`, { fields: { 'customers-name': 'Kite' } })
    expect((await act(grace, await taskOf(grace, 'Kite'), 'filling', { fields: {} })).status).toBe(200)
  })

  it('names nobody who works there for what a visitor has sent', async () => {
    // A single approver keeps the visitor's inquiry with one person whose messages can be checked.
    const steps = [{ id: 'look', name: 'Look', type: 'APPROVAL' as const, members: ['budi'] }]
    demo = startDemo({
      seed(platform) {
        seedDemo(platform)
        addProcess(platform.db, { ...leaveProcess, id: 'inquiry', worksheetId: 'inquiries', steps })
      },
    })
    const fields = { 'inquiries-name': 'Kite', 'inquiries-route': ['shenzhen'] }
    const answer = await demo.call('PUT /worksheet/api/v1/public/records', {
      shareId: 'once-for-all',
      fields,
    })
    expect(answer.status).toBe(200)
    const [grace, budi] = await Promise.all(['grace', 'budi'].map(enter))
    const id = await taskOf(budi!, 'Kite')
    expect((await open(budi!, id)).applicantBy).toMatchObject({ nickname: 'A visitor' })
    // The message names the visitor in the language of its reader, here Indonesian.
    expect(await latestMessage(budi!)).toContain('Pengunjung meminta')
    expect((await act(budi!, id, 'pass')).status).toBe(200)
    // The run has no applicant among the users, so it mustn't turn up as started by somebody who
    // works there. The empty status looks through runs in every state.
    expect(await list(grace!, '', { applicantByFlag: 'true', processDefineId: 'inquiry' })).toEqual([])
  })

  it('hands a task on, once', async () => {
    const [grace, priya] = await Promise.all(['grace', 'priya'].map(enter))
    await askForLeave(await enter('chikeung'))
    const id = await taskOf(grace!, 'Sailing')
    // Neither the handler herself, nor ivy, nor an empty id is accepted, and the task stays open
    // for the valid transfer.
    for (const approvalBy of ['grace', 'ivy', '']) {
      expect((await act(grace!, id, 'transfer', { approvalBy })).status).toBe(400)
    }
    expect((await act(grace!, id, 'transfer', { approvalBy: 'priya', ...comment })).status).toBe(200)
    expect((await act(grace!, id, 'transfer', { approvalBy: 'priya' })).status).toBe(400)
    expect((await open(grace!, id)).status).toBe('FORWARDED_END')
    const next = await taskOf(priya!, 'Sailing')
    // The forwarded seat keeps its place in the list and the new handler joins at the end.
    expect(await handlers(priya!, next)).toEqual(['grace FORWARDED_END', 'budi PENDING', 'priya PENDING'])
  })

  it('is asked once at a step, whoever hands them a second task', async () => {
    const [grace, budi, priya] = await Promise.all(['grace', 'budi', 'priya'].map(enter))
    await askForLeave(await enter('chikeung'))
    // Looks the task up at each call, since an attempt that succeeds takes it out of the open
    // ones.
    const add = async (approvalBy: string) =>
      act(grace!, await taskOf(grace!, 'Sailing'), 'endorsement', {
        ...{ ...comment, approvalBy, type: 'ENDORSEMENT_BEFORE' },
      })
    // He already has a seat at this step, so he can't be added again.
    expect((await add('budi')).status).toBe(400)
    expect((await add('priya')).status).toBe(200)

    // Grace wanted to hear somebody before she decides. It is her turn again.
    await act(priya!, await taskOf(priya!, 'Sailing'), 'transfer', { ...comment, approvalBy: 'budi' })
    const own = await taskOf(grace!, 'Sailing')
    // Passing the task to somebody who already has one closes the sender's seat without adding
    // another. That is why budi appears once.
    const before = ['grace ENDORSEMENT_BEFORE', 'budi PENDING', 'priya FORWARDED_END']
    expect(await handlers(grace!, own)).toEqual([...before, 'grace PENDING'])
    await act(grace!, own, 'transfer', { ...comment, approvalBy: 'budi' })
    expect(await handlers(grace!, own)).toEqual([...before, 'grace FORWARDED_END'])
    // Two tasks were handed to him besides his own, and he still has just one to deal with.
    expect((await list(budi!, 'PENDING')).filter(({ detail }) => detail === 'Sailing')).toHaveLength(1)
  })

  // With ENDORSEMENT_BEFORE the decision returns to whoever asked, so the step stays open and
  // grace gets a new task. With ENDORSEMENT_END the added approval settles the step, which closes
  // budi's task as APPROVED_END.
  it.each([
    ['ENDORSEMENT_BEFORE', ['grace ENDORSEMENT_BEFORE', 'budi PENDING', 'priya APPROVED', 'grace PENDING']],
    ['ENDORSEMENT_END', ['grace ENDORSEMENT_END', 'budi APPROVED_END', 'priya APPROVED']],
  ])('adds an approver: %s', async (type, expected) => {
    const [grace, priya] = await Promise.all(['grace', 'priya'].map(enter))
    await askForLeave(await enter('chikeung'))
    const id = await taskOf(grace!, 'Sailing')
    expect((await act(grace!, id, 'endorsement', { ...comment, approvalBy: 'priya', type })).status).toBe(200)
    const added = await taskOf(priya!, 'Sailing')
    // The body holds a signature and no comment: an approval passes without one, a refusal
    // doesn't.
    expect((await act(priya!, added, 'pass', await sign('priya'))).status).toBe(200)
    // The added approver can still open the task after deciding it.
    expect(await handlers(priya!, added)).toEqual(expected)
  })
})

it('finds tasks by words, people, applications, processes and days', async () => {
  const grace = await enter('grace')
  const all = await list(grace, 'PENDING')
  // Counts in hours from the start of the newest task, with 3,600,000 milliseconds to the hour.
  const day = (offset: number) => new Date(Date.parse(all[0]!.startedAt) + offset * 3_600_000).toISOString()
  const some = async (query: Record<string, string>) => (await list(grace, 'PENDING', query)).length
  // Guards the comparisons below, which would mean little if there were hardly anything to narrow
  // down.
  expect(all.length).toBeGreaterThan(3)
  // The search ignores case and outer spaces and looks at the name of the process too, so it finds
  // what the filter by process finds.
  expect(await some({ search: ' LEAVE req' })).toBe(await some({ processDefineId: 'leave-request' }))
  expect(await some({ applicationIds: 'leave,invoices' })).toBe(all.length)
  expect(await some({ applicantBy: 'budi,xiaoming' })).toBe(
    all.filter(({ applicantBy }) => ['budi', 'xiaoming'].includes(applicantBy!.id)).length,
  )
  // A range of one day begins and ends with the same moment.
  expect(await some({ startedAt: day(-1), endedAt: day(-1) })).toBeGreaterThan(0)
  // The range opens 49 hours before that task and closes a day later, about 25 hours before it, so
  // it stays out.
  expect(await some({ startedAt: day(-49), endedAt: day(-49) })).toBe(0)
})
