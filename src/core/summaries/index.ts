import {
  createRecordTest,
  findComponentDeep,
  getValueField,
  type ConditionContext,
  type FilterCondition,
} from '../conditions/index.ts'
import { settingsOf } from '../fields/isType.ts'
import { readValue } from '../fields/records.ts'
import type { Component, FieldValues } from '../fields/types.ts'
import { parseNumber } from '../numbers.ts'
import { summaryKind } from './kinds.ts'

/**
 * The figure that a SUMMARY field shows of the rows of a sub-form, or of linked records. Null when there is nothing to
 * sum up, "" when it can't be worked out.
 * The summary's own filters may refer to what else each row knows: its `sources` also hold the record around it.
 */
export function calcSummaryValue(
  summary: Component,
  rows: readonly FieldValues[],
  context: ConditionContext,
  sources = rows,
): number | string | null {
  const { referenceComponentId = '' } = summary
  const { summaryShowType, selectRecordFilters } = settingsOf(summary, 'SUMMARY') ?? {}
  const kept = selectRows(selectRecordFilters, rows, context, sources)

  if (referenceComponentId === 'RECORDS') {
    return (summaryShowType === 'PERCENT' ? kept.length / rows.length : kept.length) || null
  }
  const isNumber = findComponentDeep(context.components, referenceComponentId)?.type === 'DIGIT'
  const values = kept.map((row) => {
    const value = readValue(row, referenceComponentId)
    // Until the server has them, typed numbers are texts.
    return isNumber ? (parseNumber(value) ?? value) : value
  })
  if (values.length === 0) return null
  const kind = summaryKind(summary)
  return kind ? kind.of(values, getValueField(summary, context.components), context) : 0
}

function selectRows(
  filters: FilterCondition[] | null | undefined,
  rows: readonly FieldValues[],
  context: ConditionContext,
  sources: readonly FieldValues[],
): readonly FieldValues[] {
  if (!filters?.length) return rows
  const passes = createRecordTest(filters, context, 'AND')
  return rows.filter((row, index) => passes(row, sources[index]))
}
