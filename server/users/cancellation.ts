import { Hono } from 'hono'
import type { CancellationCheck } from '../../src/api/types/users.ts'
import type { SignedIn } from '../access/caller.ts'
import { closeSessions } from '../access/sessions.ts'
import type { Database } from '../base/database.ts'
import { Refusal } from '../base/refusal.ts'
import { done, reply } from '../base/reply.ts'
import type { Platform } from '../platform.ts'

/** What others read where the person's name stood. */
const nameAfterwards = 'user logged out'

export const countOwnTeams = (db: Database, userId: string) =>
  db.count(`SELECT organizationId FROM memberships WHERE userId = ? AND privilege = 'OWNER'`, [userId])

export function cancellationRoutes(platform: Platform) {
  const { db } = platform
  const routes = new Hono<SignedIn>()

  routes.post('/users/cancellation_check', (c) => {
    const teamCounts = countOwnTeams(db, c.var.userId)
    return reply<CancellationCheck>(c, { enable: teamCounts === 0, teamCounts })
  })

  /** Follows the cancellation of the account, which asked for a one-time code and left nothing to be done. */
  routes.post('/users/cancellation', (c) => {
    const { userId } = c.var
    if (!db.count('SELECT id FROM users WHERE id = ? AND cancelledAt IS NOT NULL', [userId])) {
      throw new Refusal(403, 'notAllowed')
    }
    closeSessions(platform, userId)
    return done(c)
  })

  return routes
}

export function leaveOrganizations({ db }: Platform, userId: string): void {
  for (const table of ['memberships', 'departmentMembers', 'collaborations', 'pushClients']) {
    db.run(`DELETE FROM ${table} WHERE userId = ?`, [userId])
  }
  db.update('users', userId, { nickname: nameAfterwards, avatar: null })
}
