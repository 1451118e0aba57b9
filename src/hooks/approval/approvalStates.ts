import type { ApprovalTaskStatus, ProcessFlowTask } from '@/api/types/approvals'
import type { TextKey } from '@/locales'

/** How a state is told, and in which of the app's colours. */
export interface StateDisplay {
  text: TextKey
  kind: 'neutral' | 'primary' | 'success' | 'warning' | 'danger'
}

const signed: StateDisplay = { text: 'e.myProcess.rightContent.addSignatured', kind: 'neutral' }

/** How the states of a task are shown to its handler. Some never are. */
export const stateTypes: Partial<Record<ApprovalTaskStatus, StateDisplay>> = {
  PENDING: { text: 'e.myProcess.rightContent.toPending', kind: 'warning' },
  FILLING: { text: 'e.myProcess.rightContent.toFilled', kind: 'primary' },
  APPROVED: { text: 'e.myProcess.rightContent.passed', kind: 'success' },
  REJECTED: { text: 'e.myProcess.rightContent.rejected', kind: 'danger' },
  FORWARDED_END: { text: 'e.myProcess.rightContent.referred', kind: 'neutral' },
  FILLED: { text: 'e.myProcess.rightContent.filledIn', kind: 'success' },
  ENDORSEMENT_BEFORE: signed,
  ENDORSEMENT_END: signed,
  READ: { text: 'e.myProcess.rightContent.read', kind: 'success' },
  UNREAD: { text: 'e.myProcess.rightContent.unread', kind: 'neutral' },
  APPROVED_END: { text: 'e.approval.approvalStatus.APPROVED_END', kind: 'success' },
  REJECTED_END: { text: 'e.approval.approvalStatus.REJECTED_END', kind: 'danger' },
  FILLED_NOT: { text: 'e.approval.approvalStatus.FILLED_NOT', kind: 'success' },
}

/** For people who have nothing to do with the task that a process waits for. */
export const inProgress: StateDisplay = { text: 'e.myProcess.rightContent.inProgress', kind: 'warning' }

export const isWaiting = (status: ApprovalTaskStatus) => status === 'PENDING' || status === 'FILLING'

/** The mark beside a step of a process. */
export function approvalIcon({ status, nodeType }: Pick<ProcessFlowTask, 'status' | 'nodeType'>) {
  if (status === 'END') return { icon: 'done', kind: 'success' } as const
  if (status === 'TERMINATE' || status === 'EXCEPTION_END')
    return { icon: 'stopped', kind: 'danger' } as const
  const isFillIn = status === 'PENDING' && nodeType === 'WORKSHEET_FILL_IN'
  return { icon: 'waiting', kind: isFillIn ? 'primary' : 'warning' } as const
}

/** Why a task can't be opened any more. */
export function reasonNotToOpen(status: ApprovalTaskStatus): TextKey | undefined {
  if (status === 'TERMINATE') return 'uniApp.suspendedTips'
  return status.startsWith('FORWARDED') ? 'uniApp.forwardedTips' : undefined
}
