/*
 * Runs the operators that each field type offers over a few sample values and compares the letters
 * of those that pass with the expected ones. A table joins types that behave alike with their
 * values, an operand and often a range, and becomes one test per type. Operands are wrapped as
 * conditions carry them, then go through `matchesConditions` with a bare field of that type. The
 * shared context fixes the clock, the time zone and the departments, so the outcome doesn't depend
 * on the day or the machine.
 */
import { expect, test } from 'vitest'
import type { Component, ComponentType } from '../fields/types.ts'
import { getFilterTypes, matchesConditions, type ConditionContext, type FilterType } from './index.ts'

interface Cases {
  types: ComponentType[]
  /** Values by the letter that stands for them below. `n` is an empty field. */
  values: Record<string, unknown>
  /** What they are compared with: one operand, or the two ends of a range. */
  operand: unknown
  /**
   * Needed where a type offers ranges. Both ends count as inside: from b to d, RANGE lets b, c and
   * d pass.
   */
  range?: [unknown, unknown]
  /** Which values each operator lets pass. */
  expected: Partial<Record<FilterType, string>>
}

/**
 * The empty field n passes each negation here, since a negation lets through whatever its plain
 * operator rejects, and no plain text operator accepts an empty field.
 */
const text: Cases = {
  types: ['TEXT', 'MAIL', 'TELEPHONE', 'SERIAL_NUMBER', 'CERTIFICATE', 'TEXT_COMB'],
  values: { a: 'tea', b: 'green tea', c: 'tea pot', n: null },
  operand: 'tea',
  expected: {
    EQUAL: 'a',
    NOT_EQUAL: 'bcn',
    CONTAIN: 'abc',
    NOT_CONTAIN: 'n',
    BEGIN_WITH: 'ac',
    NOT_BEGIN_WITH: 'bn',
    END_WITH: 'ab',
    NOT_END_WITH: 'cn',
    EMPTY: 'n',
    NOT_EMPTY: 'abc',
  },
}

/** From a to e in their order; compared with c, and with the range from b to d. */
const ordered: Cases['expected'] = {
  EQUAL: 'c',
  NOT_EQUAL: 'abden',
  GREATER: 'de',
  LESS: 'ab',
  GREATER_EQUAL: 'cde',
  LESS_EQUAL: 'abc',
  RANGE: 'bcd',
  NOT_RANGE: 'ae',
  EMPTY: 'n',
  NOT_EMPTY: 'abcde',
}

/** One, two, another, and two others; compared with the first. */
const elements: Cases['expected'] = {
  EQUAL: 'a',
  NOT_EQUAL: 'bcn',
  CONTAIN: 'ab',
  NOT_CONTAIN: 'cn',
  EMPTY: 'n',
  NOT_EMPTY: 'abc',
}

const presence: Cases['expected'] = { EMPTY: 'n', NOT_EMPTY: 'a' }

/**
 * Values and operands differ in form on purpose: the number 5 has to equal the operand '5', and
 * the text '7.5' has to count as a number too.
 */
const tables: Cases[] = [
  text,
  {
    types: ['DIGIT', 'FORMULA', 'SUMMARY'],
    values: { a: -3, b: 0, c: 5, d: '7.5', e: 1e9, n: '' },
    operand: '5',
    range: ['0', '7.5'],
    expected: ordered,
  },
  {
    types: ['DATE'],
    values: { a: '2024-04-30', b: '2024-05-01', c: '2024-05-15', d: '2024-05-20', e: '2025-05-15', n: null },
    operand: 'TODAY',
    range: ['2024-04-30T16:00:00.000Z', '2024-05-20T15:59:59.000Z'],
    expected: ordered,
  },
  {
    types: ['DATETIME'],
    values: { a: '08:59', b: '09:00', c: '12:30', d: '17:45:30', e: '23:59', n: null },
    operand: '12:30',
    range: ['09:00', '17:45'],
    expected: ordered,
  },
  {
    types: ['RATE'],
    values: { a: 3, b: 4, n: null },
    operand: 3,
    expected: { EQUAL: 'a', NOT_EQUAL: 'bn', EMPTY: 'n', NOT_EMPTY: 'ab' },
  },
  {
    types: ['SINGLE_SELECT', 'MULTIPLE_SELECT'],
    values: { a: ['x'], b: ['y', 'x'], c: ['y'], n: [] },
    operand: 'x',
    expected: { ...elements, CONTAIN_ALL: 'ab' },
  },
  {
    types: ['MEMBER', 'DEPARTMENT'],
    values: { a: [{ id: 'x' }], b: ['y', 'x'], c: [{ id: 'y' }], n: [] },
    operand: 'x',
    expected: {
      ...elements,
      // Department y lies below x.
      BELONG: 'abc',
      NOT_BELONG: 'n',
      CONTAIN_CHILDREN: 'abc',
      NOT_CONTAIN_CHILDREN: 'n',
    },
  },
  {
    types: ['REFERENCE_RECORD'],
    values: { a: [{ rowId: 'x' }], b: ['y', 'x'], c: ['y'], n: null },
    operand: 'x',
    expected: elements,
  },
  {
    types: ['AREA'],
    values: { a: { code: '81', name: 'x' }, b: { code: '82', name: 'x' }, n: null },
    operand: '81',
    expected: { EQUAL: 'a', NOT_EQUAL: 'bn', EMPTY: 'n', NOT_EMPTY: 'ab' },
  },
  {
    types: ['IMAGE', 'FILE', 'SIGNATURE', 'SUBFORM', 'LOCATION', 'RICH_TEXT'],
    values: { a: [{ id: 'x' }], n: null },
    operand: null,
    expected: presence,
  },
]

const context: ConditionContext = {
  components: [],
  // It is 15 May in Hong Kong, so TODAY meets value c. The zone also decides the range: 16:00 UTC
  // on 30 April is midnight of 1 May there, which lets b in and keeps a out.
  now: () => new Date('2024-05-15T10:30+08:00'),
  timeZone: 'Asia/Hong_Kong',
  locale: 'en-us',
  departments: { id: 'x', name: 'x', children: [{ id: 'y', name: 'y' }] },
}

test.each(tables.flatMap((cases) => cases.types.map((type) => ({ type, ...cases }))))(
  'every operator of $type',
  ({ type, values, operand, range = [], expected }) => {
    const field: Component = { id: 'field', type }
    const passing = getFilterTypes(type).map((filterType) => {
      // True for RANGE and NOT_RANGE alike, as both take two bounds in place of one operand.
      const isRange = filterType.endsWith('RANGE')
      const fixed = (entry: unknown) => ({ type: 'STATIC' as const, value: [{ text: entry }] })
      const value = isRange ? { type: 'MULTIPLE' as const, multiple: range.map(fixed) } : fixed(operand)
      // Letters come in the order in which `values` lists them, so the expected ones must keep it:
      // 'abden', with n last.
      const letters = Object.keys(values).filter((letter) =>
        matchesConditions({ field: values[letter] }, [{ componentId: 'field', filterType, value }], {
          ...context,
          components: [field],
        }),
      )
      // Even when no value passes, this is a string, so an offered operator that has no expected
      // letters fails against undefined.
      return [filterType, letters.join('')]
    })
    // All that the type offers, no more and no less.
    expect(Object.fromEntries(passing)).toEqual(
      Object.fromEntries(getFilterTypes(type).map((filterType) => [filterType, expected[filterType]])),
    )
  },
)
