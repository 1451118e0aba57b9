/*
 * Runs business rules against a small form and checks what they say about fields and columns, then
 * how that combines with a user's permission. The helpers build conditions, actions and rules, and
 * `run` feeds them to `doBizRules` with one amount. The flag cases pass the resulting effects on
 * to `combineFlags`.
 */
import { expect, test } from 'vitest'
import type { ConditionContext, FilterCondition } from '../conditions/index.ts'
import { combineFlags, doBizRules, type BusinessRule, type RuleAction } from './index.ts'

const context: ConditionContext = {
  components: [
    { id: 'amount', type: 'DIGIT' },
    { id: 'delivery', type: 'TEXT' },
    {
      id: 'lines',
      type: 'SUBFORM',
      referenceWorksheetComponents: [
        { id: 'price', type: 'DIGIT' },
        { id: 'createdAt', type: 'DATE', systemFlag: true },
      ],
    },
  ],
  now: () => new Date('2024-03-15T00:00+08:00'),
  timeZone: 'Asia/Hong_Kong',
  locale: 'en-us',
}

const above = (limit: number, spliceType: 'AND' | 'OR' = 'AND'): FilterCondition => ({
  componentId: 'amount',
  filterType: 'GREATER',
  spliceType,
  value: { type: 'STATIC', value: [{ text: limit }] },
})

const on = (type: RuleAction['type'], componentId: string, rest = {}): RuleAction => ({
  type,
  componentIds: [{ componentId }],
  ...rest,
})

const rule = (conditions: FilterCondition[], ...actions: RuleAction[]): BusinessRule => ({
  enable: true,
  conditions,
  actions,
})

/**
 * With the default of 500, limits of 100 and 400 are exceeded and 900 is not; the cases below rely
 * on this.
 */
const run = (rules: BusinessRule[], amount = 500) => doBizRules(rules, { amount }, context)

test('a rule speaks only while its conditions hold', () => {
  const error = on('ERROR', 'amount', { message: 'Too much' })
  expect(run([rule([above(100), above(400)], error)]).fields).toEqual({ amount: { error: 'Too much' } })
  expect(run([rule([above(100), above(900)], error)]).fields).toEqual({})
  // The first condition's `spliceType` decides for the whole list, so with OR the limit of 100 is
  // enough although 900 fails.
  expect(run([rule([above(100, 'OR'), above(900, 'OR')], error)]).fields.amount).toBeDefined()
  // A rule without conditions never fires, rather than holding at all times.
  expect(run([rule([], error)]).fields).toEqual({})
  expect(run([{ ...rule([above(100)], error), enable: false }]).fields).toEqual({})
})

test('columns of a sub-form change alone, those of the system never', () => {
  const action: RuleAction = {
    type: 'READONLY',
    componentIds: [{ componentId: 'lines', childComponentIds: ['price', 'createdAt'] }],
  }
  expect(run([rule([above(100)], action)])).toMatchObject({
    fields: {},
    columns: { lines: { price: { editable: false } } },
  })
})

const all = { readable: true, editable: true, required: true }

// Effects on one field are merged, so REQUIRED and READONLY give the same flags in either order:
// both are recorded, and the lock then cancels the duty to fill in. `as const` keeps the action
// names as literal types, which `on` demands.
test.each([
  ['nothing', [], all, all],
  [
    'nothing, on a locked field',
    [],
    { ...all, editable: false },
    { ...all, editable: false, required: false },
  ],
  ['HIDE', ['HIDE'], all, { readable: false, editable: true, required: false }],
  [
    'READONLY after REQUIRED',
    ['REQUIRED', 'READONLY'],
    all,
    { readable: true, editable: false, required: false },
  ],
  [
    'REQUIRED after READONLY',
    ['READONLY', 'REQUIRED'],
    all,
    { readable: true, editable: false, required: false },
  ],
  ['REQUIRED', ['REQUIRED'], { ...all, required: false }, all],
  [
    'REQUIRED, on a hidden field',
    ['REQUIRED'],
    { ...all, readable: false },
    { ...all, readable: false, required: false },
  ],
] as const)('%s', (_, types, permission, expected) => {
  // Each type gets a rule of its own, so the order of the list is the order in which the effects
  // are applied. An empty list leaves no effects for the field, and `combineFlags` falls back to
  // the permission.
  const rules = types.map((type) => rule([above(100)], on(type, 'delivery')))
  expect(combineFlags(permission, run(rules).fields.delivery)).toEqual(expected)
})
