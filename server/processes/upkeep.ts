import { findCaretaker } from '../applications/caretaker.ts'
import type { Platform } from '../platform.ts'
import { abortRun, handOn } from './engine.ts'
import { isOpen, readRun, readTask } from './store.ts'

/** Nobody decides about a record that is gone, and nothing waits for a person who has left. */
export function tidyProcesses(platform: Platform): void {
  const { db } = platform
  db.transaction(() => {
    const lost = db.all<{ id: string }>(
      `SELECT id FROM processRuns WHERE status IN ('PENDING', 'FILLING')
       AND (
         NOT EXISTS (SELECT * FROM records WHERE records.id = recordId)
         OR EXISTS (SELECT * FROM applications WHERE applications.id = applicationId AND recycledAt IS NOT NULL)
       )`,
    )
    for (const { id } of lost) abortRun(platform, readRun(db, id)!)

    const orphaned = db.all<{ id: string }>(
      `SELECT processTasks.id FROM processTasks JOIN processRuns ON processRuns.id = runId
       WHERE processTasks.status IN ('PENDING', 'FILLING') AND NOT EXISTS (
         SELECT * FROM memberships WHERE memberships.organizationId = processRuns.organizationId
         AND memberships.userId = processTasks.userId AND memberStatus = 'ACTIVE'
       )`,
    )
    for (const { id } of orphaned) {
      const task = readTask(db, id)!
      // One of them may have let the step go on without the others.
      if (!isOpen(task)) continue
      const run = readRun(db, task.runId)!
      const caretaker = findCaretaker(db, run.applicationId)
      if (caretaker) handOn(platform, run, task, caretaker)
    }
  })
}
