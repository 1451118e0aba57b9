import type { AppLocale } from '../context.ts'
import type { Component, ComponentType, DepartmentNode } from '../fields/types.ts'
import type { Clock } from '../time/index.ts'

export const filterTypes = [
  'EQUAL',
  'NOT_EQUAL',
  'CONTAIN',
  'NOT_CONTAIN',
  'CONTAIN_ALL',
  'BEGIN_WITH',
  'NOT_BEGIN_WITH',
  'END_WITH',
  'NOT_END_WITH',
  'EMPTY',
  'NOT_EMPTY',
  'GREATER',
  'LESS',
  'GREATER_EQUAL',
  'LESS_EQUAL',
  'RANGE',
  'NOT_RANGE',
  'BELONG',
  'NOT_BELONG',
  'CONTAIN_CHILDREN',
  'NOT_CONTAIN_CHILDREN',
  'TITLE_CONTAIN',
  'TITLE_NOT_CONTAIN',
] as const

export type FilterType = (typeof filterTypes)[number]

/** One test on one field of a record. A list of them selects records and decides business rules. */
export interface FilterCondition {
  /** A component's id, a system field such as `createdAt`, or `rowId` and `_id`. */
  componentId: string
  componentType?: ComponentType
  filterType: FilterType
  /** How the conditions of a list are joined; the first one's word counts for all. */
  spliceType?: 'AND' | 'OR'
  value?: FilterValue
  /** The designer's own mark. */
  key?: string
}

/** What a field is compared with. */
export interface FilterValue {
  /** CUSTOM: taken from the record being filled in, or from the signed-in user. MULTIPLE: mostly the bounds of a range. */
  type?: 'STATIC' | 'MULTIPLE' | 'CUSTOM'
  /** In a designer's range, each bound is a value of its own. */
  value?: (FilterEntry | FilterValue)[]
  multiple?: FilterValue[]
  /** "<component id>", "<CURRENT_USER>", "<WORKFLOW>", "<WORKSHEET_PUBLIC>" or "<NULL>". */
  custom?: string
  extra?: { componentId?: string }[]
}

export interface FilterEntry {
  /** Null when no value was entered. */
  text?: unknown
  /** The day count or the date that some date shortcuts need. */
  day?: string | number
  /** The chosen item's details. */
  fields?: { targetId?: string; code?: string; [key: string]: unknown }
}

/** What conditions may ask the world for. */
export interface ConditionContext extends Clock {
  components: readonly Component[]
  /** Decides on which day a week starts. */
  locale: AppLocale
  currentUser?: { id: string } | null
  /** The organization's department tree. */
  departments?: DepartmentNode | null
  /**
   * For filters of a list: capital letters don't matter in a part of a text, a region stands for all within it, and no star
   * is no rating.
   */
  isSearch?: boolean
}
