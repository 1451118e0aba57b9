import type { ApprovalType } from '../../src/api/types/approvals.ts'

export type Verdict = 'APPROVED' | 'REJECTED'

/** What the approvers of a step have decided together, once the open votes can't change it any more. */
export function countVotes(
  votes: readonly (Verdict | undefined)[],
  type: ApprovalType = 'AND_PASS',
  ratio = 1,
): Verdict | undefined {
  const count = (verdict: Verdict) => votes.filter((vote) => vote === verdict).length
  const needed = {
    OR: 1,
    AND_OVERRULE: 1,
    AND_PASS: votes.length,
    RATIO_PASS: Math.max(1, Math.ceil(votes.length * ratio)),
  }[type]
  const mayRefuse = type === 'OR' ? 0 : votes.length - needed

  if (count('APPROVED') >= needed) return 'APPROVED'
  return count('REJECTED') > mayRefuse ? 'REJECTED' : undefined
}
