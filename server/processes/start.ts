import { findMembership } from '../access/memberships.ts'
import type { Draft } from '../records/saving/draft.ts'
import type { RecordDesk } from '../records/desk.ts'
import { Catalogue } from '../worksheets/catalogue.ts'
import { startRun } from './engine.ts'
import { listProcesses, renameRuns } from './store.ts'

/** Sends a new or changed record on its way. It goes through a process once at a time. */
export function startProcesses(
  { platform, catalogue, organizationId }: RecordDesk,
  { worksheet, record, before }: Draft,
): void {
  const { db } = platform
  // A form that a visitor fills in belongs to the organization. Nobody there has asked for anything.
  const applicantId = catalogue.author || null
  const isInside = !applicantId || findMembership(db, applicantId, organizationId)
  const event = before ? 'UPDATE' : 'CREATE'
  if (before) renameRuns(db, record.id, before.title, record.title)

  for (const process of listProcesses(db, worksheet.id)) {
    if (!process.triggerType.includes(event) || !isInside) continue
    const isOnItsWay = db.count(
      `SELECT id FROM processRuns WHERE processId = ? AND recordId = ? AND status IN ('PENDING', 'FILLING')`,
      [process.id, record.id],
    )
    if (isOnItsWay) continue
    const { applicationId } = worksheet
    startRun(platform, process, {
      organizationId,
      applicationId,
      recordId: record.id,
      applicantId,
      detail: applicantId ? Catalogue.toRead(db, applicantId).titleOf(worksheet, record) : '',
    })
  }
}
