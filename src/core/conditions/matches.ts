import { hasValue, isFilledIn } from '../fields/emptiness.ts'
import { readPresent } from '../fields/records.ts'
import { systemFields } from '../fields/systemFields.ts'
import type { FieldValues } from '../fields/types.ts'
import { getTestedField } from './components.ts'
import { getEntries, isUnfinished } from './operands.ts'
import { resolveConditionValues } from './resolve.ts'
import type { ConditionContext, FilterCondition, FilterType } from './types.ts'
import { createValueTest, type ValueTest } from './valueTests.ts'

/**
 * Whether a record passes a test. A saved record carries its `id` beside its values.
 * `source` gives the values that conditions refer to, when these aren't the record's own.
 */
export type RecordTest = (values: FieldValues, source?: FieldValues) => boolean

/** Tests one record. No conditions, no objection. */
export function matchesConditions(
  values: FieldValues,
  conditions: readonly FilterCondition[],
  context: ConditionContext,
) {
  return createRecordTest(conditions, context)(values)
}

/** Prepares conditions once, to test many records with them. The first condition's `spliceType` joins them all. */
export function createRecordTest(
  conditions: readonly FilterCondition[],
  context: ConditionContext,
  spliceType = conditions[0]?.spliceType,
): RecordTest {
  if (conditions.some((condition) => condition.value?.custom)) {
    return (values, source = values) =>
      createPlainTest(resolveConditionValues(conditions, source, context), context, spliceType)(values)
  }
  return createPlainTest(conditions, context, spliceType)
}

/**
 * The filter of a list of records. A condition without a value filters nothing. Each is joined to those
 * before it by its own word, so that a quick filter narrows down what the user's other conditions have found.
 */
export function createRecordFilter(
  conditions: readonly FilterCondition[],
  context: ConditionContext,
): RecordTest {
  const joined = conditions
    .filter((condition) => !isUnfinished(condition))
    .map((condition) => ({
      test: createRecordTest([condition], context),
      isAlternative: condition.spliceType === 'OR',
    }))
  return (values, source) =>
    joined.reduce(
      (passes, { test, isAlternative }, index) =>
        // What the conditions before it have decided already isn't asked again.
        index > 0 && passes === isAlternative ? passes : test(values, source),
      true,
    )
}

function createPlainTest(
  conditions: readonly FilterCondition[],
  context: ConditionContext,
  spliceType: FilterCondition['spliceType'],
): RecordTest {
  const tests = conditions.map((condition) => createConditionTest(condition, context))
  if (spliceType === 'OR' && tests.length > 0) return (values) => tests.some((test) => test(values))
  return (values) => tests.every((test) => test(values))
}

function createConditionTest(condition: FilterCondition, context: ConditionContext): RecordTest {
  const { componentId } = condition
  const test = createFieldTest(condition, context)
  if (!systemFields.has(componentId)) return (values) => test(readPresent(values, componentId))
  // Before the first save, the system's fields aren't even empty: no condition on them holds.
  return (values) => Boolean(values.id) && test(readPresent(values, componentId))
}

function createFieldTest(condition: FilterCondition, context: ConditionContext): ValueTest {
  const { componentId, componentType, value } = condition
  const field = getTestedField(componentId, componentType, context.components)
  const isPresent = (fieldValue: unknown) =>
    context.isSearch ? isFilledIn(field, fieldValue) : hasValue(fieldValue)
  const isFilled = systemFields.has(componentId) ? isSomebody : isPresent
  const filterType = withoutOperand(condition) ?? condition.filterType
  if (filterType === 'EMPTY') return (fieldValue) => !isFilled(fieldValue)
  if (filterType === 'NOT_EMPTY') return isFilled

  // What it refers to doesn't exist.
  if (value?.custom) return () => false
  return (field && createValueTest({ filterType, operand: value, field, context })) ?? (() => false)
}

const comparisonsWithNothing: Partial<Record<FilterType, FilterType>> = {
  EQUAL: 'EMPTY',
  CONTAIN: 'EMPTY',
  NOT_EQUAL: 'NOT_EMPTY',
}

/** To be equal to an empty field is to be empty. */
function withoutOperand({ filterType, value }: FilterCondition) {
  return value?.custom || getEntries(value).length > 0 ? undefined : comparisonsWithNothing[filterType]
}

/** Records that a visitor or a workflow made name a member who doesn't exist. */
function isSomebody(value: unknown) {
  const [member] = [value].flat() as ({ virtualFlag?: boolean } | null | undefined)[]
  return hasValue(value) && !member?.virtualFlag
}
