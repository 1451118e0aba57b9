import { figureFormat, type Component, type FieldValue } from '@/core/fields'
import { formatDecimals, labelNumber, toPercent } from '@/core/numbers'
import { describeValue } from '../texts'

const amounts = ['SUM', 'AVG', 'MIN', 'MAX']

/** A summary on its record's page: without separators, and "%" only where the summary is an amount. */
export function describeSummary(value: FieldValue, summary: Component<'SUMMARY'>): string {
  const { type, point, showPercent, prefix, suffix } = figureFormat(summary.extra ?? {})
  if (type === 'EARLY' || type === 'LAST') return describeValue(value, summary)
  if (typeof value === 'object' && value) return ''
  if (typeof value !== 'number') return String(value ?? '')

  const number = formatDecimals(showPercent ? toPercent(value) : value, point)
  return labelNumber(number, { showPercent: showPercent && amounts.includes(type ?? ''), prefix, suffix })
}
