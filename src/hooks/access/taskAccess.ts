import { WorksheetApi } from '@/api/WorksheetApi'
import { useMemberAccess } from './memberAccess'
import type { RecordAccess } from './recordAccess'
import { waysIn } from './waysIn'

/** Somebody who handles a task. What its step shows and allows counts, not their role, so what they ask for names the task. */
export function useTaskAccess(appId: string, approvalId: string): RecordAccess {
  const api = WorksheetApi.getInstance()
  const member = useMemberAccess(appId, waysIn.task)
  const task = { approvalId }

  return {
    ...member,
    task,
    findWorksheet: async (worksheetId) => ({
      worksheet: (await api.find(appId, worksheetId, task, true)).data,
    }),
    findLinkedRecords: (worksheetId, fieldId, query) =>
      member.findLinkedRecords(worksheetId, fieldId, { ...query, ...task }),
    isFree: (question) => member.isFree({ ...question, ...task }),
  }
}
