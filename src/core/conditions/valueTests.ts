import type { Component, ComponentType } from '../fields/types.ts'
import { hasValue } from '../fields/emptiness.ts'
import { createListTest } from './listTest.ts'
import { createDateTest, createNumberTest, createTimeTest } from './orderTests.ts'
import { createTextTest } from './textTest.ts'
import type { ConditionContext, FilterType, FilterValue } from './types.ts'

export type ValueTest = (value: unknown) => boolean

export interface Comparison {
  filterType: FilterType
  operand: FilterValue | undefined
  /** The plain field whose kind of value is tested. */
  field: Component
  context: ConditionContext
}

const opposites: Partial<Record<FilterType, FilterType>> = {
  NOT_EQUAL: 'EQUAL',
  NOT_CONTAIN: 'CONTAIN',
  NOT_BEGIN_WITH: 'BEGIN_WITH',
  NOT_END_WITH: 'END_WITH',
  NOT_RANGE: 'RANGE',
  NOT_BELONG: 'BELONG',
  NOT_CONTAIN_CHILDREN: 'CONTAIN_CHILDREN',
}

/** Undefined when the type doesn't know the operator, or when the operand makes no sense: no value passes then. */
export function createValueTest(comparison: Comparison): ValueTest | undefined {
  const { filterType, field } = comparison
  const opposite = opposites[filterType]
  const test = testsByType.get(field.type)?.({ ...comparison, filterType: opposite ?? filterType })
  if (!test || !opposite) return test
  // An empty field is unequal to everything, but it lies on neither side of a range.
  if (filterType === 'NOT_RANGE') return (value) => hasValue(value) && !test(value)
  return (value) => !test(value)
}

const testsByType = new Map<ComponentType, (comparison: Comparison) => ValueTest | undefined>([
  ['TEXT', createTextTest],
  ['TELEPHONE', createTextTest],
  ['DIGIT', createNumberTest],
  ['RATE', createNumberTest],
  ['DATE', createDateTest],
  ['DATETIME', createTimeTest],
  ['SINGLE_SELECT', createListTest],
  ['MULTIPLE_SELECT', createListTest],
  ['MEMBER', createListTest],
  ['DEPARTMENT', createListTest],
  ['REFERENCE_RECORD', createListTest],
  ['AREA', createListTest],
])
