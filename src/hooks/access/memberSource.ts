/*
 * Looks up what default values and rules need, with the rights of the signed-in member. Most
 * requests pass through lookUp, so a final refusal becomes an empty answer while a passing failure
 * still rejects. The department tree is the one answer kept here, for as long as the source lives.
 */
import { AreaApi } from '@/api/AreaApi'
import { quietly } from '@/api/client/requestFailure'
import { DepartmentApi } from '@/api/DepartmentApi'
import { MemberApi } from '@/api/MemberApi'
import { WorksheetApi } from '@/api/WorksheetApi'
import type { DefaultValueSource } from '@/core/defaults'
import { useUserStore } from '@/stores/user'
import { lookUp, lookupQuery, quietWhenRefused } from './lookups'

/** What default values and rules ask while a member of the organization fills in a form. */
export function createMemberSource(): DefaultValueSource {
  const api = WorksheetApi.getInstance()
  const user = useUserStore()
  let tree: ReturnType<DefaultValueSource['getDepartmentTree']> | undefined

  return {
    // A getter, because the user may be loaded after the source was created; a plain property
    // would stay null.
    get currentUser() {
      const { id, nickname = '', avatars, departments } = user.userInfo
      return id ? { id, nickname, avatars: avatars && { ...avatars }, departments } : null
    },
    async findRecords(worksheetId, conditions, size) {
      const asked = api.getRecords(worksheetId, lookupQuery(conditions, size), quietWhenRefused)
      // Callers get shallow copies of the records, but undefined, not an empty list, after a
      // refusal.
      return (await lookUp(asked))?.records.map((record) => ({ ...record }))
    },
    findComponents: async (worksheetId) =>
      (await lookUp(api.getWorksheetLists(worksheetId, false, quietWhenRefused)))?.components ?? [],
    async findDepartments(memberId) {
      const found = await lookUp(MemberApi.getInstance().get({ userIds: memberId }, quietWhenRefused))
      // The reply is searched for the very id, so another member's departments are never taken.
      return found?.records.find((member) => member.id === memberId)?.departments ?? []
    },
    getDepartmentTree() {
      // The promise itself is kept, so calls made while it is pending share one request. A refusal
      // resolves to null and is kept too.
      tree ??= lookUp(DepartmentApi.getInstance().getTree({}, quietWhenRefused))
        .then((found) => found?.[0] ?? null)
        .catch((error) => {
          // A passing failure isn't kept: the next call asks again.
          tree = undefined
          throw error
        })
      return tree
    },
    async findArea(address) {
      const reply = await quietly(AreaApi.getInstance().codec({ keyword: address }))
      return reply?.data ?? null
    },
  }
}
