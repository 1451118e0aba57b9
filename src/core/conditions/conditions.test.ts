/*
 * Checks how conditions on record fields are evaluated, with every date and person pinned to one
 * fixed context. Small builders make operands and conditions, and `matches` wraps a single value
 * in a record and asks `matchesConditions` about it. Two tables cover plain operands and
 * references to other fields. The tests after them cover how conditions are joined, how a list
 * filter treats unfinished ones, how references are resolved before sending, and how stored text
 * is parsed. The tables rely on ids in the shared component list, so a change there can alter many
 * rows.
 */
import { expect, test } from 'vitest'
import type { Component, DepartmentNode, FieldValues } from '../fields/types.ts'
import {
  createRecordFilter,
  getFilterTypes,
  matchesConditions,
  parseConditions,
  resolveConditionValues,
} from './index.ts'
import type { ConditionContext, FilterCondition, FilterType, FilterValue } from './types.ts'

/**
 * `b` and `b2` share the label Blue, and choices are compared by label: wanted `r` and `b` become
 * Red and Blue, so a record with `b2` and `r` is equal to them. The scores are used where a number
 * is compared with this field: `r` and `b` give 1 + 2 = 3. The flagged option stands for texts
 * such as `other:mauve`.
 */
const options = [
  { key: 'r', value: 'Red', score: 1 },
  { key: 'b', value: 'Blue', score: 2 },
  { key: 'b2', value: 'Blue', score: 4 },
  { key: 'o', value: 'Other', customOtherFlag: true },
]
/**
 * The ids `deleted` and `gone` must stay out of this list, because rows below use them as fields
 * that don't exist. `linkedNumber` has to compare by the type of its referenced component: as
 * numbers 10 is greater than 9, as texts it wouldn't be.
 */
const components: Component[] = [
  { id: 'text', type: 'TEXT' },
  { id: 'number', type: 'DIGIT' },
  { id: 'stars', type: 'RATE' },
  { id: 'day', type: 'DATE', extra: { dateFormatter: 'DAY' } },
  { id: 'day2', type: 'DATE', extra: { dateFormatter: 'DAY' } },
  { id: 'minute', type: 'DATE', extra: { dateFormatter: 'MINUTE' } },
  { id: 'year', type: 'DATE', extra: { dateFormatter: 'YEAR' } },
  { id: 'time', type: 'DATETIME' },
  { id: 'color', type: 'MULTIPLE_SELECT', extra: { enableScoreFlag: true, options } },
  { id: 'member', type: 'MEMBER' },
  { id: 'department', type: 'DEPARTMENT' },
  { id: 'area', type: 'AREA' },
  { id: 'link', type: 'REFERENCE_RECORD' },
  { id: 'picture', type: 'IMAGE' },
  { id: 'lines', type: 'SUBFORM' },
  { id: 'place', type: 'LOCATION' },
  { id: 'linkedNumber', type: 'REFERENCE_FIELD', referenceComponent: { id: 'n', type: 'DIGIT' } },
  { id: 'due', type: 'FORMULA', extra: { computeType: 'ADD_SUB', format: 'DATE' } },
]

/**
 * The name repeats the id, since branches are matched by id alone.
 */
const branch = (id: string, ...children: DepartmentNode[]): DepartmentNode => ({ id, name: id, children })

/** A Wednesday, in Hong Kong. */
const context: ConditionContext = {
  components,
  // A fixed moment keeps the shortcuts repeatable. Wednesday is day 3, and with weeks starting on
  // Monday (3 - 1 + 7) % 7 = 2 days are taken off, so this week runs from 13 to 19 May. The zone
  // matters too: 16:00 UTC on 14 May is already midnight of 15 May here.
  now: () => new Date('2024-05-15T10:30+08:00'),
  timeZone: 'Asia/Hong_Kong',
  locale: 'zh-cn',
  currentUser: { id: 'me' },
  departments: branch('all', branch('sales', branch('north')), branch('it')),
}

/**
 * Without arguments this gives no entries at all, which counts as comparing with nothing.
 * `fixed(null)` gives one entry without a text, which counts as unfinished. The tests depend on
 * that difference.
 */
const fixed = (...texts: unknown[]): FilterValue => ({
  type: 'STATIC',
  value: texts.map((text) => ({ text })),
})
/**
 * Both bounds are present even when left out, so `range('0')` is open above and accepts 99. With
 * one part only, `getBounds` would use the lower bound as the upper one too.
 */
const range = (lower?: unknown, upper?: unknown): FilterValue => ({
  type: 'MULTIPLE',
  multiple: [fixed(lower), fixed(upper)],
})
/**
 * The name is the id of another field, or a word such as `CURRENT_USER`.
 */
const custom = (name: string): FilterValue => ({ type: 'CUSTOM', custom: `<${name}>` })

const condition = (componentId: string, filterType: FilterType, value?: FilterValue): FilterCondition => ({
  componentId,
  filterType,
  value,
  spliceType: 'AND',
})

/**
 * The record gets an `id` because conditions on system fields such as `createdAt` hold for no
 * record without one.
 */
function matches(
  value: unknown,
  id: string,
  filterType: FilterType,
  operand?: FilterValue,
  others: FieldValues = {},
) {
  // The tested value is spread last, so it wins over a field of the same id in `others`. No
  // separate source is passed, so references are looked up in this same record.
  return matchesConditions(
    { id: 'record', ...others, [id]: value },
    [condition(id, filterType, operand)],
    context,
  )
}

// Each row lists values that must pass and values that must not. Empty values deserve care: a text
// field without a value passes NOT_EQUAL, while a number field without one fails NOT_EQUAL and
// NOT_RANGE. An operand that can't be read, such as `many` for a number, matches nothing even when
// negated. For counted days, PAST_NUMBER_OF_DAYS with 2 spans 13 to 14 May and leaves today out.
test.each<
  [
    id: string,
    filterType: FilterType,
    operand: FilterValue | undefined,
    matching: unknown[],
    others: unknown[],
  ]
>([
  ['text', 'EQUAL', fixed('ab'), ['ab'], ['Ab', 'abc', '', null]],
  ['text', 'NOT_EQUAL', fixed('ab'), ['abc', '', undefined], ['ab']],
  ['text', 'CONTAIN', fixed('a', 'z'), ['bar', 'z'], ['b', null]],
  ['text', 'NOT_CONTAIN', fixed('a'), ['b', null], ['bar']],
  ['text', 'BEGIN_WITH', fixed('a'), ['ab'], ['ba', '']],
  ['text', 'NOT_END_WITH', fixed('a'), ['ab', ''], ['ba']],
  ['text', 'NOT_EQUAL', custom('gone'), [], ['a', '']],
  ['text', 'EMPTY', undefined, ['', null, undefined], ['a']],

  ['number', 'EQUAL', fixed('0'), [0, '0', '0.0'], [null, '', 1]],
  ['number', 'NOT_EMPTY', undefined, [0, 5], [null, '']],
  ['number', 'LESS', fixed(5), [0, -1, '4'], [5, null, '']],
  ['number', 'RANGE', range('0', '10'), [0, 10, '5'], [-1, 11, null]],
  ['number', 'RANGE', range('0'), [0, 99], [-1, null]],
  ['number', 'RANGE', { type: 'STATIC', value: [fixed(1), fixed(2)] }, [1, 2], [0, 3]],
  ['number', 'NOT_RANGE', range(1, 10), [0, 11], [1, 10, null]],
  ['number', 'NOT_EQUAL', fixed('many'), [], [1, null]],
  ['linkedNumber', 'GREATER', fixed(9), [10, '11'], [9, 1]],
  ['stars', 'EQUAL', fixed('3'), [3], [2]],

  [
    'day',
    'EQUAL',
    fixed('TODAY'),
    ['2024-05-15', '2024-05-14T16:00:00.000Z'],
    ['2024-05-14', '2024-05-15T16:00:00.000Z'],
  ],
  ['minute', 'EQUAL', fixed('TODAY'), ['2024-05-15 00:00', '2024-05-15 23:59'], ['2024-05-16 00:00']],
  ['year', 'EQUAL', fixed('TODAY'), ['2024'], ['2023']],
  ['minute', 'EQUAL', fixed('2024-05-20'), ['2024-05-20 14:00'], ['2023-05-20 14:00', null]],
  ['minute', 'GREATER', fixed('2024-05-20'), ['2024-05-21 00:00'], ['2024-05-20 23:59']],
  ['day', 'EQUAL', fixed('THIS_WEEK'), ['2024-05-13', '2024-05-19'], ['2024-05-12', '2024-05-20']],
  ['day', 'EQUAL', fixed('PAST_MONTH'), ['2024-04-01', '2024-04-30'], ['2024-05-01', '2024-03-31']],
  ['day', 'EQUAL', fixed('LAST_MONTH'), ['2024-04-01', '2024-04-30'], ['2024-05-01', '2024-03-31']],
  ['day', 'LESS', fixed('THIS_YEAR'), ['2023-12-31'], ['2024-01-01', '2025-01-01', null]],
  ['day', 'EQUAL', fixed('NE_MONTH_FROM_NOW'), ['2024-06-15'], ['2024-06-14']],
  ['day', 'EQUAL', { value: [{ text: 'NUMBER_OF_DAYS_AGO', day: '2' }] }, ['2024-05-13'], ['2024-05-14']],
  [
    'day',
    'EQUAL',
    { value: [{ text: 'PAST_NUMBER_OF_DAYS', day: '2' }] },
    ['2024-05-13', '2024-05-14'],
    ['2024-05-15'],
  ],
  [
    'day',
    'EQUAL',
    { value: [{ text: 'EXACT_DATE', day: '2024-05-01T16:00:00.000Z' }] },
    ['2024-05-02'],
    ['2024-05-01'],
  ],
  ['day', 'NOT_EQUAL', fixed('someday'), [], ['2024-05-02', null]],
  [
    'minute',
    'RANGE',
    range('2024-05-01T02:00:00.000Z', '2024-05-02T02:00:00.000Z'),
    ['2024-05-01 10:00', '2024-05-02 10:00'],
    ['2024-05-01 09:59', '2024-05-02 10:01'],
  ],
  ['due', 'EQUAL', fixed('TOMORROW'), ['2024-05-16'], ['2024-05-15']],
  [
    'createdAt',
    'EQUAL',
    fixed('YESTERDAY'),
    ['2024-05-14 23:59:59', '2024-05-14T00:00:00.000Z'],
    ['2024-05-15 00:00:00'],
  ],
  ['time', 'EQUAL', fixed('09:30'), ['09:30:59', '09:30'], ['09:31', null]],
  ['time', 'RANGE', range('09:00', '10:00'), ['09:00', '10:00:30'], ['08:59', '10:01']],

  ['color', 'EQUAL', fixed('r', 'b'), [['b2', 'r']], [['r'], ['r', 'b', 'o'], []]],
  ['color', 'CONTAIN', fixed('o'), [['r', 'other:mauve'], 'o'], [['r']]],
  ['color', 'CONTAIN_ALL', fixed('r', 'b'), [['r', 'b', 'o']], [['r']]],
  ['color', 'NOT_CONTAIN', fixed('r'), [['b'], null], [['r']]],
  [
    'member',
    'EQUAL',
    fixed('me'),
    [[{ id: 'me', nickname: 'Ann' }], ['me']],
    [[{ id: 'you' }], [{ id: 'me' }, { id: 'you' }]],
  ],
  ['member', 'CONTAIN', { value: [{ text: 'Ann', fields: { targetId: 'me' } }] }, [[{ id: 'me' }]], [[]]],
  ['member', 'EQUAL', fixed('CURRENT_USER'), [[{ id: 'me' }]], [[{ id: 'you' }], []]],
  ['ownerBy', 'EMPTY', undefined, [[{ id: 'x', virtualFlag: true }], []], [[{ id: 'me' }]]],
  [
    'department',
    'BELONG',
    fixed('sales'),
    [[{ id: 'sales' }], [{ id: 'north' }]],
    [[{ id: 'it' }], [{ id: 'all' }], []],
  ],
  ['department', 'NOT_CONTAIN_CHILDREN', fixed('sales'), [[{ id: 'it' }], []], [[{ id: 'north' }]]],
  ['area', 'EQUAL', fixed('81'), [{ code: '81', id: 5, name: 'Hong Kong' }], [{ code: '82' }, null]],
  ['link', 'CONTAIN', fixed('r1'), [[{ rowId: 'r1', id: 'x' }], ['r1']], [[{ rowId: 'r2' }]]],
  ['rowId', 'CONTAIN', fixed('r1', 'r2'), ['r2'], ['r3']],
  ['picture', 'NOT_EMPTY', undefined, [[{ id: 'f' }]], [[], null]],
  ['lines', 'EMPTY', undefined, [[{ rowId: 'r', operateType: 'DELETE' }], []], [[{ rowId: 'r' }]]],
  ['deleted', 'NOT_EQUAL', fixed('a'), [], ['b', null]],
])('%s %s %o', (id, filterType, operand, matching, others) => {
  // Comparing the leftovers with an empty list makes a failure show the very values that went
  // wrong.
  expect(matching.filter((value) => !matches(value, id, filterType, operand))).toEqual([])
  // Without this half, a test that accepts everything would pass.
  expect(others.filter((value) => matches(value, id, filterType, operand))).toEqual([])
})

// The operand is another field of the same record, converted to suit the tested one: a member
// gives a nickname to a text, a minute gives its day. Two empty fields are equal, but a reference
// to an unknown field stays unresolved and makes the condition false.
test.each<[id: string, value: unknown, operand: FilterValue, others: FieldValues, expected: boolean]>([
  ['number', 0, custom('stars'), { stars: 0 }, true],
  ['number', '', custom('stars'), { stars: null }, true],
  ['number', 5, custom('stars'), { stars: null }, false],
  ['number', 3, custom('color'), { color: ['r', 'b'] }, true],
  ['day', '2024-05-15', custom('day2'), { day2: '2024-05-14T16:00:00.000Z' }, true],
  ['text', 'Ann', custom('member'), { member: [{ id: 'me', nickname: 'Ann' }] }, true],
  ['text', '2024-05-15', custom('minute'), { minute: '2024-05-15 10:00' }, true],
  ['text', 'Pier 7', custom('place'), { place: { title: 'Shop', address: 'Pier 7' } }, true],
  ['member', [{ id: 'me' }], custom('CURRENT_USER'), {}, true],
  ['member', [], custom('NULL'), {}, true],
  ['text', '', custom('deleted'), {}, false],
])('%s = %o against %o of %o: %s', (id, value, operand, others, expected) => {
  expect(matches(value, id, 'EQUAL', operand, others)).toBe(expected)
})

test('a field differs from an empty one by being filled in', () => {
  for (const [id, value] of Object.entries({ number: 5, day: '2024-05-15', text: 'a', color: ['r'] })) {
    // `stars` isn't in the record, so NOT_EQUAL turns into NOT_EMPTY: 5 passes, and null doesn't
    // differ from another empty field.
    expect([value, null].map((own) => matches(own, id, 'NOT_EQUAL', custom('stars')))).toEqual([true, false])
  }
})

test('the first condition says whether all or any must match', () => {
  const both = [condition('number', 'EQUAL', fixed(1)), condition('text', 'EQUAL', fixed('a'))]
  // Only the first condition gets OR. The second keeps AND, which shows that its word is ignored
  // here.
  const either = both.map((each, index) => ({ ...each, spliceType: index ? 'AND' : 'OR' }) as FilterCondition)
  expect(matchesConditions({ number: 1, text: 'b' }, both, context)).toBe(false)
  expect(matchesConditions({ number: 1, text: 'b' }, either, context)).toBe(true)
  expect(matchesConditions({ number: 2, text: 'b' }, either, context)).toBe(false)
  // Values nested under `fields` are found as well as those at the top level.
  expect(matchesConditions({ fields: { number: 1, text: 'a' } }, both, context)).toBe(true)
})

test('nobody created a record that was never saved', () => {
  for (const filterType of ['EMPTY', 'NOT_EMPTY'] as const) {
    // Both opposites are false, so neither can be computed by negating the other.
    expect(matchesConditions({}, [condition('createdBy', filterType)], context)).toBe(false)
  }
})

test('a filter without a value filters nothing, emptiness excepted', () => {
  const records = [{ number: 1 }, { number: null }]
  const count = (...conditions: FilterCondition[]) =>
    records.filter((record) => createRecordFilter(conditions, context)(record)).length
  expect(count()).toBe(2)
  expect(count(condition('number', 'EQUAL', fixed(null)))).toBe(2)
  expect(count(condition('number', 'RANGE', range()))).toBe(2)
  // The shortcut has a text but lacks its number of days, so it is dropped as unfinished.
  expect(count(condition('day', 'EQUAL', fixed('NEXT_NUMBER_OF_DAYS')))).toBe(2)
  expect(count(condition('number', 'EMPTY', fixed(null)))).toBe(1)
  // The unfinished condition is dropped before joining, so the second one becomes the first and
  // decides alone: only the record with 1 passes.
  expect(
    count(
      { ...condition('text', 'EQUAL', fixed(null)), spliceType: 'OR' },
      condition('number', 'EQUAL', fixed(1)),
    ),
  ).toBe(1)
})

test('people find a sum by the figure that it shows, and rules ask for what it holds', () => {
  const sum: Component = { id: 'sum', type: 'SUMMARY', extra: { type: 'SUM', point: 1 } }
  const asked: FilterCondition = { componentId: 'sum', filterType: 'EQUAL', value: fixed('16.7') }
  // The record holds 16.6667, which one decimal shows as 16.7. Only `isSearch` differs between the
  // two runs.
  const finds = (isSearch: boolean) =>
    createRecordFilter([asked], { ...context, components: [sum], isSearch })({ sum: 16.6667 })
  expect([finds(true), finds(false)]).toEqual([true, false])
})

test('each condition of a filter is joined by its own word to those before it', () => {
  const any = (number: number): FilterCondition => ({
    ...condition('number', 'EQUAL', fixed(number)),
    spliceType: 'OR',
  })
  // Evaluation goes from left to right: (1 or 2) and `a`. For 3 with `a` both alternatives fail,
  // and the AND then keeps false. If the first word joined them all, as in `matchesConditions`,
  // that record would pass.
  const filter = createRecordFilter([any(1), any(2), condition('text', 'EQUAL', fixed('a'))], context)
  const records = [1, 2, 3].flatMap((number) => ['a', 'b'].map((text) => ({ number, text })))
  expect(records.filter((record) => filter(record))).toEqual([
    { number: 1, text: 'a' },
    { number: 2, text: 'a' },
  ])
})

test('references become plain values before a list is sent', () => {
  const conditions = [
    condition('member', 'CONTAIN', custom('department')),
    condition('owner', 'EQUAL', custom('CURRENT_USER')),
    condition('link', 'EQUAL', custom('link')),
    condition('text', 'EQUAL', custom('gone')),
    condition('text', 'EQUAL', fixed('a')),
  ]
  const values = { department: [{ id: 'it' }, { id: 'sales' }], link: [] }
  // Order and number of conditions are kept. The empty `link` becomes an operand without entries,
  // which still asks for emptiness, while the unknown `gone` keeps its reference and so matches
  // nothing.
  expect(resolveConditionValues(conditions, values, context).map(({ value }) => value)).toEqual([
    fixed('it', 'sales'),
    fixed('me'),
    fixed(),
    custom('gone'),
    fixed('a'),
  ])
})

test('only well-formed lists are read', () => {
  // The upper bound's undefined text vanishes in JSON, so the parser must accept an entry that is
  // an empty object.
  const conditions = [condition('text', 'EQUAL', range('a'))]
  expect(parseConditions(JSON.stringify(conditions))).toMatchObject([
    { componentId: 'text', filterType: 'EQUAL' },
  ])
  expect(parseConditions('')).toEqual([])
  // `constructor` is a name that plain objects inherit, so operators must not be looked up through
  // the prototype. In the last text, the list of entries is a bare string.
  for (const text of [
    '{',
    '{}',
    '[null]',
    '[{"componentId":"a","filterType":"constructor"}]',
    '[{"componentId":"a","filterType":"EQUAL","value":{"value":"x"}}]',
  ]) {
    // Bad input gives undefined instead of throwing, so a caller can tell it from a list without
    // conditions.
    expect(parseConditions(text)).toBeUndefined()
  }
})

test('a new condition starts with the first operator of its field type', () => {
  // The order is checked too, since the first operator is the default.
  expect(getFilterTypes('IMAGE')).toEqual(['EMPTY', 'NOT_EMPTY'])
  expect(getFilterTypes('TEXT')[0]).toBe('EQUAL')
  // A type without operators has no first one either, so callers must expect an empty list.
  expect(getFilterTypes('ROLE')).toEqual([])
})
