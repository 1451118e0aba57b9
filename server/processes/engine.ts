import type { ApprovalTaskStatus, EndorsementType } from '../../src/api/types/approvals.ts'
import { newId } from '../base/ids.ts'
import type { Platform } from '../platform.ts'
import { openTable } from '../records/table.ts'
import { readWorksheet } from '../worksheets/stored.ts'
import type { Process, Step } from './definition.ts'
import { findHandlers } from './handlers.ts'
import { tellApplicant, tellHandler } from './notices.ts'
import {
  addRun,
  addTask,
  changeRun,
  changeTask,
  isOpen,
  listTasks,
  readTask,
  type Run,
  type Task,
} from './store.ts'
import { countVotes, type Verdict } from './votes.ts'

/** What a handler leaves behind: a comment, and the id of a drawn signature. */
export type Note = Partial<Pick<Task, 'context' | 'signature'>>

const firstStatus: Record<Step['type'], ApprovalTaskStatus> = {
  APPROVAL: 'PENDING',
  WORKSHEET_FILL_IN: 'FILLING',
  NOTIFY: 'UNREAD',
}

export type NewRun = Pick<Run, 'organizationId' | 'applicationId' | 'recordId' | 'applicantId' | 'detail'>

export function startRun(platform: Platform, process: Process, about: NewRun): Run {
  const { id: processId, worksheetId, name, triggerType, steps } = process
  const startedAt = platform.now().toISOString()
  const run: Run = {
    id: newId(),
    processId,
    worksheetId,
    name,
    triggerType,
    steps,
    step: 0,
    status: 'PENDING',
    startedAt,
    lastModifiedAt: startedAt,
    ...about,
  }
  addRun(platform.db, run)
  enterStep(platform, run, 0)
  return run
}

function enterStep(platform: Platform, run: Run, place: number): void {
  const step = run.steps[place]
  if (!step) return finish(platform, run, run.status === 'FILLING' ? 'FILLED' : 'APPROVED')

  const status = firstStatus[step.type]
  const isCopy = step.type === 'NOTIFY'
  if (!isCopy) changeRun(platform, run, { step: place, status })
  findHandlers(platform.db, run, step).forEach((userId, seat) =>
    giveTask(platform, run, { step: place, seat, userId, status }),
  )
  if (isCopy) enterStep(platform, run, place + 1)
}

function giveTask(
  platform: Platform,
  run: Run,
  task: Pick<Task, 'step' | 'seat' | 'userId' | 'status'> & Partial<Task>,
): void {
  const detail = titleFor(platform, run, task.step)
  tellHandler(platform, run, addTask(platform, { ...task, runId: run.id, detail }))
}

/** What a step hides isn't said in lists and messages either. */
function titleFor({ db }: Platform, { worksheetId, recordId, steps }: Run, step: number): string {
  const titleField = readWorksheet(db, worksheetId)?.components.find(({ titleFlag }) => titleFlag)
  const isHidden = steps[step]?.fields?.[titleField?.id ?? ''] === 'HIDDEN'
  return isHidden ? '' : (openTable(db, worksheetId).byId.get(recordId)?.title ?? '')
}

function finish(platform: Platform, run: Run, status: ApprovalTaskStatus): void {
  changeRun(platform, run, { status })
  tellApplicant(platform, run)
}

export function decide(platform: Platform, run: Run, task: Task, verdict: Verdict, note: Note): void {
  changeTask(platform, task, { ...note, status: verdict })
  const waiting = verdict === 'APPROVED' && findWaiting(platform, task)
  if (waiting) passSeat(platform, run, waiting, waiting.userId)
  else settleStep(platform, run)
}

/** The task whose handler has asked for this one first. */
const findWaiting = ({ db }: Platform, { returnTo }: Task) => (returnTo ? readTask(db, returnTo) : undefined)

/** Gives the seat to a person. If they already have a task at this step, the seat closes: nobody is asked twice. */
function passSeat(platform: Platform, run: Run, task: Task, userId: string): void {
  const { step, seat, returnTo } = task
  const waiting = findWaiting(platform, task)
  if (waiting?.userId === userId) return passSeat(platform, run, waiting, userId)

  const status = firstStatus[run.steps[step]!.type]
  if (!isAsked(platform, run, userId)) giveTask(platform, run, { step, seat, returnTo, userId, status })
  else if (waiting) passSeat(platform, run, waiting, waiting.userId)
  else if (status === 'PENDING') settleStep(platform, run)
}

/** Whether somebody has a task at the step where the run stands. */
export const isAsked = ({ db }: Platform, run: Run, userId: string) =>
  listTasks(db, run.id, run.step).some((task) => task.userId === userId && isOpen(task))

/** Goes on when the votes are clear. The latest task of a seat holds its vote; a closed seat has none. */
function settleStep(platform: Platform, run: Run): void {
  const tasks = listTasks(platform.db, run.id, run.step)
  const seats = new Map(tasks.map((task) => [task.seat, task]))
  const votes = [...seats.values()]
    .filter((task) => !isPassedOn(task))
    .map(({ status }) => (status === 'APPROVED' || status === 'REJECTED' ? status : undefined))
  const { approvalType, ratio } = run.steps[run.step]!
  const verdict = countVotes(votes, approvalType, ratio)
  if (!verdict) return

  closeOpenTasks(platform, run, `${verdict}_END`)
  if (verdict === 'APPROVED') enterStep(platform, run, run.step + 1)
  else finish(platform, run, 'REJECTED')
}

/** Somebody else was to decide after this task. */
const isPassedOn = ({ status, returnTo }: Task) =>
  status === 'APPROVED' ? returnTo !== null : status !== 'REJECTED' && !isOpen({ status })

function closeOpenTasks(platform: Platform, run: Run, status: ApprovalTaskStatus): void {
  for (const task of listTasks(platform.db, run.id)) if (isOpen(task)) changeTask(platform, task, { status })
}

/** Nobody has anything to do with it any more. */
export function abortRun(platform: Platform, run: Run): void {
  closeOpenTasks(platform, run, 'TERMINATE')
  changeRun(platform, run, { status: 'TERMINATE' })
}

/** One of those who may fill in the record has done so. */
export function completeFilling(platform: Platform, run: Run, task: Task): void {
  changeTask(platform, task, { status: 'FILLED' })
  closeOpenTasks(platform, run, 'FILLED_NOT')
  enterStep(platform, run, run.step + 1)
}

/** Somebody else takes the seat. */
export function handOn(platform: Platform, run: Run, task: Task, userId: string, note: Note = {}): void {
  changeTask(platform, task, { ...note, status: 'FORWARDED_END' })
  passSeat(platform, run, task, userId)
}

/** Afterwards the added approver decides alone; before, the seat comes back to the one who added them. */
export function addApprover(
  platform: Platform,
  run: Run,
  task: Task,
  userId: string,
  type: EndorsementType,
  note: Note = {},
): void {
  changeTask(platform, task, { ...note, status: type })
  passSeat(platform, run, type === 'ENDORSEMENT_BEFORE' ? { ...task, returnTo: task.id } : task, userId)
}
