/*
 * Holds what the user narrows the approval list to, turns it into query fields and counts it for
 * display.
 */
import dayjs from 'dayjs'
import type { ApprovalListQuery } from '@/api/types/approvals'

/** Something that a list can be narrowed to. */
export interface Choice {
  id: string
  name: string
}

export interface ApprovalFilter {
  users: Choice[]
  apps: Choice[]
  processes: Choice[]
  /** Days as "YYYY-MM-DD". A range needs both. */
  start: string
  end: string
}

/**
 * Shared as the starting value, so replace a filter as a whole instead of changing its lists.
 */
export const emptyFilter: ApprovalFilter = { users: [], apps: [], processes: [], start: '', end: '' }

/**
 * Ids "a" and "b" give "a,b"; no choices give an empty string.
 */
const idsOf = (choices: readonly Choice[]) => choices.map(({ id }) => id).join(',')
const hasRange = ({ start, end }: ApprovalFilter) => Boolean(start && end)

export function filterQuery(
  filter: ApprovalFilter,
): Pick<ApprovalListQuery, 'applicantBy' | 'applicationIds' | 'processDefineId' | 'startedAt' | 'endedAt'> {
  return {
    applicantBy: idsOf(filter.users),
    applicationIds: idsOf(filter.apps),
    processDefineId: idsOf(filter.processes),
    ...(hasRange(filter) && {
      startedAt: dayjs(filter.start).toISOString(),
      endedAt: dayjs(filter.end).toISOString(),
    }),
  }
}

/**
 * Counts kinds, not choices: two users, one application and a start without an end make 2.
 */
export const countFilters = (filter: ApprovalFilter) =>
  [filter.users.length, filter.apps.length, filter.processes.length, hasRange(filter)].filter(Boolean).length
