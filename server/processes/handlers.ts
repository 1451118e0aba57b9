import { findMembership } from '../access/memberships.ts'
import type { Database } from '../base/database.ts'
import { openTable } from '../records/table.ts'
import type { Step } from './definition.ts'
import type { Run } from './store.ts'

/** Who deals with a step. A decision that nobody is there to make falls to whoever runs the application. */
export function findHandlers(db: Database, run: Run, step: Step): string[] {
  const { members = [], memberFields = [], type } = step
  const fields = openTable(db, run.worksheetId).byId.get(run.recordId)?.fields ?? {}
  const named = [...members, ...memberFields.flatMap((id) => (fields[id] ?? []) as string[])]
  const present = [...new Set(named)].filter((userId) => findMembership(db, userId, run.organizationId))
  return present.length || type === 'NOTIFY' ? present : findCaretaker(db, run)
}

/** The application's owner; without one, the organization's. */
export function findCaretaker(db: Database, { organizationId, applicationId }: Run): string[] {
  return db
    .all<{ userId: string }>(
      `SELECT userId FROM memberships
       WHERE organizationId = ? AND memberStatus = 'ACTIVE' AND memberType = 'PERMANENT'
       ORDER BY userId = (SELECT ownerBy FROM applications WHERE id = ?) DESC, privilege = 'OWNER' DESC
       LIMIT 1`,
      [organizationId, applicationId],
    )
    .map(({ userId }) => userId)
}
