/*
 * Sends the requests about approvals to the workflow service, in three groups: the user's own
 * tasks, the approvals of an application for its administrators, and single processes with their
 * records. The methods keep no state, and replies are handed on unchanged. Similar names can reach
 * different addresses, `approval_processes` for tasks and `process_approvals` for administration,
 * so an id should stay with the group that it came from.
 */
import type { FieldValues } from '@/core/fields/types'
import { apiRequest } from './client/apiRequest'
import type { RequestOptions } from './client/requestClient'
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

/**
 * Shared by transfer and endorsement, which adds a type. Two people are written as "u1,u2" and not
 * as an array.
 */
interface Handover {
  context: string
  /** Ids of the people, with commas between them. */
  approvalBy: string
}

/** The user's approval tasks. */
export class ApprovalApi extends Service {
  getProcessTodosList = (query: ApprovalListQuery, options?: RequestOptions) =>
    apiRequest.getPage<ApprovalTask>(workflow`/approval_processes`, query, options)
  /**
   * The empty object holds the place of the query, so that the options arrive as the third
   * argument.
   */
  queryApprovalListTotal = (options?: RequestOptions) =>
    apiRequest.get<ApprovalStatistic>(workflow`/approval_processes/statistic`, {}, options)
  findProcessTodoDetailById = (id: string, options?: RequestOptions) =>
    apiRequest.get<ApprovalTaskDetail>(workflow`/approval_processes/${id}`, {}, options)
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

  // Approvals as an application's administrators see them
  findAll = (applicationId: string, query?: object) =>
    apiRequest.get(workflow`/process_approvals`, { ...query, applicationId })
  find = (applicationId: string, id: string) =>
    apiRequest.get(workflow`/process_approvals/${id}`, { applicationId })
  /**
   * applicationId comes after the body, so the argument wins over one that the body may carry.
   */
  update = (applicationId: string, id: string, body: object) =>
    apiRequest.put(workflow`/process_approvals/${id}`, { ...body, applicationId })
  delete = (applicationId: string, id: string) =>
    apiRequest.delete(workflow`/process_approvals/${id}`, { applicationId })
  /**
   * The address is that of `find`, but no applicationId goes with it.
   */
  queryWorkflowDataById = (id: string) => apiRequest.get(workflow`/process_approvals/${id}`)
  /**
   * The action becomes the last part of the path: "a1" and "stop" give
   * `/process_approvals/a1/stop`.
   */
  approveResultReq = (id: string, action: string, body: object) =>
    apiRequest.post(workflow`/process_approvals/${id}/${action}`, body)
  /**
   * Takes the action before the id, the other way round than approveResultReq. Both are strings,
   * so the compiler doesn't notice a mix-up.
   */
  approvalOtherOperation = (action: string, id: string, body: object) =>
    this.approveResultReq(id, action, body)

  // Single processes, and the records that they are about
  queryMyInitiate = (id: string, query?: object) => apiRequest.get(workflow`/approval_processes/${id}`, query)
  queryApprovalInstanceData = (id: string) => apiRequest.get(workflow`/processes/${id}`)
  findProcessTodoDetail = (instanceId: string) =>
    apiRequest.get(workflow`/process_instances/${instanceId}/todo`)
  /**
   * Reads the record through the workflow service, not through the worksheet service that
   * ApplicationApi uses.
   */
  queryApprovalRecordField = (worksheetId: string, recordId: string) =>
    apiRequest.get(workflow`/worksheets/${worksheetId}/records/${recordId}`)
  approvalLog = (worksheetId: string, recordId: string) =>
    apiRequest.get(workflow`/worksheets/${worksheetId}/records/${recordId}/operation_log`)
}
