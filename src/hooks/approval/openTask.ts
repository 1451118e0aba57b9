import type { ApprovalTaskDetail } from '@/api/types/approvals'
import { t } from '@/locales'
import { pageAddress, toast } from '@/platform'
import { UseUniMP } from '../common/UseUniMP'
import { isWaiting, reasonNotToOpen, stateTypes } from './approvalStates'

/** After a refusal: somebody was faster, or only the answer was lost. False while the task still waits. */
export function tellOutcome({ status }: ApprovalTaskDetail): boolean {
  if (isWaiting(status)) return false
  const text = stateTypes[status]?.text ?? reasonNotToOpen(status)
  if (text) toast(t(text))
  return true
}

/**
 * Opens the record of a task. False when there is nothing left to do with it, because it was passed on or aborted or, where
 * the user came to decide, because somebody was faster. They are told.
 */
export async function openTask(task: ApprovalTaskDetail, isToDo = false): Promise<boolean> {
  const isSettled = isToDo && !isWaiting(task.status)
  const reason = reasonNotToOpen(task.status) ?? (isSettled && stateTypes[task.status]?.text)
  if (reason) {
    toast(t(reason))
    return false
  }
  const { id: approvalId, worksheetId, name: worksheetName, applicationId: appId } = task
  await UseUniMP().onNavTo(
    pageAddress('/pages/worksheets/worksheet-form/index', {
      approvalId,
      worksheetId,
      worksheetName,
      mode: 'APPROVAL',
      appId,
    }),
  )
  return true
}
