/*
 * Keeps the applications that a user has starred, as pairs of user and application. The list is
 * read through listApplications, so a star on an application that was recycled or has gone out of
 * reach stays stored but isn't shown.
 */
import { Hono } from 'hono'
import { callerAsMember, type SignedIn } from '../access/caller.ts'
import { organizationsAtHand } from '../access/memberships.ts'
import { readJson } from '../base/fields.ts'
import { readPaging } from '../base/paging.ts'
import { done, reply } from '../base/reply.ts'
import type { Platform } from '../platform.ts'
import { findApplication, listApplications } from './visible.ts'

export function starRoutes({ db }: Platform) {
  const routes = new Hono<SignedIn>()

  routes.get('/star_applications', (c) => {
    const { userId, organizationId } = callerAsMember(c)
    // One JSON array as a single value, since the number of organizations varies. json_each
    // unfolds it in the query.
    const teams = JSON.stringify(organizationsAtHand(db, userId, organizationId))
    const filter = `teamId IN (SELECT value FROM json_each(?))
      AND applications.id IN (SELECT applicationId FROM starredApplications WHERE userId = ?)
      ORDER BY applications.rowid`
    return reply(c, listApplications(db, userId, filter, [teams, userId], readPaging(c)).records)
  })

  routes.post('/star_applications', async (c) => {
    const { userId } = c.var
    // Refuses with 404 what the user can't see, before a star is stored.
    const { id } = findApplication(db, userId, (await readJson(c)).required('applicationId'))
    db.run('INSERT OR IGNORE INTO starredApplications (userId, applicationId) VALUES (?, ?)', [userId, id])
    return done(c)
  })

  routes.delete('/star_applications/:id', (c) => {
    // The application isn't looked up, so a star can go even when its application is out of reach,
    // and removing it twice succeeds.
    db.run('DELETE FROM starredApplications WHERE userId = ? AND applicationId = ?', [
      c.var.userId,
      c.req.param('id'),
    ])
    return done(c)
  })

  return routes
}
