import { memoize } from 'es-toolkit'
import type { Context } from 'hono'
import type { DepartmentValue, MemberValue } from '../../../src/core/fields/types.ts'
import type { Database } from '../../base/database.ts'
import { pictureSizes } from '../../site/attachments.ts'

/**
 * The people and departments that records name, also those who have left since. Records name few of many, so each is read
 * when it is met.
 */
export interface Directory {
  findPerson(id: string): MemberValue | undefined
  findDepartment(id: string): DepartmentValue | undefined
}

export function openDirectory(c: Context, db: Database, organizationId: string): Directory {
  return {
    findPerson: memoize((id) => {
      const person = db.get<{ nickname: string; avatar: string | null }>(
        'SELECT nickname, avatar FROM users WHERE id = ?',
        [id],
      )
      if (!person) return undefined
      const avatars = (pictureSizes(c, person.avatar) ?? null) as MemberValue['avatars']
      return { id, nickname: person.nickname, avatars }
    }),
    findDepartment: memoize((id) =>
      db.get<DepartmentValue>('SELECT id, name FROM departments WHERE id = ? AND organizationId = ?', [
        id,
        organizationId,
      ]),
    ),
  }
}
