import { expect, it } from 'vitest'
import type { ApprovalType } from '../../src/api/types/approvals.ts'
import { countVotes, type Verdict } from './votes.ts'

const words: Record<string, Verdict | undefined> = { y: 'APPROVED', n: 'REJECTED', '-': undefined }

it.each<[type: ApprovalType, votes: string, expected: string]>([
  ['OR', '---', '-'],
  ['OR', '-y-', 'y'],
  ['OR', '--n', 'n'],
  ['AND_PASS', 'yy-', '-'],
  ['AND_PASS', 'yyy', 'y'],
  ['AND_PASS', 'n--', 'n'],
  ['AND_OVERRULE', 'nn-', '-'],
  ['AND_OVERRULE', 'nny', 'y'],
  ['AND_OVERRULE', 'nnn', 'n'],
  // Three of five have to agree, so the third refusal decides.
  ['RATIO_PASS', 'yy-nn', '-'],
  ['RATIO_PASS', 'yy-yn', 'y'],
  ['RATIO_PASS', 'nynn-', 'n'],
])('%s of %s comes to %s', (type, votes, expected) => {
  expect(
    countVotes(
      [...votes].map((vote) => words[vote]),
      type,
      0.6,
    ),
  ).toBe(words[expected])
})
