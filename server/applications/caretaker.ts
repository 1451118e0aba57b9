import type { Database } from '../base/database.ts'

/** Who answers for an application: its owner, or once they have left, the organization's. */
export function findCaretaker(db: Database, applicationId: string): string | undefined {
  return db.get<{ userId: string }>(
    `SELECT userId FROM memberships JOIN applications ON teamId = organizationId
     WHERE applications.id = ? AND memberStatus = 'ACTIVE' AND memberType = 'PERMANENT'
     ORDER BY userId = ownerBy DESC, privilege = 'OWNER' DESC
     LIMIT 1`,
    [applicationId],
  )?.userId
}
