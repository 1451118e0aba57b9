import {
  createRecordTest,
  findComponentDeep,
  getValueField,
  type ConditionContext,
  type FilterCondition,
} from '../conditions/index.ts'
import { hasValue, isNotEmpty } from '../fields/emptiness.ts'
import { settingsOf } from '../fields/isType.ts'
import { readValue } from '../fields/records.ts'
import type { Component, FieldValues } from '../fields/types.ts'
import { parseNumber, withoutNoise } from '../numbers.ts'
import { formatByDateGranularity, parseDate, parseTimeOfDay, readNow } from '../time/index.ts'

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
  const { type = '', summaryShowType, selectRecordFilters } = settingsOf(summary, 'SUMMARY') ?? {}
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
  if (type === 'EARLY' || type === 'LAST') {
    return findMoment(values, type, getValueField(summary, context.components), context)
  }
  const aggregate = aggregates[type]
  return aggregate ? aggregate(values) : 0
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

const aggregates: Record<string, (values: unknown[]) => number | string | null> = {
  // A count of filled-in rows leaves out those that hold 0.
  COUNT_NON_NULL: (values) => values.filter(isNotEmpty).length,
  COUNT_IS_NULL: (values) => values.filter((value) => !isNotEmpty(value)).length,
  SUM: calculate((numbers) => numbers.reduce((sum, number) => sum + number, 0)),
  AVG: calculate((numbers) => numbers.reduce((sum, number) => sum + number, 0) / numbers.length),
  MAX: calculate((numbers) => numbers.reduce((max, number) => Math.max(max, number))),
  MIN: calculate((numbers) => numbers.reduce((min, number) => Math.min(min, number))),
}

/** Empty fields take no part in a calculation; one text that is no number spoils it. */
function calculate(combine: (numbers: number[]) => number) {
  return (values: unknown[]) => {
    const numbers = values.filter(hasValue).map(Number)
    if (!numbers.length) return null
    const result = combine(numbers)
    return Number.isNaN(result) ? '' : withoutNoise(result)
  }
}

/** The earliest or latest date or time of day, in the form of its column. */
function findMoment(
  values: unknown[],
  which: 'EARLY' | 'LAST',
  column: Component | undefined,
  context: ConditionContext,
) {
  const today = readNow(context)
  const isTime = column?.type === 'DATETIME'
  const moments = values.flatMap((value) => {
    const date = isTime ? parseTimeOfDay(value, today) : parseDate(value, context)
    return date ? { value, time: date.valueOf() } : []
  })
  if (moments.length === 0) return null
  const { value } = moments.reduce((best, moment) =>
    (which === 'EARLY' ? moment.time < best.time : moment.time > best.time) ? moment : best,
  )
  if (isTime) return String(value)
  return formatByDateGranularity(value, settingsOf(column, 'DATE')?.dateFormatter, context)
}
