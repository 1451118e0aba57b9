// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { createRecordFilter, type ConditionContext, type FilterType } from '@/core/conditions'
import { createComponentModel, type Component } from '@/core/fields'
import { createItem, filterFields, operatorsOf, toConditions } from './filterItems'
import { toQuickConditions } from './quickFilters'

/**
 * Dates are read in a fixed zone eight hours ahead of UTC, so the expected days don't depend on
 * the machine that runs the tests.
 */
const coreContext = {
  locale: 'en-us' as const,
  translate: (key: string) => key,
  now: () => new Date(),
  timeZone: 'Asia/Hong_Kong',
}

const model = (component: Component) => createComponentModel({ id: 'field', ...component }, coreContext)

/** The values that pass what somebody has entered, as the platform reads it. */
function filter(component: Component, values: unknown[], ...conditions: ReturnType<typeof toConditions>) {
  // The id "field" ties three things together: this component, the condition's `componentId` and
  // the key under which each record holds its value.
  const context: ConditionContext = {
    components: [{ id: 'field', ...component }],
    ...coreContext,
    locale: 'en-us',
  }
  // The round trip through JSON drops properties that are undefined, such as the text of a missing
  // bound, so the filter gets what a request would carry.
  const passes = createRecordFilter(JSON.parse(JSON.stringify(conditions)), context)
  return values.filter((value) => passes({ id: 'record', field: value }))
}

// Each row ends with the values that pass and those that don't. An empty entry becomes a null
// text, which lets every listed value through. Percentages are typed as people read them: "7" is
// compared as 0.07, so 0.08 is greater and 0.07 is not; "50" as an upper bound still admits 0.5.
test.each<[Component, FilterType, entered: object, passing: unknown[], others: unknown[]]>([
  [{ type: 'TEXT' }, 'CONTAIN', { modelValue: ' tea ' }, ['green tea'], ['coffee']],
  [{ type: 'TEXT' }, 'EQUAL', { modelValue: '' }, ['tea', null], []],
  [{ type: 'MEMBER' }, 'EQUAL', { modelValue: [] }, [['ann'], null], []],
  [{ type: 'MEMBER' }, 'CONTAIN', { modelValue: [{ id: 'ann' }, { id: 'ben' }] }, [['ben']], [['eve']]],
  [{ type: 'AREA' }, 'EQUAL', { modelValue: { code: '81', name: 'x' } }, [{ code: '81' }], [{ code: '8' }]],
  [
    { type: 'REFERENCE_RECORD' },
    'CONTAIN',
    { modelValue: [{ rowId: 'r' }, { rowId: 's' }] },
    [['s']],
    [['t']],
  ],
  [{ type: 'DIGIT' }, 'RANGE', { minModelValue: '5' }, [5, 1e9], [4, null]],
  [{ type: 'DIGIT' }, 'EMPTY', {}, [null], [0]],
  [{ type: 'DIGIT', extra: { showPercent: true } }, 'GREATER', { modelValue: '7' }, [0.08, 1], [0.07, 0]],
  [{ type: 'FORMULA', extra: { showPercent: true } }, 'RANGE', { maxModelValue: '50' }, [0.5], [0.51]],
  [
    { type: 'DATE', extra: { dateFormatter: 'MINUTE' } },
    'EQUAL',
    { modelValue: [{ text: 'EXACT_DATE', day: '2024-05-01' }] },
    ['2024-05-01 00:00', '2024-05-01 23:59'],
    ['2024-05-02 00:00'],
  ],
])('%o %s %o', (component, filterType, entered, passing, others) => {
  // `createItem` picks the field's first operator, so the row's own operator has to come after it.
  const [condition] = toConditions([{ ...createItem(model(component)), filterType, ...entered }])
  // Filtering keeps the order, so the passing values must come first and in the same order as in
  // the row.
  expect(filter(component, [...passing, ...others], condition!)).toEqual(passing)
})

// The day range is given in UTC: 16:00 on April 30 is midnight of May 1 in the test's zone, and
// 15:59:59 on May 3 is that day's last second. Text matches by a part, a mail address only as a
// whole.
test.each<[Component, value: unknown, passing: unknown[], others: unknown[]]>([
  [{ type: 'TEXT' }, '  abc ', ['xabcx'], ['ab']],
  [{ type: 'MAIL' }, 'a@b.example', ['a@b.example'], ['aa@b.example']],
  [{ type: 'RATE' }, 0, [0, 3], []],
  [{ type: 'SINGLE_SELECT' }, [], [['x'], null], []],
  [
    { type: 'DATE', extra: { dateFormatter: 'DAY' } },
    ['2024-04-30T16:00:00.000Z', '2024-05-03T15:59:59.000Z'],
    ['2024-05-01', '2024-05-03'],
    ['2024-04-30', '2024-05-04'],
  ],
  [{ type: 'DATETIME' }, ['09:00', '10:00'], ['10:00:59'], ['10:01']],
  [{ type: 'FORMULA', extra: { computeType: 'CUSTOM' } }, '12', [12], [120]],
])('a quick filter of %o by %o', (component, value, passing, others) => {
  // No stars and an empty choice give no condition at all, and without conditions every value
  // passes.
  const conditions = toQuickConditions(model(component), value)
  expect(filter(component, [...passing, ...others], ...conditions)).toEqual(passing)
})

test('fields without values to ask for are left out, and linked ones are asked what they show', () => {
  const linked = (referenceComponent: Component | null) =>
    model({ type: 'REFERENCE_FIELD', referenceComponent })
  // What is left is the overlap of the linked field's own operators and those of a number.
  expect(operatorsOf(linked({ type: 'DIGIT' }))).toEqual(['EQUAL', 'NOT_EQUAL', 'EMPTY', 'NOT_EMPTY'])
  const fields = [
    linked(null),
    ...(['DIVIDER', 'ROLE', 'DATA_BARCODE', 'RICH_TEXT', 'IMAGE'] as const).map((type) => model({ type })),
    model({ type: 'TEXT', readable: false }),
  ]
  // The link has lost its field, the text isn't readable, and the others but the image are
  // excluded by type or have no operators.
  expect(filterFields(fields).map(({ type }) => type)).toEqual(['IMAGE'])
})
