/*
 * Tells whether an account may be cancelled, and clears up after one that was. The check counts
 * the teams that the person owns; the second route ends the sessions once the account is marked as
 * cancelled. leaveOrganizations removes the person from the tables that tie them to others and
 * replaces their name, but keeps the row itself.
 */
import { Hono } from 'hono'
import type { CancellationCheck } from '../../src/api/types/users.ts'
import type { AppLocale } from '../../src/core/context.ts'
import type { SignedIn } from '../access/caller.ts'
import { closeSessions } from '../access/sessions.ts'
import type { Database } from '../base/database.ts'
import { toLanguage } from '../base/language.ts'
import { Refusal } from '../base/refusal.ts'
import { done, reply } from '../base/reply.ts'
import type { Platform } from '../platform.ts'
import type { User } from './accounts.ts'

/** What others read where the person's name stood, as they were told before they left. */
const nameAfterwards: Record<AppLocale, string> = {
  'en-us': 'user logged out',
  id: 'user logged out',
  'zh-hk': '用戶已註銷',
  'zh-cn': '用户已注销',
}

export const countOwnTeams = (db: Database, userId: string) =>
  db.count(`SELECT organizationId FROM memberships WHERE userId = ? AND privilege = 'OWNER'`, [userId])

export function cancellationRoutes(platform: Platform) {
  const { db } = platform
  const routes = new Hono<SignedIn>()

  routes.post('/users/cancellation_check', (c) => {
    const teamCounts = countOwnTeams(db, c.var.userId)
    // Owning a single team is enough to stand in the way; the count tells the client how many
    // there are.
    return reply<CancellationCheck>(c, { enable: teamCounts === 0, teamCounts })
  })

  /** Follows the cancellation of the account, which asked for a one-time code and left nothing to be done. */
  routes.post('/users/cancellation', (c) => {
    const { userId } = c.var
    // The mark is set elsewhere. Without it this route would sign people out of an account that
    // lives on.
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
  // Reads the row directly, because findUser would miss an account that is already marked as
  // cancelled.
  const user = db.get<Pick<User, 'languageType'>>('SELECT languageType FROM users WHERE id = ?', [userId])
  const language = toLanguage(user?.languageType ?? '') ?? 'en-us'
  db.update('users', userId, { nickname: nameAfterwards[language], avatar: null })
}
