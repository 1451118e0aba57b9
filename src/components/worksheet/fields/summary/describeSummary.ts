/*
 * Writes a summary's value as text, choosing the way by what the summary gives and then by the
 * value's type. Moments go to describeValue, and only numbers are scaled, rounded and labelled.
 */
import { figureFormat, type Component, type FieldValue } from '@/core/fields'
import { formatDecimals, labelNumber, toPercent } from '@/core/numbers'
import { summaryKind } from '@/core/summaries/kinds'
import { describeValue } from '../texts'

/** A summary on its record's page: without separators, and "%" only where the summary is an amount. */
export function describeSummary(value: FieldValue, summary: Component<'SUMMARY'>): string {
  const { point, showPercent, prefix, suffix } = figureFormat(summary.extra ?? {})
  const gives = summaryKind(summary)?.gives
  if (gives === 'MOMENT') return describeValue(value, summary)
  if (typeof value === 'object' && value) return ''
  if (typeof value !== 'number') return String(value ?? '')

  // With percentages 0.256 becomes 25.6 at one decimal; the sign is added separately below.
  const number = formatDecimals(showPercent ? toPercent(value) : value, point)
  return labelNumber(number, { showPercent: showPercent && gives === 'AMOUNT', prefix, suffix })
}
