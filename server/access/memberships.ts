import type { MemberStatus, MemberType, Privilege } from '../../src/api/types/organizations.ts'
import type { Database } from '../base/database.ts'

export interface Membership {
  organizationId: string
  userId: string
  memberType: MemberType
  memberStatus: MemberStatus
  privilege: Privilege
}

type MembershipRow = Omit<Membership, 'privilege'> & { privilege: Privilege['type']; operationCodes: string }

/** Only an active membership opens an organization. */
export function findMembership(db: Database, userId: string, organizationId: string): Membership | undefined {
  const row = db.get<MembershipRow>(
    `SELECT * FROM memberships WHERE userId = ? AND organizationId = ? AND memberStatus = 'ACTIVE'`,
    [userId, organizationId],
  )
  return row && { ...row, privilege: toPrivilege(row.privilege, row.operationCodes) }
}

/** Whether somebody belongs to any organization. */
export const isMember = (db: Database, userId: string) =>
  db.count(`SELECT userId FROM memberships WHERE userId = ? AND memberStatus = 'ACTIVE'`, [userId]) > 0

/**
 * The organizations whose tasks, messages and the like a user finds together: the current one, and all that they help from
 * outside, since they can't switch to these.
 */
export function organizationsAtHand(db: Database, userId: string, current = ''): string[] {
  const helped = db.all<{ organizationId: string }>(
    `SELECT organizationId FROM memberships
     WHERE userId = ? AND memberType = 'OUTSOURCING' AND memberStatus = 'ACTIVE'`,
    [userId],
  )
  return [current, ...helped.map(({ organizationId }) => organizationId)]
}

export function toPrivilege(type: Privilege['type'], operationCodes: string): Privilege {
  return { type, operationCodes: JSON.parse(operationCodes) as string[] }
}

export const isAdministrator = ({ type }: Pick<Privilege, 'type'>) => type === 'OWNER' || type === 'MANAGER'

/** Owners and managers may do everything, others what one of their operation codes grants. */
export const isGranted = (privilege: Privilege, codes: string[]) =>
  isAdministrator(privilege) || privilege.operationCodes.some((code) => codes.includes(code))
