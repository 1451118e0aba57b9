import {
  createRecordFilter,
  parseConditions,
  resolveConditionValues,
  type ConditionContext,
  type FilterCondition,
} from '../../../src/core/conditions/index.ts'
import { settingsOf } from '../../../src/core/fields/isType.ts'
import type { Component, FieldValues } from '../../../src/core/fields/types.ts'
import { Refusal } from '../../base/refusal.ts'
import { departmentTree } from '../../access/departments.ts'
import { mayReadValue } from '../../worksheets/rights.ts'
import { systemColumnIds } from '../../worksheets/systemColumns.ts'
import { findView } from '../../worksheets/views.ts'
import { createReader, isFollower } from './currentValue.ts'
import type { RecordDesk } from '../desk.ts'
import { sortRecords } from './order.ts'
import { createSearch } from './search.ts'
import { openTable, type StoredRecord } from '../table.ts'

export interface RecordSelection {
  viewId?: string
  keywords?: string
  conditions?: FilterCondition[]
  /** Where to look, when that isn't the whole worksheet. */
  among?: readonly StoredRecord[]
}

/** The records that a user sees in a view, in the view's order; newest first when it has none. */
export function selectRecords(desk: RecordDesk, selection: RecordSelection): StoredRecord[] {
  const { db, worksheet } = desk
  const { viewId, keywords, conditions = [], among = openTable(db, worksheet.id).newestFirst } = selection
  const view = viewId ? findView(db, worksheet, viewId) : undefined

  const tests = [
    view?.filters?.length && createFilter(desk, view.filters as FilterCondition[]),
    conditions.length && createFilter(desk, conditions),
    keywords?.trim() && createSearch(desk, keywords),
  ].filter((test) => typeof test === 'function')
  const found = among.filter((record) => tests.every((test) => test(record)))
  return view?.sort ? sortRecords(desk, found, view.sort) : found
}

function createFilter(desk: RecordDesk, conditions: FilterCondition[]) {
  const context = conditionContext(desk, { isSearch: true })
  const test = createRecordFilter(resolveConditionValues(conditions, {}, context), context)
  const read = createValues(
    desk,
    conditions.map(({ componentId }) => componentId),
  )
  return (record: StoredRecord) => test(read(record))
}

/** A record as conditions and figures read it. Most ask for nothing outside the record, and then it isn't copied. */
export function createValues(
  { db, worksheet, context }: RecordDesk,
  componentIds: readonly string[],
): (record: StoredRecord) => FieldValues {
  const followers = worksheet.components
    .filter((field) => componentIds.includes(field.id ?? '') && isFollower(field))
    .map((field) => ({ id: field.id ?? '', read: createReader(db, worksheet, field, context) }))
  if (!followers.length && !componentIds.includes('_id')) {
    return (record) => record as unknown as FieldValues
  }
  return (record) => {
    // Laid over the record: copying tens of thousands of them would take longer than testing them.
    const values: FieldValues = Object.create(record)
    values._id = record.rowId
    // Null would bring back what the record itself has kept.
    for (const { id, read } of followers) values[id] = read(record) ?? ''
    return values
  }
}

export function conditionContext(
  { catalogue, worksheet, context, db, organizationId }: RecordDesk,
  { isSearch }: Pick<ConditionContext, 'isSearch'> = {},
): ConditionContext {
  return {
    ...context,
    components: catalogue.fieldsOf(worksheet),
    currentUser: { id: catalogue.userId },
    isSearch,
    get departments() {
      return departmentTree(db, organizationId)
    },
  }
}

/**
 * The conditions of a query. They may ask only for fields that the caller can read, and for those by which the reference
 * `field` itself narrows down its choice. Visitors can't ask who keeps a record, either, nor since when.
 */
export function readConditions(
  desk: RecordDesk,
  text: string | undefined,
  field?: Component,
): FilterCondition[] {
  const conditions = parseConditions(text)
  if (!conditions) throw new Refusal(400, 'invalidValue', { field: 'filters' })
  const { selectRecordFilters } = settingsOf(field, 'REFERENCE_RECORD') ?? {}
  const asked = [
    ...(selectRecordFilters ?? []).map(({ componentId }) => componentId),
    ...(field?.scanInputComponentIds ?? []),
  ]
  if (!conditions.every(({ componentId: id }) => asked.includes(id) || mayAskFor(desk, id))) {
    throw new Refusal(403, 'notAllowed', { field: 'filters' })
  }
  return conditions
}

/** Whether the caller may find records by what a field holds. */
export function mayAskFor({ catalogue, worksheet, rights }: RecordDesk, id: string): boolean {
  const own = worksheet.components.find((component) => component.id === id)
  return own ? mayReadValue(rights, own) : catalogue.author !== '' || !systemColumnIds.includes(id)
}
