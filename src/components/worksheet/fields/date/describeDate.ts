import { parseDate } from '@/core/time'
import { coreContext } from '@/locales'

const patterns: Record<string, string> = {
  YEAR: 'YYYY',
  MONTH: 'YYYY/MM',
  DAY: 'YYYY/MM/DD',
  HOUR: 'YYYY/MM/DD HH',
  MINUTE: 'YYYY/MM/DD HH:mm',
  SECOND: 'YYYY/MM/DD HH:mm:ss',
}

/** A date as cells show it; undefined for what is no date. */
export function describeDate(value: unknown, granularity?: string | null): string | undefined {
  return parseDate(value, coreContext)?.format(patterns[granularity ?? ''] ?? 'YYYY-MM-DD HH:mm')
}
