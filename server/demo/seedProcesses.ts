/*
 * Gives the demo's processes a past by replaying short histories through the real engine instead
 * of inserting finished rows. A history is a list of events for one record; each event finds the
 * person's open task and acts on it. seedRuns starts the runs and moves the clock, so that
 * everything seems to have happened over the last days. Finally, old messages and notices are
 * marked as read.
 */
import type { Platform } from '../platform.ts'
import type { Process } from '../processes/definition.ts'
import {
  abortRun,
  addApprover,
  completeFilling,
  decide,
  handOn,
  startRun,
  type Note,
} from '../processes/engine.ts'
import { addProcess, isOpen, listTasks, readRun, type Run, type Task } from '../processes/store.ts'
import { openTable } from '../records/table.ts'
import { signature } from './applications/files.ts'
import type { PersonId } from './people.ts'
import { leaveProcess, purchaseProcess } from './processes.ts'

const hour = 60 * 60 * 1000

/**
 * Receives a platform whose clock is already set to the time of the event, and the run as it is
 * stored at that moment.
 */
type Event = (platform: Platform, run: Run) => void

/** Somebody does what they were asked to do. */
const by =
  (person: PersonId, act: (platform: Platform, run: Run, task: Task) => void): Event =>
  (platform, run) => {
    // Looked up when the event happens, since the task may come into being through the event
    // before it. Finding none means that history and process do not fit, and seeding stops instead
    // of leaving a half-told story.
    const task = listTasks(platform.db, run.id).find((own) => own.userId === person && isOpen(own))
    if (!task) throw new Error(`${person} has nothing to decide about ${run.recordId}`)
    act(platform, run, task)
  }

const agree = (person: PersonId, note: Note = {}) =>
  by(person, (platform, run, task) => decide(platform, run, task, 'APPROVED', note))
const refuse = (person: PersonId, context: string) =>
  by(person, (platform, run, task) => decide(platform, run, task, 'REJECTED', { context }))
const transfer = (person: PersonId, to: PersonId, context: string) =>
  by(person, (platform, run, task) => handOn(platform, run, task, to, { context }))
const askFirst = (person: PersonId, whom: PersonId, context: string) =>
  by(person, (platform, run, task) =>
    addApprover(platform, run, task, whom, 'ENDORSEMENT_BEFORE', { context }),
  )

/** What has happened to each record so far. Everybody has something to decide and something to wait for. */
const leave: Record<string, Event[]> = {
  'requests-14': [
    transfer('grace', 'priya', 'You know who is in that week.'),
    agree('priya', { context: 'We can manage.', signature }),
  ],
  'requests-17': [abortRun],
  'requests-18': [refuse('budi', '这周库房盘点，请换个时间。')],
  'requests-20': [agree('grace', { context: 'Enjoy the days off!', signature })],
  'requests-21': [agree('budi', { signature })],
  'requests-19': [],
  'requests-23': [],
  'requests-24': [],
}
/**
 * Shared by three purchases. That works because the events keep no state of their own and get the
 * run passed in. Priya has to come first: the budget step follows her check.
 */
const budget = [agree('priya'), agree('budi', { context: 'Setuju.' }), agree('grace')]
const purchases: Record<string, Event[]> = {
  'purchases-1': [...budget, by('chikeung', completeFilling)],
  'purchases-2': [refuse('priya', 'Four new chairs came last month.')],
  'purchases-3': budget,
  'purchases-4': budget,
  'purchases-5': [agree('priya', { context: 'The cheaper one will do.' }), agree('budi')],
  'purchases-8': [agree('priya'), askFirst('grace', 'priya', 'Do we need three of them?')],
  'purchases-6': [],
  'purchases-7': [],
}

export function seedProcesses(platform: Platform): void {
  // Both definitions are stored before any run is started from them.
  for (const process of [leaveProcess, purchaseProcess]) addProcess(platform.db, process)
  seedRuns(platform, leaveProcess, 'leave', leave)
  seedRuns(platform, purchaseProcess, 'invoices', purchases)
  // Comes last, because it marks rows that the runs above have just written.
  readOldNews(platform)
}

/** What is older than two days has been read. */
function readOldNews({ db, now }: Platform): void {
  // ISO texts in UTC all have the same form, so comparing them as text in SQL also compares them
  // by time.
  const twoDaysAgo = new Date(now().getTime() - 48 * hour).toISOString()
  db.run('UPDATE messages SET readFlag = 1 WHERE createdAt < ?', [twoDaysAgo])
  // Limited to UNREAD, so tasks that still wait for a decision stay open however old they are.
  db.run(`UPDATE processTasks SET status = 'READ' WHERE status = 'UNREAD' AND startedAt < ?`, [twoDaysAgo])
}

/** Each record started some hours after the one before, and an hour passes before each event. */
function seedRuns(
  platform: Platform,
  process: Process,
  applicationId: string,
  histories: Record<string, Event[]>,
): void {
  const { db } = platform
  const start = platform.now().getTime()
  const count = Object.keys(histories).length
  Object.entries(histories).forEach(([recordId, events], index) => {
    // The record supplies the applicant and the title of the run; without it there is nothing to
    // start.
    const record = openTable(db, process.worksheetId).byId.get(recordId)
    if (!record) return
    // Runs are seven hours apart. With eight histories the first starts 8 * 7 = 56 hours ago and
    // its first event follows at 55; the last starts 7 hours ago. A history of more than seven
    // events could reach into the future for the last record.
    const at = (step: number) => new Date(start - ((count - index) * 7 - step) * hour)
    // Replacing `now` in a copy of the platform dates the run in the past; the platform itself
    // keeps its clock.
    const run = startRun({ ...platform, now: () => at(0) }, process, {
      organizationId: 'harbour',
      applicationId,
      recordId,
      applicantId: record.ownerBy,
      detail: record.title,
    })
    // The run is read again before each event, because the previous one may have changed what is
    // stored. It cannot be missing, having just been started.
    events.forEach((happen, step) => happen({ ...platform, now: () => at(step + 1) }, readRun(db, run.id)!))
  })
}
