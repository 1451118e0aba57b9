import { writeClock, type Clock } from './clock.ts'
import { parseDateValue } from './parse.ts'

/** How exactly a date field is kept: the field's `dateFormatter` setting. */
export type DateGranularity = 'YEAR' | 'MONTH' | 'DAY' | 'HOUR' | 'MINUTE' | 'SECOND'

const patterns: Record<DateGranularity, string> = {
  YEAR: 'YYYY',
  MONTH: 'YYYY-MM',
  DAY: 'YYYY-MM-DD',
  HOUR: 'YYYY-MM-DD HH',
  MINUTE: 'YYYY-MM-DD HH:mm',
  SECOND: 'YYYY-MM-DD HH:mm:ss',
}

/** Older definitions name these two in the plural; only the stored form follows them. */
const storedPatterns: Record<string, string> = {
  ...patterns,
  MINUTES: patterns.MINUTE,
  SECONDS: patterns.SECOND,
}

/** The pattern in which a date field is shown and picked; by day for a field without a known granularity. */
export function getGranularityPattern(granularity?: string | null) {
  return patterns[granularity as DateGranularity] ?? patterns.DAY
}

/** When a record was created, or last changed. */
const recordedMoment = /^\d{4}-\d\d-\d\dT\d\d:\d\d:\d\d\.\d{3}Z$/

/** A date as the server stores it, by the user's clock; "" when the value is no date. */
export function formatByDateGranularity(
  value: unknown,
  granularity: string | null | undefined,
  clock: Clock,
) {
  const pattern = storedPatterns[granularity ?? ''] ?? patterns.DAY
  if (typeof value === 'string' && recordedMoment.test(value)) {
    // Lists and charts ask for tens of thousands at once. Every pattern is the beginning of the longest.
    const time = Date.parse(value)
    return Number.isNaN(time) ? '' : writeClock(time, clock).slice(0, pattern.length)
  }
  return parseDateValue(value, clock)?.format(pattern) ?? ''
}
