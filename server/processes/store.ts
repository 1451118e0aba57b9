import type { ApprovalTaskStatus } from '../../src/api/types/approvals.ts'
import type { Database } from '../base/database.ts'
import { newId } from '../base/ids.ts'
import type { Platform } from '../platform.ts'
import type { Process, Step } from './definition.ts'

/** One record on its way through a process. */
export interface Run {
  id: string
  processId: string
  organizationId: string
  applicationId: string
  worksheetId: string
  recordId: string
  /** Null for a visitor. */
  applicantId: string | null
  name: string
  detail: string
  triggerType: Process['triggerType']
  steps: Step[]
  /** Where it stands: the place of a step. */
  step: number
  status: ApprovalTaskStatus
  startedAt: string
  lastModifiedAt: string
}

/** What one person has to do at a step, or has done. */
export interface Task {
  id: string
  runId: string
  step: number
  /** Which vote of the step it is. */
  seat: number
  /** The task whose handler decides once this one has agreed. */
  returnTo: string | null
  userId: string
  status: ApprovalTaskStatus
  detail: string
  context: string
  /** Id of a picture. */
  signature: string | null
  startedAt: string
  lastModifiedAt: string
}

type WithTexts<Row extends { steps: Step[] }> = Omit<Row, 'steps'> & { steps: string }

const withSteps = <Row extends { steps: string }>(row: Row) => ({
  ...row,
  steps: JSON.parse(row.steps) as Step[],
})

const openStatuses: readonly ApprovalTaskStatus[] = ['PENDING', 'FILLING']
export const isOpen = ({ status }: { status: ApprovalTaskStatus }) => openStatuses.includes(status)

export function listProcesses(db: Database, worksheetId: string): Process[] {
  return db
    .all<WithTexts<Process>>('SELECT * FROM processes WHERE worksheetId = ?', [worksheetId])
    .map(withSteps)
}

export function addProcess(db: Database, process: Process): void {
  db.insert('processes', { ...process, steps: JSON.stringify(process.steps) })
}

/** The records of copied worksheets go the same way. */
export function copyProcesses(db: Database, worksheetIds: ReadonlyMap<string, string>): void {
  for (const [original, worksheetId] of worksheetIds)
    for (const process of listProcesses(db, original))
      addProcess(db, { ...process, id: newId(), worksheetId })
}

export function readRun(db: Database, id: string): Run | undefined {
  const row = db.get<WithTexts<Run>>('SELECT * FROM processRuns WHERE id = ?', [id])
  return row && withSteps(row)
}

export function addRun(db: Database, run: Run): void {
  db.insert('processRuns', { ...run, steps: JSON.stringify(run.steps) })
}

export function changeRun(
  { db, now }: Platform,
  run: Run,
  changes: Partial<Pick<Run, 'step' | 'status'>>,
): void {
  Object.assign(run, changes, { lastModifiedAt: now().toISOString() })
  db.update('processRuns', run.id, { ...changes, lastModifiedAt: run.lastModifiedAt })
}

/** Lists go on calling the record by its title. Whom a step hides it from has none there, and gets none. */
export function renameRuns(db: Database, recordId: string, former: string, title: string): void {
  if (!former || former === title) return
  db.run('UPDATE processRuns SET detail = ? WHERE recordId = ? AND detail = ?', [title, recordId, former])
  db.run(
    `UPDATE processTasks SET detail = ? WHERE detail = ?
     AND runId IN (SELECT id FROM processRuns WHERE recordId = ?)`,
    [title, former, recordId],
  )
}

export const readTask = (db: Database, id: string) =>
  db.get<Task>('SELECT * FROM processTasks WHERE id = ?', [id])

/** The tasks of one step, or of all, oldest first. */
export const listTasks = (db: Database, runId: string, step?: number) =>
  db.all<Task>('SELECT * FROM processTasks WHERE runId = ? AND step = coalesce(?, step) ORDER BY rowid', [
    runId,
    step ?? null,
  ])

export function addTask(
  { db, now }: Platform,
  task: Pick<Task, 'runId' | 'step' | 'seat' | 'userId' | 'status' | 'detail'> & Partial<Task>,
): Task {
  const startedAt = now().toISOString()
  const added: Task = {
    id: newId(),
    returnTo: null,
    context: '',
    signature: null,
    startedAt,
    lastModifiedAt: startedAt,
    ...task,
  }
  db.insert('processTasks', { ...added })
  return added
}

export function changeTask(
  { db, now }: Platform,
  task: Task,
  changes: Partial<Pick<Task, 'status' | 'context' | 'signature'>>,
): void {
  db.update('processTasks', task.id, { ...changes, lastModifiedAt: now().toISOString() })
}
