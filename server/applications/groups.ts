/*
 * Lists, creates, renames and deletes the groups that an organization sorts its applications into.
 * Reading goes through one SELECT that is tied to the organization, and toGroup turns its rows
 * into the shape of the API. Renaming and deleting look the group up in the caller's organization
 * first, so an id from elsewhere gets the same 404 as one that doesn't exist. The changes ask
 * callerWith for an operation code, while the list is open to each member and is narrowed for
 * those who aren't permanent.
 */
import { Hono, type Context } from 'hono'
import type { ApplicationGroup } from '../../src/api/types/applications.ts'
import { operationCodes } from '../../src/core/operationCodes.ts'
import { callerAsMember, callerWith, type SignedIn } from '../access/caller.ts'
import { readJson } from '../base/fields.ts'
import { newId } from '../base/ids.ts'
import { readPaging, takePage } from '../base/paging.ts'
import { createOnce } from '../access/once.ts'
import { Refusal } from '../base/refusal.ts'
import { done, reply } from '../base/reply.ts'
import type { Platform } from '../platform.ts'
import { readApplication } from './visible.ts'

interface Row {
  id: string
  name: string
  /**
   * A JSON array as text, the way SQLite's json_group_array builds it. toGroup parses it.
   */
  applicationIds: string
}

/**
 * Ends inside its WHERE clause, so that a caller can add `AND id = ?` or an ORDER BY. The
 * organization's id is the first value. A group without applications yields '[]' and not NULL,
 * which keeps JSON.parse working.
 */
const groups = `
  SELECT id, name, (
    SELECT json_group_array(applications.id) FROM applications WHERE groupId = applicationGroups.id AND recycledAt IS NULL
  ) AS applicationIds
  FROM applicationGroups WHERE organizationId = ?`

const longestName = 30

export function groupRoutes({ db }: Platform) {
  const routes = new Hono<SignedIn>()

  routes.get('/application_groups', (c) => {
    const { organizationId, userId, memberType } = callerAsMember(c)
    const all = db.all<Row>(`${groups} ORDER BY rowid`, [organizationId]).map(toGroup)
    // Filtered before the page is cut: a page cut first could come out short or empty for people
    // from outside.
    const found =
      memberType === 'PERMANENT' ? all : all.filter(({ applicationIds }) => helpsWith(userId, applicationIds))
    return reply(c, takePage(found, readPaging(c)))
  })

  /** People from outside see only groups with an application that is open to them. */
  const helpsWith = (userId: string, applicationIds: string[]) =>
    applicationIds.some((id) => readApplication(db, userId, id))

  routes.post('/application_groups', async (c) => {
    const { organizationId } = callerWith(c, operationCodes.createGroup)
    const name = (await readJson(c)).required('name', longestName)
    // The name is checked inside the callback. Where createOnce answers a repeated request with
    // the earlier id, a check outside would find the name taken by the very group that the first
    // try made.
    const id = createOnce(c, db, () => {
      demandFreeName(organizationId, name)
      const id = newId()
      db.insert('applicationGroups', { id, organizationId, name })
      return id
    })
    return reply(c, findGroup(organizationId, id))
  })

  routes.put('/application_groups/:id', async (c) => {
    const { organizationId, id } = ownGroup(c, operationCodes.renameGroup)
    const name = (await readJson(c)).required('name', longestName)
    // The group's own id is left out of the check, so saving an unchanged name is no conflict.
    demandFreeName(organizationId, name, id)
    db.update('applicationGroups', id, { name })
    return done(c)
  })

  /** Its applications stay, without a group. */
  routes.delete('/application_groups/:id', (c) => {
    const { id } = ownGroup(c, operationCodes.deleteGroup)
    db.run('DELETE FROM applicationGroups WHERE id = ?', [id])
    return done(c)
  })

  function ownGroup(c: Context<SignedIn>, codes: string[]): { organizationId: string; id: string } {
    const { organizationId } = callerWith(c, codes)
    return { organizationId, id: findGroup(organizationId, c.req.param('id') ?? '').id }
  }

  function findGroup(organizationId: string, id: string): ApplicationGroup {
    const row = db.get<Row>(`${groups} AND id = ?`, [organizationId, id])
    if (!row) throw new Refusal(404, 'notFound')
    return toGroup(row)
  }

  // Names are unique within one organization only. Two organizations may both have a group of the
  // same name.
  function demandFreeName(organizationId: string, name: string, except = ''): void {
    const others = 'SELECT id FROM applicationGroups WHERE organizationId = ? AND name = ? AND id <> ?'
    if (db.count(others, [organizationId, name, except]))
      throw new Refusal(400, 'nameTaken', { field: 'name' })
  }

  return routes
}

/**
 * The ids go out in two forms: '["a","b"]' becomes applicationIds ['a', 'b'] and applications [{
 * id: 'a' }, { id: 'b' }].
 */
function toGroup({ applicationIds, ...row }: Row): ApplicationGroup {
  const ids = JSON.parse(applicationIds) as string[]
  return { ...row, type: 'USER', applicationIds: ids, applications: ids.map((id) => ({ id })) }
}
