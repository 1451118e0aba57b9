/*
 * Lets signed-in users see the invitations meant for them, accept one by its code, or ask to join
 * a team and take that request back. The listing, the single view, the notices and the acceptance
 * share one query for open invitations, to which each adds its own conditions. Accepting turns an
 * invitation into an active permanent membership, while asking writes a pending one. Both kinds
 * are rows of the memberships table, so an existing row decides what happens next.
 */
import { Hono } from 'hono'
import type { MemberInvitation } from '../../src/api/types/organizations.ts'
import type { SignedIn } from '../access/caller.ts'
import { findMembership } from '../access/memberships.ts'
import type { Database } from '../base/database.ts'
import { readJson } from '../base/fields.ts'
import { readPaging } from '../base/paging.ts'
import { Refusal } from '../base/refusal.ts'
import { done, reply } from '../base/reply.ts'
import { tellOfInvitation, tellOfJoining, tellOfRequestToJoin } from '../messages/notices.ts'
import type { Platform } from '../platform.ts'
import { hasAutomaticName, openAccount, phoneOf } from '../users/accounts.ts'

/**
 * A row of the query below. The nickname is what the inviter typed for the invited person, while
 * inviter is the inviter's own nickname. Both id lists are JSON arrays kept as text.
 */
interface InvitationRow {
  id: string
  organizationId: string
  organizationName: string
  code: string
  inviterId: string
  inviter: string
  nickname: string
  jobNumber: string
  jobIds: string
  departmentIds: string
}

/**
 * Invitations name a phone number or an e-mail address, since they may be older than the account. Those to the user's own
 * teams are left out.
 */
const pendingInvitations = `
  SELECT invitations.id, organizationId, organizations.name AS organizationName, code,
    inviterId, users.nickname AS inviter, invitations.nickname, jobNumber, jobIds, departmentIds
  FROM invitations
  JOIN organizations ON organizations.id = organizationId
  JOIN users ON users.id = inviterId
  WHERE accepted = 0 AND (
    (invitations.phone <> '' AND invitations.phone = ?) OR
    (invitations.email <> '' AND invitations.email = ? COLLATE NOCASE)
  ) AND organizationId NOT IN (
    SELECT organizationId FROM memberships
    WHERE userId = ? AND memberStatus = 'ACTIVE' AND memberType = 'PERMANENT'
  )`

/**
 * The values come in the order of the three placeholders in pendingInvitations. Parameters of
 * conditions appended to that query must follow them.
 */
function whoIs(db: Database, userId: string): [phone: string, email: string, id: string] {
  const user = openAccount(db, userId)
  return [phoneOf(user), user.email, userId]
}

/** Sends a message for each open invitation that none has named yet. */
export function tellOfInvitations(platform: Platform, userId: string): void {
  const { db } = platform
  // An invitation counts as told when its id occurs somewhere in the data of one of the user's
  // messages. Calling this again is therefore harmless as long as the notices carry that id.
  const untold = db.all<InvitationRow>(
    `${pendingInvitations}
     AND NOT EXISTS (SELECT id FROM messages WHERE userId = ? AND instr(data, invitations.id))`,
    [...whoIs(db, userId), userId],
  )
  for (const { id: invitationId, inviterId: person, organizationId } of untold) {
    tellOfInvitation(platform, { to: userId, person, organizationId, invitationId })
  }
}

/** How people come into an organization: invited, or by asking with its code. */
export function joiningRoutes(platform: Platform) {
  const { db, now } = platform
  const routes = new Hono<SignedIn>()

  routes.get('/member_invites', (c) => {
    const { records, total } = db.page<InvitationRow>(
      `${pendingInvitations} ORDER BY invitations.createdAt DESC`,
      whoIs(db, c.var.userId),
      readPaging(c),
    )
    return reply(c, { records: records.map(toInvitation), total })
  })

  routes.get('/member_invites/:id', (c) => {
    const row = db.get<InvitationRow>(`${pendingInvitations} AND invitations.id = ?`, [
      ...whoIs(db, c.var.userId),
      c.req.param('id'),
    ])
    // The same answer covers an unknown id, an invitation to somebody else, one already accepted,
    // and one to a team the user has joined since.
    if (!row) throw new Refusal(404, 'notInvited')
    return reply(c, toInvitation(row))
  })

  // Tells a repeated consent from a code that was never offered. Pending requests and outside
  // helpers don't count, which matches the memberships that pendingInvitations leaves out.
  function isMemberOf(userId: string, code: string): boolean {
    const own = `SELECT userId FROM memberships JOIN organizations ON id = organizationId
      WHERE userId = ? AND code = ? AND memberStatus = 'ACTIVE' AND memberType = 'PERMANENT'`
    return db.count(own, [userId, code]) > 0
  }

  routes.post('/employees/agree_invitation', async (c) => {
    const fields = await readJson(c)
    const { userId } = c.var
    const code = fields.required('code')
    const invitations = db.all<InvitationRow>(
      `${pendingInvitations} AND code = ? ORDER BY invitations.createdAt DESC`,
      [...whoIs(db, userId), code],
    )
    // Several people may have invited the same user to one team. The newest invitation supplies
    // job number, jobs, departments and nickname; the older ones are merely closed below.
    const [invitation] = invitations
    // The same consent again, after a lost answer.
    if (!invitation && isMemberOf(userId, code)) return done(c)
    if (!invitation) throw new Refusal(400, 'notInvited')
    const { organizationId, jobNumber, jobIds, departmentIds } = invitation
    // Membership, departments, invitations and nickname change together. A failure halfway would
    // otherwise leave, say, a member whose invitation is still open.
    db.transaction(() => {
      // A row may exist already from a request to join or from helping from outside. It is raised
      // to an active permanent membership and takes over the job data of the invitation, while
      // columns not named here, such as the privilege, keep their values.
      db.run(
        `INSERT INTO memberships (organizationId, userId, jobNumber, jobIds, lastModifiedAt) VALUES (?, ?, ?, ?, ?)
         ON CONFLICT DO UPDATE SET memberType = 'PERMANENT', memberStatus = 'ACTIVE',
           jobNumber = excluded.jobNumber, jobIds = excluded.jobIds, lastModifiedAt = excluded.lastModifiedAt`,
        [organizationId, userId, jobNumber, jobIds, now().toISOString()],
      )
      // Departments are only added: those the user is already in stay, and a repeated pair is
      // ignored.
      for (const departmentId of JSON.parse(departmentIds) as string[]) {
        db.run('INSERT OR IGNORE INTO departmentMembers (departmentId, userId) VALUES (?, ?)', [
          departmentId,
          userId,
        ])
      }
      // Older invitations are closed too. Left open, they would be hidden only while the
      // membership lasts and would show up again after it ended. Their messages are marked as read
      // as well.
      for (const { id } of invitations) {
        db.update('invitations', id, { accepted: 1 })
        db.run('UPDATE messages SET readFlag = 1 WHERE userId = ? AND instr(data, ?)', [userId, id])
      }
      const user = openAccount(db, userId)
      // A blank name in the request falls back to the one in the account.
      const chosen = fields.text('nickName', 50).trim() || user.nickname
      // The name that the inviter typed is better than one made of an address.
      const isNameless = chosen === user.nickname && hasAutomaticName(user)
      // For an account with an automatic name, a blank request and an invitation for 'Li' give
      // 'Li'. If the user typed 'Lee', or the invitation has no nickname, chosen is stored
      // instead.
      db.update('users', userId, { nickname: (isNameless && invitation.nickname) || chosen })
      tellOfJoining(platform, { to: invitation.inviterId, person: userId, organizationId })
    })
    return done(c)
  })

  routes.post('/employees/apply_join', async (c) => {
    // Typing 'ab12' looks for 'AB12', so the case of the input doesn't matter.
    const code = (await readJson(c)).required('code').toUpperCase()
    const organization = db.get<{ id: string }>('SELECT id FROM organizations WHERE code = ?', [code])
    if (!organization) throw new Refusal(400, 'noSuchTeam')
    const { id: userId } = openAccount(db, c.var.userId)
    // Any existing membership is left untouched, whatever its status, so asking can't turn an
    // active member back into a pending one. The result is then falsy and leads to the refusal
    // below.
    const added = db.run(
      `INSERT INTO memberships (organizationId, userId, memberStatus, lastModifiedAt) VALUES (?, ?, 'PENDING', ?)
       ON CONFLICT DO NOTHING`,
      [organization.id, userId, now().toISOString()],
    )
    if (!added) {
      // Their work goes on meanwhile, and the team isn't listed among theirs.
      const isHelper = findMembership(db, userId, organization.id)?.memberType === 'OUTSOURCING'
      throw new Refusal(400, isHelper ? 'helpsFromOutside' : 'alreadyMember')
    }
    tellOfRequestToJoin(platform, { person: userId, organizationId: organization.id })
    return done(c)
  })

  /** Only a request that still waits can be taken back. */
  routes.post('/employees/remove_join', async (c) => {
    const organizationId = (await readJson(c)).required('id')
    // Without the condition on the status, this route would also delete an active membership.
    const removed = db.run(
      `DELETE FROM memberships WHERE organizationId = ? AND userId = ? AND memberStatus = 'PENDING'`,
      [organizationId, c.var.userId],
    )
    if (!removed) throw new Refusal(404, 'notFound')
    return done(c)
  })

  return routes
}

/**
 * In the answer, teamId is an object with the team's id, name and code, and inviteAccountId holds
 * just the inviter's nickname.
 */
const toInvitation = ({
  id,
  organizationId,
  organizationName,
  code,
  inviter,
}: InvitationRow): MemberInvitation => ({
  id,
  teamId: { id: organizationId, name: organizationName, code },
  inviteAccountId: { nickname: inviter },
})
