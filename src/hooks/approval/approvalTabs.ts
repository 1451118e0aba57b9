/*
 * Describes the tabs of the approval list as data: the page arguments that lead to each, its
 * title, the statistic beside it and the states it can be narrowed to. A tab is known elsewhere by
 * its position in `approvalTabs`, and a state choice by its position in that tab's `statusList`.
 * The order of both is therefore part of the contract, not just of the look.
 */
import type { ApprovalStatistic, ApprovalTaskStatus } from '@/api/types/approvals'
import type { TextKey } from '@/locales'

/**
 * `title` and the labels are text keys, to be translated where they are shown. A tab without
 * `countField` has no figure of its own.
 */
export interface ApprovalListTab {
  /** What the page's `type` argument calls it. */
  types: readonly string[]
  title: TextKey
  /** The figure of the statistic that counts what waits in this tab. */
  countField?: keyof ApprovalStatistic
  /** What can be listed of it. The first choice holds everything. */
  statusList: readonly { label: TextKey; statuses: readonly ApprovalTaskStatus[] }[]
}

/** The approval list, tab by tab: to do, done, started, copied. */
export const approvalTabs: readonly ApprovalListTab[] = [
  {
    types: ['todo'],
    title: 'e.myProcess.leftMenu.myAgent',
    countField: 'waitingProcessed',
    statusList: [
      { label: 'e.myProcess.rightContent.all', statuses: ['PENDING', 'FILLING'] },
      { label: 'e.myProcess.rightContent.toPending', statuses: ['PENDING'] },
      { label: 'e.myProcess.rightContent.toFilled', statuses: ['FILLING'] },
    ],
  },
  {
    types: ['handling', 'myProcess'],
    title: 'e.myProcess.leftMenu.myProcess',
    statusList: [
      {
        label: 'e.myProcess.rightContent.all',
        statuses: [
          'APPROVED',
          'REJECTED',
          'FORWARDED_END',
          'FILLED',
          'ENDORSEMENT_BEFORE',
          'ENDORSEMENT_END',
          'APPROVED_END',
          'REJECTED_END',
          'FILLED_NOT',
        ],
      },
      { label: 'e.myProcess.rightContent.passed', statuses: ['APPROVED', 'APPROVED_END'] },
      { label: 'e.myProcess.rightContent.rejected', statuses: ['REJECTED', 'REJECTED_END'] },
      { label: 'e.myProcess.rightContent.referred', statuses: ['FORWARDED_END'] },
      { label: 'e.myProcess.rightContent.filledIn', statuses: ['FILLED'] },
      {
        label: 'e.myProcess.rightContent.addSignatured',
        statuses: ['ENDORSEMENT_BEFORE', 'ENDORSEMENT_END'],
      },
    ],
  },
  {
    types: ['initiation', 'myInitiate'],
    title: 'e.myProcess.leftMenu.myInitiate',
    statusList: [
      {
        label: 'e.myProcess.rightContent.all',
        statuses: ['PENDING', 'FILLING', 'APPROVED', 'REJECTED', 'FILLED', 'APPROVED_END', 'REJECTED_END'],
      },
      { label: 'e.myProcess.rightContent.inProgress', statuses: ['PENDING', 'FILLING'] },
      { label: 'e.myProcess.rightContent.passed', statuses: ['APPROVED', 'APPROVED_END'] },
      { label: 'e.myProcess.rightContent.rejected', statuses: ['REJECTED', 'REJECTED_END'] },
      { label: 'e.myProcess.rightContent.filledIn', statuses: ['FILLED'] },
      { label: 'e.myProcess.rightContent.aborted', statuses: ['TERMINATE'] },
    ],
  },
  {
    types: ['copy', 'sendMy'],
    title: 'e.myProcess.leftMenu.sendMy',
    countField: 'waitingSee',
    statusList: [
      { label: 'e.myProcess.rightContent.all', statuses: ['READ', 'UNREAD'] },
      { label: 'e.myProcess.rightContent.read', statuses: ['READ'] },
      { label: 'e.myProcess.rightContent.unread', statuses: ['UNREAD'] },
    ],
  },
]

/** Where tasks wait for the user, and where they see what they have started. */
export const toDoTab = 0
/**
 * Both constants are positions in `approvalTabs` and must move with their tabs. `useApprovalList`
 * compares the current tab with this one to ask for tasks by applicant, so a wrong number would
 * silently list the wrong tasks.
 */
export const startedTab = 2

/**
 * Several arguments may lead to one tab: "initiation" and "myInitiate" both give 2. For a missing
 * or unknown argument `findIndex` returns -1, which `Math.max` lifts to 0, the to-do tab.
 */
export const tabOfType = (type = '') =>
  Math.max(
    0,
    approvalTabs.findIndex(({ types }) => types.includes(type)),
  )
