import type { Attachment, FieldValues, MemberValue } from '@/core/fields/types'
import type { PageQuery } from './replies'

/** What a task waits for, or how it ended for its handler. */
export type ApprovalTaskStatus =
  | 'PENDING'
  | 'FILLING'
  | 'APPROVED'
  | 'REJECTED'
  | 'FORWARDED'
  | 'FORWARDED_END'
  | 'FILLED'
  /** Somebody else has filled it in. */
  | 'FILLED_NOT'
  /** Others were asked to decide before this handler, or after them. */
  | 'ENDORSEMENT_BEFORE'
  | 'ENDORSEMENT_END'
  /** Others have decided without this handler. */
  | 'APPROVED_END'
  | 'REJECTED_END'
  | 'TERMINATE'
  /** A copy to look at. */
  | 'READ'
  | 'UNREAD'

export type ProcessNodeStatus = 'WAITING' | 'RUNNING' | 'PENDING' | 'END' | 'TERMINATE' | 'EXCEPTION_END'

/** How several approvers decide together: the first one for all, all of them, any of them, or a share of them. */
export type ApprovalType = 'OR' | 'AND_PASS' | 'AND_OVERRULE' | 'RATIO_PASS'

export type ProcessTriggerType =
  | 'WORK_SHEET_CREATE_UPDATE'
  | 'WORK_SHEET_CREATE'
  | 'WORK_SHEET_UPDATE'
  | 'WORK_SHEET_DELETE'
  | 'SCHEDULED_TIME'
  | 'WORK_SHEET_TIME'
  | 'CUSTOM_BUTTON'
  | 'SUB_WORKFLOW'
  | 'STAFF_JOIN'

/** "PASS" is passing; "OVERRULE" is refusing and every other decision. */
export type ApprovalRequirementType = 'PASS' | 'OVERRULE'

type NodeOperationType = 'TRANSFER' | 'ADD_APPROVER'

/** Whether an added approver decides after the one who added them, or before. */
export type EndorsementType = 'ENDORSEMENT_END' | 'ENDORSEMENT_BEFORE'

/** What a handler can do with a task. "forwarded" hands on a form to fill in. */
export type ApprovalActionType = 'pass' | 'refuse' | 'transferFlag' | 'addAuditFlag' | 'forwarded'

/** What a handler may and must do at a step. */
export interface ProcessNodeSettings {
  remarkRequiredTypes?: ApprovalRequirementType[]
  signRequiredTypes?: ApprovalRequirementType[]
  operationTypes?: NodeOperationType[]
  /** A form to fill in may be handed on. */
  transferFlag?: boolean
  /** Labels in place of the usual ones. */
  btnName?: string
  btnPassName?: string
  btnOverruleName?: string
}

export type ApprovalPerson = MemberValue

/** A task as lists show it. */
export interface ApprovalTask {
  id: string
  name: string
  status: ApprovalTaskStatus
  /** One line about the record. */
  detail: string
  worksheetId: string
  applicationId: string
  /** Who started the process. */
  applicantBy: ApprovalPerson | null
  startedAt: string
}

export interface ApprovalTaskDetail extends ApprovalTask {
  processNode: { extra: ProcessNodeSettings | null } | null
  processFlow: { processTasks: ProcessFlowTask[] } | null
}

/** A step of the process, with everybody who had or has a part in it. */
export interface ProcessFlowTask {
  nodeId: string
  name: string
  nodeType: string
  approvalType?: ApprovalType | null
  status: ProcessNodeStatus
  startedAt: string | null
  endedAt: string | null
  triggerType?: ProcessTriggerType | null
  processHandlers: ProcessHandler[]
}

export interface ProcessHandler {
  status?: ApprovalTaskStatus
  applicantBy?: ApprovalPerson | null
  approvalBy?: ApprovalPerson | null
  /** The handler's comment. */
  context?: string | null
  signature?: Attachment | null
}

export interface ApprovalStatistic {
  /** Tasks that wait for the user. */
  waitingProcessed: number
  /** Unread copies. */
  waitingSee: number
}

/** The record of a task, with what its handler may do with each field. */
export interface ApprovalShowRecord {
  componentPermissions?: TaskFieldPermission[]
  taskRecord: { id: string; fields: FieldValues }
}

export interface TaskFieldPermission {
  componentId: string
  editFlag: boolean
  readFlag: boolean
  requiredFlag: boolean
}

/** Lists travel as one text with commas. */
export interface ApprovalListQuery extends PageQuery {
  status: string
  search: string
  teamId: string
  /** Asks for what the user has started, not for what they have to do. */
  applicantByFlag: boolean
  applicantBy: string
  applicationIds: string
  processDefineId: string
  /** The first moments of the first and the last day. */
  startedAt?: string
  endedAt?: string
}

export interface ApprovalDecision {
  context: string
  fields: FieldValues
  signature: Attachment | null
  worksheetId: string
  approvalId: string
}

export interface WorkflowProcess {
  id: string
  name: string
}
