/*
 * Decides which applications a user sees and what they may do there. One SELECT joins the
 * applications with the user's active memberships, and the functions that read add their own
 * condition to it. The finders build on each other: readApplication gives undefined,
 * findApplication turns that into a 404, and findOwnApplication adds a 403 for those who can see
 * the application but not run it. Rows leave only through toApplication, which works out the
 * permissions for this user.
 */
import type { Application, ApplicationPermission } from '../../src/api/types/applications.ts'
import type { MemberType, Privilege } from '../../src/api/types/organizations.ts'
import type { PageResult } from '../../src/api/types/replies.ts'
import { isAdministrator } from '../access/memberships.ts'
import type { Database } from '../base/database.ts'
import type { Paging } from '../base/paging.ts'
import { Refusal } from '../base/refusal.ts'

/**
 * One joined row, flat where Application nests: the owner and the last editor come as an id and a
 * name side by side.
 */
type Row = Omit<Application, 'ownerBy' | 'lastModifiedBy' | 'newFlag' | 'applicationPermission'> & {
  groupId: string | null
  ownerBy: string
  ownerName: string
  lastModifiedBy: string
  editorName: string
  /**
   * Null when the LEFT JOIN found no visit of this user.
   */
  openedAt: number | null
  memberType: MemberType
  privilege: Privilege['type']
  /**
   * 1 or 0, since SQLite has no booleans of its own.
   */
  hasRole: number
}

/**
 * What a user may open: every application of their organizations, and as an external collaborator those they were
 * let into. Every query for applications starts here.
 */
const visibleTo = `
  SELECT applications.*, owners.nickname AS ownerName, editors.nickname AS editorName, openedAt, memberType, privilege, EXISTS (
    SELECT * FROM roles JOIN roleMembers ON roleId = roles.id
    WHERE applicationId = applications.id AND roleMembers.userId = memberships.userId
  ) AS hasRole
  FROM applications
  JOIN memberships ON organizationId = teamId AND memberStatus = 'ACTIVE'
  JOIN users AS owners ON owners.id = ownerBy
  JOIN users AS editors ON editors.id = lastModifiedBy
  LEFT JOIN openedApplications AS opened
    ON opened.applicationId = applications.id AND opened.userId = memberships.userId
  WHERE memberships.userId = ? AND recycledAt IS NULL AND (
    memberType = 'PERMANENT' OR applications.id IN (
      SELECT applicationId FROM collaborations WHERE collaborations.userId = memberships.userId
    )
  )`

/**
 * `filter` goes into the SQL as it stands, so it has to be fixed text with a `?` for each outside
 * value. It follows an AND and may end in ORDER BY. An OR in it needs brackets, or it would reach
 * past the conditions on visibility. `values` fill the placeholders after the first, which is the
 * user's id.
 */
export function listApplications(
  db: Database,
  userId: string,
  filter: string,
  values: string[],
  paging: Paging,
): PageResult<Application> {
  const { records, total } = db.page<Row>(`${visibleTo} AND ${filter}`, [userId, ...values], paging)
  return { records: records.map((row) => toApplication(row, userId)), total }
}

/** Undefined when it is out of the user's reach. */
export function readApplication(db: Database, userId: string, id: string): Application | undefined {
  const row = db.get<Row>(`${visibleTo} AND applications.id = ?`, [userId, id])
  return row && toApplication(row, userId)
}

/** An application that the caller names. */
export function findApplication(db: Database, userId: string, id: string): Application {
  const application = readApplication(db, userId, id)
  // Unknown, recycled and invisible applications get the same answer, so it doesn't tell a
  // stranger that one exists.
  if (!application) throw new Refusal(404, 'notFound')
  return application
}

/** For changes of the application itself. */
export function findOwnApplication(db: Database, userId: string, id: string): Application {
  const application = findApplication(db, userId, id)
  if (!application.applicationPermission.adminFlag) throw new Refusal(403, 'notAllowed')
  return application
}

function toApplication(row: Row, userId: string): Application {
  // Fields are picked by name. Spreading the row would also send what the query needs only for
  // itself, such as `privilege` and `memberType`.
  const { id, teamId, name, description, icon, iconColor, status, lastModifiedAt } = row
  return {
    id,
    teamId,
    name,
    description,
    icon,
    iconColor,
    status,
    ownerBy: { id: row.ownerBy, nickname: row.ownerName },
    lastModifiedBy: { id: row.lastModifiedBy, nickname: row.editorName },
    lastModifiedAt,
    // New to this user: its description is shown at the first visit.
    newFlag: row.openedAt === null,
    applicationPermission: permissionOf(row, userId),
  }
}

/** The organization's administrators run its applications, beside the one who made it. */
function permissionOf(row: Row, userId: string): ApplicationPermission {
  const ownerFlag = row.ownerBy === userId
  const systemFlag = isAdministrator({ type: row.privilege })
  // The first match decides roleType: an owner who is also an administrator gets 'OWNER', with
  // systemFlag still true. 'CUSTOM' says that the user holds at least one role in the application.
  // It doesn't set adminFlag, so findOwnApplication refuses such a user.
  return {
    ownerFlag,
    adminFlag: ownerFlag || systemFlag,
    systemFlag,
    roleType: ownerFlag ? 'OWNER' : systemFlag ? 'ADMIN' : row.hasRole ? 'CUSTOM' : 'MEMBER',
  }
}
