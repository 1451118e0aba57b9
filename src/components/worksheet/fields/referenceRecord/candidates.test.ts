// @vitest-environment happy-dom
import { describe, expect, it } from 'vitest'
import type { FilterCondition } from '@/core/conditions/types'
import type { Component, ComponentModel, ComponentType } from '@/core/fields'
import { askForCandidates } from './candidates'

const column = (id: string, type: ComponentType = 'TEXT', titleFlag = false): Component => ({
  id,
  type,
  titleFlag,
})

/**
 * Puts one question to `askForCandidates` and flattens the answer into lines such as `title
 * CONTAIN Ann`: conditions first, in their order, then the keyword if there is one.
 */
function ask(
  {
    title = 'TEXT',
    readable = true,
    filters = [],
  }: { title?: ComponentType; readable?: boolean; filters?: FilterCondition[] },
  question: { search?: string; scanned?: string },
) {
  const field: Component<'REFERENCE_RECORD'> = {
    id: 'customer',
    type: 'REFERENCE_RECORD',
    scanInputComponentIds: ['barcode'],
    referenceWorksheetComponents: [
      { ...column('title', title, true), readable },
      column('barcode'),
      column('city'),
    ],
    extra: { selectRecordFilters: filters },
  }
  // The filter's `<town>` is looked up in these values, which is how `city EQUAL Jakarta` comes
  // about.
  const form = { fields: [column('town') as ComponentModel], values: { town: 'Jakarta' } }
  const asked = askForCandidates(field, { search: '', scanned: '', ...question, form, currentUser: null })
  const conditions = JSON.parse(asked.filters) as FilterCondition[]
  const texts = conditions.map(({ componentId, filterType, value }) =>
    [componentId, filterType, (value?.value as { text: string }[])[0]?.text].join(' '),
  )
  return [...texts, ...(asked.keyword ? [`keyword ${asked.keyword}`] : [])]
}

/**
 * Only the joining word differs between the two cases: with OR, the typed text can't join the
 * conditions and has to go out as the keyword.
 */
const inTown = (spliceType: 'AND' | 'OR'): FilterCondition => ({
  componentId: 'city',
  componentType: 'TEXT',
  filterType: 'EQUAL',
  spliceType,
  value: { type: 'CUSTOM', custom: '<town>' },
})

describe('the records to choose from', () => {
  // Each row holds the field's settings, the question and the expected lines. Order counts:
  // scanned text, typed text, then the field's own filters. With a MEMBER title, `Ann` has no
  // comparison and becomes the keyword, while `HT-1` stays a condition because the barcode column
  // is TEXT.
  it.each([
    [{}, {}, []],
    [{}, { search: 'Ann', scanned: 'HT-1' }, ['barcode CONTAIN HT-1', 'title CONTAIN Ann']],
    [{ title: 'TEXT_COMB' }, { search: 'Ann' }, ['title CONTAIN Ann']],
    [{ title: 'MEMBER' }, { search: 'Ann' }, ['keyword Ann']],
    [{ title: 'MEMBER' }, { search: 'Ann', scanned: 'HT-1' }, ['barcode CONTAIN HT-1', 'keyword Ann']],
    [{ readable: false }, { search: 'Ann' }, ['keyword Ann']],
    [{ title: 'DATE' }, { search: '2024-01-31' }, ['title RANGE 2024-01-31']],
    [{ filters: [inTown('AND')] }, { search: 'Ann' }, ['title CONTAIN Ann', 'city EQUAL Jakarta']],
    [{ filters: [inTown('OR')] }, { search: 'Ann' }, ['city EQUAL Jakarta', 'keyword Ann']],
  ] as const)('%j %j', (field, question, expected) => {
    expect(ask(field as Parameters<typeof ask>[0], question)).toEqual(expected)
  })
})
