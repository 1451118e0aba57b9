/*
 * Leads from the Workbench into the approval list: each entry joins an icon and a label with a
 * `type`, and openApprovals takes that `type` alone into the page's address.
 */
import type { TextKey } from '@/locales'
import { openPage, pageAddress } from '@/platform'

/** A tab of the approval list, as the Workbench leads to it. */
export interface ApprovalEntry {
  icon: string
  label: TextKey
  /**
   * Stands in the address just as it is written here, "copy" for example.
   */
  type: 'todo' | 'handling' | 'initiation' | 'copy'
}

export const toDoEntry: ApprovalEntry = {
  icon: 'KtClr-todo-c602',
  label: 'e.myProcess.leftMenu.myAgent',
  type: 'todo',
}

export const otherEntries: ApprovalEntry[] = [
  { icon: 'KtClr-handling-c801', label: 'e.myProcess.leftMenu.myProcess', type: 'handling' },
  { icon: 'KtClr-initiation-c601', label: 'e.myProcess.leftMenu.myInitiate', type: 'initiation' },
  { icon: 'KtClr-cc-c604', label: 'e.myProcess.leftMenu.sendMy', type: 'copy' },
]

export function openApprovals({ type }: ApprovalEntry) {
  openPage(pageAddress('/pages/approval-processes/index', { type }))
}
