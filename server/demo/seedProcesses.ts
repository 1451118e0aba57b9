import type { Platform } from '../platform.ts'
import type { Process } from '../processes/definition.ts'
import { completeFilling, decide, startRun } from '../processes/engine.ts'
import { addProcess, isOpen, listTasks, readRun, type Run } from '../processes/store.ts'
import type { Verdict } from '../processes/votes.ts'
import { openTable } from '../records/table.ts'
import { signature } from './applications/files.ts'
import type { PersonId } from './people.ts'
import { leaveProcess, purchaseProcess } from './processes.ts'

interface Decision {
  by: PersonId
  verdict: Verdict | 'FILLED'
  context?: string
  signature?: string
}

const agree = (by: PersonId, context = ''): Decision => ({ by, verdict: 'APPROVED', context })

/** What has happened to each record so far. Everybody has something to decide and something to wait for. */
const leave: Record<string, Decision[]> = {
  'requests-18': [{ by: 'budi', verdict: 'REJECTED', context: '这周库房盘点，请换个时间。' }],
  'requests-20': [{ ...agree('grace', 'Enjoy the days off!'), signature }],
  'requests-21': [],
  'requests-22': [],
  'requests-23': [],
  'requests-24': [],
}
const budget = [agree('priya'), agree('budi', 'Setuju.'), agree('grace')]
const purchases: Record<string, Decision[]> = {
  'purchases-1': [...budget, { by: 'chikeung', verdict: 'FILLED' }],
  'purchases-2': [{ by: 'priya', verdict: 'REJECTED', context: 'Four new chairs came last month.' }],
  'purchases-3': budget,
  'purchases-4': budget,
  'purchases-5': [agree('priya', 'The cheaper one will do.'), agree('budi')],
  'purchases-6': [],
  'purchases-7': [],
}

export function seedProcesses(platform: Platform): void {
  for (const process of [leaveProcess, purchaseProcess]) addProcess(platform.db, process)
  seedRuns(platform, leaveProcess, 'leave', leave)
  seedRuns(platform, purchaseProcess, 'invoices', purchases)
}

/** Each record started some hours after the one before, and an hour passes before each decision. */
function seedRuns(
  platform: Platform,
  process: Process,
  applicationId: string,
  histories: Record<string, Decision[]>,
): void {
  const { db } = platform
  const start = platform.now().getTime()
  const hour = 60 * 60 * 1000
  const count = Object.keys(histories).length
  Object.entries(histories).forEach(([recordId, decisions], index) => {
    const record = openTable(db, process.worksheetId).byId.get(recordId)
    if (!record) return
    const at = (step: number) => new Date(start - ((count - index) * 7 - step) * hour)
    const run = startRun({ ...platform, now: () => at(0) }, process, {
      organizationId: 'harbour',
      applicationId,
      recordId,
      applicantId: record.ownerBy,
      detail: record.title,
    })
    decisions.forEach((decision, step) =>
      takeDecision({ ...platform, now: () => at(step + 1) }, readRun(db, run.id)!, decision),
    )
  })
}

function takeDecision(platform: Platform, run: Run, { by, verdict, ...note }: Decision): void {
  const task = listTasks(platform.db, run.id).find((own) => own.userId === by && isOpen(own))
  if (!task) throw new Error(`${by} has nothing to decide about ${run.recordId}`)
  if (verdict === 'FILLED') completeFilling(platform, run, task)
  else decide(platform, run, task, verdict, note)
}
