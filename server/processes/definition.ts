import type { ApprovalType, ProcessNodeSettings, ProcessTriggerType } from '../../src/api/types/approvals.ts'

/** The way that the records of a worksheet go. */
export interface Process {
  id: string
  worksheetId: string
  name: string
  triggerType: Extract<
    ProcessTriggerType,
    'WORK_SHEET_CREATE' | 'WORK_SHEET_UPDATE' | 'WORK_SHEET_CREATE_UPDATE'
  >
  steps: Step[]
}

export interface Step {
  id: string
  name: string
  /** To decide, to fill in the record, or to get a copy, which the process doesn't wait for. */
  type: 'APPROVAL' | 'WORKSHEET_FILL_IN' | 'NOTIFY'
  /** People by id. */
  members?: string[]
  /** Fields of the record that name people. */
  memberFields?: string[]
  /** For several approvers. */
  approvalType?: ApprovalType
  /** How many of them have to agree, from 0 to 1, for RATIO_PASS. */
  ratio?: number
  /** What handlers may do with the record's fields beyond reading them. */
  fields?: Record<string, 'HIDDEN' | 'EDITABLE' | 'REQUIRED'>
  settings?: ProcessNodeSettings
}
