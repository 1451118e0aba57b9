import type { Database } from '../base/database.ts'

/**
 * Who answers for something in an application: the one who began it. Once they have left, the application's owner, and then
 * the organization's.
 */
export function findCaretaker(db: Database, applicationId: string, begunBy = ''): string | undefined {
  return db.get<{ userId: string }>(
    `SELECT userId FROM memberships JOIN applications ON teamId = organizationId
     WHERE applications.id = ? AND memberStatus = 'ACTIVE' AND memberType = 'PERMANENT'
     ORDER BY userId = ? DESC, userId = ownerBy DESC, privilege = 'OWNER' DESC
     LIMIT 1`,
    [applicationId, begunBy],
  )?.userId
}
