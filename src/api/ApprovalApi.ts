import type { FieldValues } from '@/core/fields/types'
import { apiRequest } from './client/apiRequest'
import { Service, workflow } from './service'
import type {
  ApprovalDecision,
  ApprovalListQuery,
  ApprovalShowRecord,
  ApprovalStatistic,
  ApprovalTask,
  ApprovalTaskDetail,
  EndorsementType,
} from './types/approvals'
import type { PageResult } from './types/replies'

interface Handover {
  context: string
  /** Ids of the people, with commas between them. */
  approvalBy: string
}

/** The user's approval tasks. */
export class ApprovalApi extends Service {
  getProcessTodosList = (query: ApprovalListQuery) =>
    apiRequest.get<PageResult<ApprovalTask>>(workflow`/approval_processes`, query)
  queryApprovalListTotal = () => apiRequest.get<ApprovalStatistic>(workflow`/approval_processes/statistic`)
  findProcessTodoDetailById = (id: string) =>
    apiRequest.get<ApprovalTaskDetail>(workflow`/approval_processes/${id}`)
  /** Marks a copy as read. */
  findShowRecord = (id: string) =>
    apiRequest.get<ApprovalShowRecord>(workflow`/approval_processes/${id}/show_record`)

  processTodoPass = (id: string, body: ApprovalDecision) =>
    apiRequest.post(workflow`/approval_processes/${id}/pass`, body)
  processTodoRefuse = (id: string, body: ApprovalDecision) =>
    apiRequest.post(workflow`/approval_processes/${id}/refuse`, body)
  /** Also hands on a form to fill in. */
  processTodoTransfer = (id: string, body: Handover) =>
    apiRequest.post(workflow`/approval_processes/${id}/transfer`, body)
  processTodoEndorsement = (id: string, body: Handover & { type: EndorsementType }) =>
    apiRequest.post(workflow`/approval_processes/${id}/endorsement`, body)
  /** Saves the record of a task. It also completes one that asks for nothing else. */
  fillingSave = (id: string, body: { fields: FieldValues; worksheetId: string }) =>
    apiRequest.post(workflow`/approval_processes/${id}/filling`, body)
}
