/*
 * Serves the department tree of the caller's organization and adds departments to it. Both routes
 * get the organization from the caller helpers, not from a field of the body, and adding one asks
 * for the addDepartment operation.
 */
import { Hono } from 'hono'
import { operationCodes } from '../../src/core/operationCodes.ts'
import { callerAsMember, callerWith, type SignedIn } from '../access/caller.ts'
import { departmentTree } from '../access/departments.ts'
import { readJson } from '../base/fields.ts'
import { newId } from '../base/ids.ts'
import { createOnce } from '../access/once.ts'
import { Refusal } from '../base/refusal.ts'
import { done, reply } from '../base/reply.ts'
import type { Platform } from '../platform.ts'

export function departmentRoutes({ db }: Platform) {
  const routes = new Hono<SignedIn>()

  routes.get('/departments/tree', (c) => reply(c, [departmentTree(db, callerAsMember(c).organizationId)]))

  routes.post('/departments', async (c) => {
    const { organizationId } = callerWith(c, operationCodes.addDepartment)
    const fields = await readJson(c)
    const name = fields.required('name', 30)
    const parent = fields.text('parentId')
    // The organization's own id may be sent as the parent and means the top level, stored as null
    // just like a missing parent.
    const parentId = parent && parent !== organizationId ? parent : null
    // The organization is part of the lookup, so a parent from another team is refused like one
    // that doesn't exist.
    if (
      parentId &&
      !db.count('SELECT id FROM departments WHERE id = ? AND organizationId = ?', [parentId, organizationId])
    ) {
      throw new Refusal(400, 'invalidValue', { field: 'parentId' })
    }
    createOnce(c, db, () => {
      const id = newId()
      db.insert('departments', { id, organizationId, parentId, name })
      return id
    })
    return done(c)
  })

  return routes
}
