/*
 * Loads everyone in one organization and its departments, with a single query for each, and
 * returns both as maps. Finding a name by id then takes no further query, at the price of reading
 * the whole organization first.
 */
import type { Context } from 'hono'
import type { DepartmentValue, MemberValue } from '../../src/core/fields/types.ts'
import type { Database } from '../base/database.ts'
import { pictureSizes } from '../site/attachments.ts'

/** An organization's people and departments by id, as records show them. */
export interface Directory {
  members: ReadonlyMap<string, MemberValue>
  departments: ReadonlyMap<string, DepartmentValue>
}

export function readDirectory(c: Context, db: Database, organizationId: string): Directory {
  // The join starts from memberships, so somebody without one in this organization is missing from
  // the map, even if records still name them.
  const members = db.all<{ id: string; nickname: string; avatar: string | null }>(
    'SELECT id, nickname, avatar FROM memberships JOIN users ON id = userId WHERE organizationId = ?',
    [organizationId],
  )
  const departments = db.all<DepartmentValue>('SELECT id, name FROM departments WHERE organizationId = ?', [
    organizationId,
  ])
  return {
    members: new Map(
      members.map(({ id, nickname, avatar }) => [
        id,
        { id, nickname, avatars: (pictureSizes(c, avatar) ?? null) as MemberValue['avatars'] },
      ]),
    ),
    departments: new Map(departments.map((department) => [department.id, department])),
  }
}
