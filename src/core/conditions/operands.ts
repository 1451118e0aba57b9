import { needsDay } from './dateShortcuts.ts'
import type { FilterCondition, FilterEntry, FilterValue } from './types.ts'

const isValue = (entry: FilterEntry | FilterValue): entry is FilterValue =>
  !('text' in entry) && ('value' in entry || 'multiple' in entry)

/** Everything that a field is compared with, in one list. */
export function getEntries(value: FilterValue | undefined): FilterEntry[] {
  const parts = value?.multiple ?? value?.value ?? []
  return parts.flatMap((part) => (isValue(part) ? getEntries(part) : [part]))
}

/** The lower and the upper bound of a range. A bound that wasn't entered has no text; a single bound is both. */
export function getBounds(value: FilterValue | undefined): [FilterEntry, FilterEntry] {
  const parts = value?.multiple ?? value?.value ?? []
  const [lower = {}, upper = lower] = parts.map((part) =>
    isValue(part) ? (getEntries(part)[0] ?? {}) : part,
  )
  return [lower, upper]
}

/** Whether an entry says anything. 0 does. */
export const isEntered = ({ text, fields }: FilterEntry) =>
  (text !== null && text !== undefined && text !== '') || !!fields

/** A filter that a user added without finishing it: it selects nothing in particular. */
export function isUnfinished({ filterType, value }: FilterCondition) {
  if (filterType === 'EMPTY' || filterType === 'NOT_EMPTY') return false
  const entries = getEntries(value)
  return (
    entries.length > 0 && !entries.some((entry) => isEntered(entry) && (entry.day || !needsDay(entry.text)))
  )
}

export const firstOf = (value: unknown): unknown => (Array.isArray(value) ? value[0] : value)
