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
  const pattern = storedPatterns[granularity ?? ''] ?? patterns.DAY
  const date = parseDateValue(value)
  // A stored date stays as it is: the clocks of this place may leave out an hour that exists elsewhere.
  const isStored = typeof value === 'string' && value.replace(/\d/g, '0') === pattern.replace(/\w/g, '0')
  return date ? (isStored ? value : date.format(pattern)) : ''
}
