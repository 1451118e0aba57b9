import { parseDateValue, type Clock } from '../time/index.ts'

/** Values and limits were read from one clock before, so it doesn't matter here which. */
export const anyClock: Clock = { now: () => new Date(0), timeZone: 'UTC' }

interface LimitedValue {
  value: unknown
  args: readonly string[]
}

/** A limit says by its length how exact it is. Other forms, such as ISO texts, are exact to the second. */
const patterns = ['YYYY', 'HH:mm', 'YYYY-MM', 'HH:mm:ss', 'YYYY-MM-DD', 'YYYY-MM-DD HH', 'YYYY-MM-DD HH:mm']
const patternByLength = new Map(patterns.map((pattern) => [pattern.length, pattern]))

/**
 * Where a value lies from a limit: below 0 before it, 0 on it, above 0 after it. "2024-12-31" means that whole day.
 * A limit that names no date is none, so every value lies on it.
 */
function positionFrom(limit: string, value: unknown) {
  const limitDate = parseDateValue(limit, anyClock)
  if (!limitDate) return 0
  const pattern = patternByLength.get(limit.length) ?? 'YYYY-MM-DD HH:mm:ss'
  const [date, bound] = [parseDateValue(value, anyClock)?.format(pattern), limitDate.format(pattern)]
  if (date === undefined) return NaN
  return date < bound ? -1 : date > bound ? 1 : 0
}

/** "rangeDate:2024-01-01~2024-12-31" carries both limits in one argument. */
export function splitDateRange(range = '') {
  const [start = '', end = ''] = range.split('~')
  return [start, end] as const
}

/** From 22:00 to 06:00, as for a night shift. */
const isOvernight = (start: string, end: string) => /^\d\d:/.test(start) && /^\d\d:/.test(end) && start > end

const notBefore = (start: string, value: unknown) => positionFrom(start, value) >= 0
const notAfter = (end: string, value: unknown) => positionFrom(end, value) <= 0

/** The start and end of a date or time field. Both ends are allowed values. */
export const dateLimitRules = {
  beforeDate: ({ value, args: [start = ''] }: LimitedValue) => notBefore(start, value),
  afterDate: ({ value, args: [end = ''] }: LimitedValue) => notAfter(end, value),
  rangeDate({ value, args: [range] }: LimitedValue) {
    const [start, end] = splitDateRange(range)
    const checks = [notBefore(start, value), notAfter(end, value)]
    return isOvernight(start, end) ? checks.includes(true) : !checks.includes(false)
  },
}
