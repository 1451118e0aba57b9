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

/** A date as the server stores it, in local time; "" when the value is no date. */
export function formatByDateGranularity(value: unknown, granularity?: string | null) {
  return parseDateValue(value)?.format(storedPatterns[granularity ?? ''] ?? patterns.DAY) ?? ''
}
