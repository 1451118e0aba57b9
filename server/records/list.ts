/*
 * Narrows records down to those that a request asks for. selectRecords starts from the whole
 * worksheet or a given set, keeps what passes the view's filters, the query's conditions and the
 * keywords alike, and sorts only if the view says how. It doesn't check whether the caller may
 * filter by a field: readConditions does that, and has to run on a query's text first.
 */
import {
  createRecordFilter,
  parseConditions,
  resolveConditionValues,
  type ConditionContext,
  type FilterCondition,
} from '../../src/core/conditions/index.ts'
import type { FieldValues } from '../../src/core/fields/types.ts'
import { Refusal } from '../base/refusal.ts'
import { departmentTree } from '../organizations/departments.ts'
import { mayReadField } from '../worksheets/rights.ts'
import { listViews } from '../worksheets/views.ts'
import { currentValue } from './currentValue.ts'
import type { RecordDesk } from './desk.ts'
import { createOrder } from './order.ts'
import { createSearch } from './search.ts'
import { openTable, type StoredRecord } from './table.ts'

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
  const view = viewId ? listViews(db, worksheet).find(({ id }) => id === viewId) : undefined

  // Parts that aren't asked for leave undefined, 0 or "" in the list, which the last step removes.
  // With no test left, every record passes.
  const tests = [
    view?.filters?.length && createFilter(desk, view.filters as FilterCondition[]),
    conditions.length && createFilter(desk, conditions),
    keywords?.trim() && createSearch(desk, keywords),
  ].filter((test) => typeof test === 'function')
  // filter makes a new list, so the sort below doesn't reorder the one that was handed in or the
  // table's own.
  const found = among.filter((record) => tests.every((test) => test(record)))
  return view?.sort ? found.sort(createOrder(desk, view.sort)) : found
}

function createFilter(desk: RecordDesk, conditions: FilterCondition[]) {
  const context = conditionContext(desk)
  // The conditions' values are resolved once, before the first record, so all records are measured
  // against the same ones.
  const test = createRecordFilter(resolveConditionValues(conditions, {}, context), context)
  const { db, worksheet } = desk
  const followers = worksheet.components.filter(({ type }) => type === 'REFERENCE_FIELD')
  return (record: StoredRecord) => {
    // Fields that show something of a linked record are looked up for each record, and take
    // precedence over whatever its own fields hold under the same id.
    const followed = followers.map((field) => [field.id, currentValue(db, worksheet, field, record.fields)])
    const fields = { ...record.fields, ...Object.fromEntries(followed) }
    return test({ ...record, fields, _id: record.rowId } as unknown as FieldValues)
  }
}

function conditionContext(desk: RecordDesk): ConditionContext {
  const { catalogue, worksheet, platform, locale, db, organizationId } = desk
  return {
    components: catalogue.fieldsOf(worksheet),
    now: platform.now(),
    locale,
    currentUser: { id: catalogue.userId },
    // A getter, so that the department tree is read from the database only when a condition asks
    // for it.
    get departments() {
      return departmentTree(db, organizationId)
    },
  }
}

/** The conditions of a query. Nobody finds out by them what a field holds that they can't read. */
export function readConditions({ rights }: RecordDesk, text: string | undefined): FilterCondition[] {
  const conditions = parseConditions(text)
  if (!conditions) throw new Refusal(400, 'invalidValue', { field: 'filters' })
  // A single condition on an unreadable field refuses the whole query. Dropping just that one
  // would return more records than were asked for.
  if (!conditions.every(({ componentId }) => mayReadField(rights, componentId))) {
    throw new Refusal(403, 'notAllowed', { field: 'filters' })
  }
  return conditions
}
