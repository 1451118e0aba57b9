import { uniqBy } from 'es-toolkit'
import type { ApprovalPerson, ProcessFlowTask, ProcessHandler } from '@/api/types/approvals'
import { t } from '@/locales'
import { phrase } from '@/utils/phrase'

/** For a step that several people share: how they decide together. */
export function describeWay(task: ProcessFlowTask): string | undefined {
  const { nodeType, approvalType, processHandlers } = task
  // Somebody may have had their turn more than once.
  const count = String(uniqBy(processHandlers, (handler) => personOf(task, handler)?.id).length)
  if (nodeType === 'WORKSHEET_FILL_IN') return phrase(count, t('uniApp.fillTypeTip'))
  if (approvalType === 'OR') return phrase(count, t('uniApp.approvalWayList.OR'))
  return approvalType ? t(`e.workflow.approvalWayList.${approvalType}`) : undefined
}

/** Who acted: at the start of a process its applicant, at a step the person who was asked. */
export const personOf = ({ triggerType }: ProcessFlowTask, handler: ProcessHandler): ApprovalPerson | null =>
  (triggerType ? handler.applicantBy : handler.approvalBy) ?? null

/** What set the process off. Joining an organization goes without saying. */
export const describeTrigger = ({ triggerType }: ProcessFlowTask): string | undefined =>
  triggerType && triggerType !== 'STAFF_JOIN' ? t(`e.myProcess.rightContent.${triggerType}`) : undefined
