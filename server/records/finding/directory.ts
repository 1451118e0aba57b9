import { memoize } from 'es-toolkit'
import type { Context } from 'hono'
import type { DepartmentValue, MemberValue } from '../../../src/core/fields/types.ts'
import type { Database } from '../../base/database.ts'
import { pictureSizes } from '../../site/attachments.ts'

/** An organization's people and departments, as records show them. Records name few of many, so each is read when it is met. */
export interface Directory {
  findMember(id: string): MemberValue | undefined
  findDepartment(id: string): DepartmentValue | undefined
}

export function openDirectory(c: Context, db: Database, organizationId: string): Directory {
  return {
    findMember: memoize((id) => {
      const member = db.get<{ nickname: string; avatar: string | null }>(
        'SELECT nickname, avatar FROM memberships JOIN users ON id = userId WHERE userId = ? AND organizationId = ?',
        [id, organizationId],
      )
      if (!member) return undefined
      const avatars = (pictureSizes(c, member.avatar) ?? null) as MemberValue['avatars']
      return { id, nickname: member.nickname, avatars }
    }),
    findDepartment: memoize((id) =>
      db.get<DepartmentValue>('SELECT id, name FROM departments WHERE id = ? AND organizationId = ?', [
        id,
        organizationId,
      ]),
    ),
  }
}
