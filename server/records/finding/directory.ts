import type { Context } from 'hono'
import type { DepartmentValue, MemberValue } from '../../../src/core/fields/types.ts'
import type { Database } from '../../base/database.ts'
import { pictureSizes } from '../../site/attachments.ts'

/** Finds by id, and remembers. */
interface Finder<Found> {
  get(id: string): Found | undefined
}

/** An organization's people and departments, as records show them. Records name few of many, so each is read when it is met. */
export interface Directory {
  members: Finder<MemberValue>
  departments: Finder<DepartmentValue>
}

export function openDirectory(c: Context, db: Database, organizationId: string): Directory {
  return {
    members: createFinder((id) => {
      const member = db.get<{ nickname: string; avatar: string | null }>(
        'SELECT nickname, avatar FROM memberships JOIN users ON id = userId WHERE userId = ? AND organizationId = ?',
        [id, organizationId],
      )
      if (!member) return undefined
      const avatars = (pictureSizes(c, member.avatar) ?? null) as MemberValue['avatars']
      return { id, nickname: member.nickname, avatars }
    }),
    departments: createFinder((id) =>
      db.get<DepartmentValue>('SELECT id, name FROM departments WHERE id = ? AND organizationId = ?', [
        id,
        organizationId,
      ]),
    ),
  }
}

function createFinder<Found>(find: (id: string) => Found | undefined): Finder<Found> {
  const known = new Map<string, Found | undefined>()
  return {
    get(id) {
      if (!known.has(id)) known.set(id, find(id))
      return known.get(id)
    },
  }
}
