import type { ApprovalActionType, ApprovalRequirementType } from '@/api/types/approvals'
import type { TextKey } from '@/locales'

/** How the page looks that completes a decision. */
export interface DecisionLook {
  title: readonly TextKey[]
  button: TextKey
  danger?: boolean
  /** For decisions that give somebody else something to do: the label of the field that chooses them, and what they are for. */
  handler?: { label: TextKey; operateType: 'transferFlag' | 'addAuditFlag' }
  /** What the step may demand for it. */
  demand: ApprovalRequirementType
}

export const decisions: Record<ApprovalActionType, DecisionLook> = {
  pass: { title: ['button.pass', 'e.dashboard.APPROVAL'], button: 'button.sure', demand: 'PASS' },
  refuse: {
    title: ['button.refuse', 'e.dashboard.APPROVAL'],
    button: 'button.refuse',
    danger: true,
    demand: 'OVERRULE',
  },
  transferFlag: {
    title: ['e.myProcess.rightContent.transferFlag'],
    button: 'button.sure',
    handler: {
      label: 'e.myProcess.rightContent.transferFlagSelectApprovers',
      operateType: 'transferFlag',
    },
    demand: 'OVERRULE',
  },
  addAuditFlag: {
    title: ['e.myProcess.rightContent.addAuditFlag'],
    button: 'button.sure',
    handler: {
      label: 'e.myProcess.rightContent.addAuditFlagSelectApprovers',
      operateType: 'addAuditFlag',
    },
    demand: 'OVERRULE',
  },
  forwarded: {
    title: ['e.dashboard.FORWARDED'],
    button: 'e.dashboard.FORWARDED',
    handler: {
      label: 'e.myProcess.rightContent.transmitFlagSelectApprovers',
      operateType: 'transferFlag',
    },
    demand: 'OVERRULE',
  },
}
