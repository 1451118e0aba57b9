// @vitest-environment happy-dom
import { expect, it } from 'vitest'
import type { Component, FieldValues } from '@/core/fields'
import { linkToMain } from './linkToMain'

// In the third case, operateType CREATE makes describeMain drop id and rowId, so rowId falls back
// to its default, an empty string.
it.each<[string, FieldValues, string]>([
  ['a saved record', { rowId: 'r1' }, 'r1'],
  ['a row that was changed', { rowId: 'r1', operateType: 'UPDATE' }, 'r1'],
  ['a new row, whose id nobody else knows', { rowId: 'T_1', operateType: 'CREATE' }, ''],
])('a new record names %s', (_, values, rowId) => {
  const field: Component = {
    id: 'lines',
    type: 'REFERENCE_RECORD',
    referenceRelationType: 'TWO_WAY',
    referenceWorksheetId: 'orderLines',
  }
  // With no linkedBy, a matching worksheet and a two-way relation are enough for leadsBack.
  const main = { worksheetId: 'orderLines', fields: [], values }
  expect(linkToMain({ components: [field] }, main)).toMatchObject({ lines: [{ rowId }] })
})
