/*
 * Checks `isEnabled` from outside: a table runs one condition against one value, and a second test
 * covers how several conditions are joined. `condition` builds a condition in the shape that its
 * operator reads, and `run` puts the value in field `a` of a record that has no other field.
 */
import { expect, it } from 'vitest'
import type { FilterType } from '../conditions/types'
import type { ComponentType, FieldValue } from '../fields/types'
import { isEnabled, type ActionCondition } from './index'

const clock = { now: () => new Date('2024-01-05T12:00+08:00'), timeZone: 'Asia/Hong_Kong' }

const condition = (
  componentType: ComponentType,
  filterType: FilterType,
  ...texts: unknown[]
): ActionCondition => {
  // This also catches NOT_RANGE. Bounds go into `multiple`, one entry per bound, where the other
  // operators read a flat `value`.
  const isRange = filterType.endsWith('RANGE')
  const value = isRange
    ? { multiple: texts.map((text) => ({ value: [{ text }] })) }
    : { value: texts.map((text) => ({ text })) }
  return { componentId: 'a', componentType, filterType, spliceType: 'AND', value }
}

const run = (value: FieldValue, ...showFilters: ActionCondition[]) =>
  isEnabled({ showType: 'CONDITION', showFilters }, { a: value }, clock)

it.each<[FieldValue, ComponentType, FilterType, unknown[], boolean]>([
  [5, 'DIGIT', 'EQUAL', ['5'], true],
  [5, 'DIGIT', 'GREATER', ['10'], false],
  [5, 'DIGIT', 'RANGE', [1, 5], true],
  [5, 'DIGIT', 'NOT_RANGE', [1, 5], false],
  [5, 'DIGIT', 'RANGE', [], false],
  [0, 'DIGIT', 'EMPTY', [], false],
  ['2024-01-05 10:00', 'DATE', 'EQUAL', ['2024-01-05'], false],
  ['2024-01-05 10:00', 'DATE', 'GREATER', ['2024-01-05'], true],
  ['09:30', 'DATETIME', 'GREATER', ['09:00'], true],
  [null, 'TEXT', 'NOT_EQUAL', ['x'], true],
  [null, 'TEXT', 'EQUAL', ['x'], false],
  [null, 'TEXT', 'NOT_BEGIN_WITH', ['x'], false],
  ['tea pot', 'TEXT', 'CONTAIN', ['pot'], true],
  ['tea', 'TEXT', 'EQUAL', [], false],
  [[], 'SINGLE_SELECT', 'NOT_EQUAL', ['x'], true],
  [['x'], 'SINGLE_SELECT', 'EMPTY', [], false],
  [['x', 'y'], 'SINGLE_SELECT', 'NOT_EMPTY', [], false],
  [['x', 'y'], 'MULTIPLE_SELECT', 'CONTAIN', ['y', 'z'], true],
  [[{ id: 'grace' }], 'MEMBER', 'NOT_CONTAIN', ['grace'], false],
  [{}, 'AREA', 'EMPTY', [], false],
  [{ code: '1' }, 'AREA', 'EQUAL', [{ code: '1' }], true],
  [null, 'LOCATION', 'NOT_EQUAL', [], false],
])('%j as %s is %s %j: %s', (value, type, filterType, texts, isMet) => {
  expect(run(value, condition(type, filterType, ...texts))).toBe(isMet)
})

it('joins conditions as the second one says; what a record lacks says nothing', () => {
  const met = condition('DIGIT', 'EQUAL', 5)
  const unmet = condition('DIGIT', 'EQUAL', 6)
  const or = (one: ActionCondition): ActionCondition => ({ ...one, spliceType: 'OR' })
  // The OR stands on the first condition and isn't read; the second one says AND, so the unmet 6
  // decides.
  expect(run(5, or(met), unmet)).toBe(false)
  expect(run(5, unmet, or(met), unmet)).toBe(true)

  const missing = { ...unmet, componentId: 'b' }
  // Without a verdict, AND holds as `every` of an empty list, while OR fails as `some` of it.
  expect(run(5, missing)).toBe(true)
  expect(run(5, missing, missing)).toBe(true)
  expect(run(5, missing, or(missing))).toBe(false)
})
