/*
 * Answers a form's lookups and its questions about unique values through the platform's API, and
 * reduces each reply to the plain data the form works with. The signed-in user comes from the user
 * store instead. Each call of the factory builds its own source, which keeps the department tree
 * for later calls.
 */
import { AreaApi } from '@/api/AreaApi'
import { DepartmentApi } from '@/api/DepartmentApi'
import { MemberApi } from '@/api/MemberApi'
import { WorksheetApi } from '@/api/WorksheetApi'
import type { DefaultValueSource } from '@/core/defaults'
import { toSubmitValue, type ComponentModel, type FieldValue } from '@/core/fields'
import { parseDateValue } from '@/core/time'
import { useUserStore } from '@/stores/user'
import type { FormServices } from './formSetup'

/** What a form asks of the platform while a member of the organization fills it in. */
export function createMemberServices(worksheetId: string): FormServices {
  const api = WorksheetApi.getInstance()

  return {
    source: createSource(api),
    async askIfFree(field, value) {
      const { id, type } = field
      // A lone minus or a second one, as in "-" or "1-2-", passes as free without a request.
      if (type === 'DIGIT' && isUnfinishedNumber(value)) return true
      const question = { componentId: id, type, value: toAskedValue(field, value), worksheetId }
      const { data } = await api.worksheetCheckFieldUnique(worksheetId, question)
      // Only a plain true means free; a failed request rejects.
      return data === true
    },
  }
}

function createSource(api: WorksheetApi): DefaultValueSource {
  const user = useUserStore()
  let tree: ReturnType<DefaultValueSource['getDepartmentTree']> | undefined

  return {
    // Read from the store at each access, so a user who is loaded later is found, too.
    get currentUser() {
      const { id, nickname = '', avatars, departments } = user.userInfo
      return id ? { id, nickname, avatars: avatars && { ...avatars }, departments } : null
    },
    async findRecords(worksheetId, conditions, size) {
      const filters = conditions.length ? JSON.stringify(conditions) : ''
      const { data } = await api.getRecords(worksheetId, { page: 1, size, filters })
      return data.records.map((record) => ({ ...record }))
    },
    findComponents: async (worksheetId) => (await api.getWorksheetLists(worksheetId)).data.components,
    async findDepartments(memberId) {
      const { data } = await MemberApi.getInstance().get({ userIds: memberId })
      return data.records.find((member) => member.id === memberId)?.departments ?? []
    },
    getDepartmentTree() {
      // The promise itself is kept, so calls made meanwhile share one request. A failure clears
      // it, and the next call asks again.
      tree ??= DepartmentApi.getInstance()
        .getTree()
        .then(({ data }) => data[0] ?? null)
        .catch((error) => {
          tree = undefined
          throw error
        })
      return tree
    },
    // A failed lookup gives null, like an address without a result; the other lookups reject.
    findArea: (address) =>
      AreaApi.getInstance()
        .codec({ keyword: address })
        .then(
          ({ data }) => data ?? null,
          () => null,
        ),
  }
}

const isUnfinishedNumber = (value: FieldValue) => /^-$|-.*-/.test(String(value))

/** Dates with a time are compared as moments, to the minute. */
function toAskedValue(field: ComponentModel, value: FieldValue): FieldValue {
  // 14:30:45 is asked about as 14:30:00.
  const isMoment = field.type === 'DATE' && field.extra.type !== 'DATE'
  return isMoment ? parseDateValue(value)?.second(0).toDate() : toSubmitValue(field, value)
}
