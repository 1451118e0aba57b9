/*
 * Checks the figures that a summary gives for the rows of a sub-form, and how filters narrow those
 * rows first. `summarize` wraps bare values into rows and a summary around them, so that the table
 * needs only column, type and values. The last test calls `calcSummaryValue` directly, because its
 * filters need sources that know more than the rows.
 */
import { expect, test } from 'vitest'
import type { FilterCondition } from '../conditions/types.ts'
import type { SettingsOf } from '../fields/settings.ts'
import type { Component } from '../fields/types.ts'
import { calcSummaryValue } from './index.ts'

const columns: Component[] = [
  { id: 'price', type: 'DIGIT' },
  { id: 'kind', type: 'TEXT' },
  { id: 'at', type: 'DATE', extra: { dateFormatter: 'MINUTE' } },
  { id: 'hour', type: 'DATE', extra: { dateFormatter: 'HOUR' } },
  { id: 'time', type: 'DATETIME' },
]
const context = {
  components: [{ id: 'lines', type: 'SUBFORM', referenceWorksheetComponents: columns } satisfies Component],
  now: () => new Date('2024-05-15T10:30+08:00'),
  timeZone: 'Asia/Hong_Kong',
  locale: 'en-us' as const,
}

function summarize(column: string, type: string, values: unknown[]) {
  // The cast lets the table pass a type that the settings don't know, such as "MEDIAN", which
  // gives 0.
  const summary: Component = {
    type: 'SUMMARY',
    referenceRecordId: 'lines',
    referenceComponentId: column,
    extra: { type } as SettingsOf<'SUMMARY'>,
  }
  // Rows alternate between values at the top level and values under `fields`, so both shapes of a
  // record are read within one case.
  return calcSummaryValue(
    summary,
    values.map((value, index) =>
      index % 2 ? { id: `${index}`, [column]: value } : { fields: { [column]: value } },
    ),
    context,
  )
}

// Empty values don't count towards an average: 1, "2", null and "" give 3 / 2. A text that is no
// number turns the sum into "". In a DIGIT column "0" is read as 0, which COUNT_NON_NULL leaves
// out, so 0, "0", 1 and null count as 1.
test.each<[column: string, type: string, values: unknown[], expected: number | string | null]>([
  ['price', 'SUM', [1, '2', null], 3],
  ['price', 'SUM', [0.1, 0.2], 0.3],
  ['price', 'SUM', [1, 'many'], ''],
  ['price', 'AVG', [1, '2', null, ''], 1.5],
  ['price', 'AVG', [0, 2], 1],
  ['price', 'MIN', [3, 0, null], 0],
  ['price', 'MAX', [-3, '-1'], -1],
  ['price', 'MAX', [null], null],
  ['price', 'SUM', [], null],
  ['price', 'COUNT_NON_NULL', [0, '0', 1, null], 1],
  ['price', 'COUNT_IS_NULL', [0, 1, null], 2],
  ['price', 'MEDIAN', [1], 0],
  ['time', 'EARLY', ['09:50', '', '09:10'], '09:10'],
  ['time', 'LAST', ['09:50', '09:10', null], '09:50'],
  ['at', 'EARLY', ['2024-03-01 10:00', null, '2024-02-01 10:00'], '2024-02-01 10:00'],
  ['at', 'LAST', ['2024-02-01T02:00:00.000Z', '2024-02-01 10:01'], '2024-02-01 10:01'],
  ['hour', 'LAST', ['2024-02-01 10', '2024-02-01 09'], '2024-02-01 10'],
  ['createdAt', 'EARLY', ['2024-02-01 10:00:30', '2024-02-01 10:00:20'], '2024-02-01 10:00:20'],
  ['at', 'EARLY', [null, ''], null],
])('%s %s of %o is %s', (column, type, values, expected) => {
  expect(summarize(column, type, values)).toBe(expected)
})

test('only rows that pass every filter count, and their share can be asked for', () => {
  const equal = (componentId: string, value: FilterCondition['value']): FilterCondition => ({
    componentId,
    filterType: 'EQUAL',
    spliceType: 'OR',
    value,
  })
  // Both filters say OR, yet a row has to pass both, since the summary joins its filters with AND.
  const selectRecordFilters = [
    equal('kind', { type: 'CUSTOM', custom: '<wanted>' }),
    equal('price', { type: 'STATIC', value: [{ text: '1' }] }),
  ]
  const withWanted = {
    ...context,
    components: [...context.components, { id: 'wanted', type: 'TEXT' } satisfies Component],
  }
  const rows = [
    { kind: 'a', price: 1 },
    { kind: 'a', price: 2 },
    { kind: 'b', price: 1 },
    { kind: 'b', price: 2 },
  ]
  // The sources match the rows by index and must keep their order; only they hold `wanted`.
  const count = (extra: object, wanted: string) =>
    calcSummaryValue(
      { type: 'SUMMARY', referenceComponentId: 'RECORDS', extra: { selectRecordFilters, ...extra } },
      rows,
      withWanted,
      rows.map((row) => ({ ...row, wanted })),
    )
  expect(count({}, 'a')).toBe(1)
  expect(count({ summaryShowType: 'PERCENT' }, 'a')).toBe(0.25)
  // No row passes, and a share of 0 / 4 is given as null.
  expect(count({ summaryShowType: 'PERCENT' }, 'c')).toBe(null)
})
