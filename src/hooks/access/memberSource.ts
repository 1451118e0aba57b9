import { AreaApi } from '@/api/AreaApi'
import { quietly, RequestFailure } from '@/api/client/requestFailure'
import { DepartmentApi } from '@/api/DepartmentApi'
import { MemberApi } from '@/api/MemberApi'
import { WorksheetApi } from '@/api/WorksheetApi'
import type { DefaultValueSource } from '@/core/defaults'
import { useUserStore } from '@/stores/user'

const withheld = [403, 404]

/** What default values and rules ask while a member of the organization fills in a form. */
export function createMemberSource(): DefaultValueSource {
  const api = WorksheetApi.getInstance()
  const user = useUserStore()
  let tree: ReturnType<DefaultValueSource['getDepartmentTree']> | undefined

  return {
    get currentUser() {
      const { id, nickname = '', avatars, departments } = user.userInfo
      return id ? { id, nickname, avatars: avatars && { ...avatars }, departments } : null
    },
    async findRecords(worksheetId, conditions, size) {
      const filters = conditions.length ? JSON.stringify(conditions) : ''
      try {
        const { data } = await api.getRecords(worksheetId, { page: 1, size, filters }, { ownWords: withheld })
        return data.records.map((record) => ({ ...record }))
      } catch (error) {
        // For a role that doesn't see the worksheet, there is nothing to take over. The other defaults go on.
        if (error instanceof RequestFailure && withheld.includes(error.status)) return []
        throw error
      }
    },
    findComponents: async (worksheetId) => (await api.getWorksheetLists(worksheetId)).data.components,
    async findDepartments(memberId) {
      const { data } = await MemberApi.getInstance().get({ userIds: memberId })
      return data.records.find((member) => member.id === memberId)?.departments ?? []
    },
    getDepartmentTree() {
      tree ??= DepartmentApi.getInstance()
        .getTree()
        .then(({ data }) => data[0] ?? null)
        .catch((error) => {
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
