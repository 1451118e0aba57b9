/*
 * Decides whether a field's value meets one condition of an action. `judge` picks a family by the
 * component type, and the family answers in a fixed order: an empty value by its `whenEmpty` list
 * alone, then `accepts`, then the test for the operator. The tests come from small factories,
 * `some`, `none`, `ordered` and `inRange`, which read the wanted entries from the condition. An
 * undefined verdict isn't a failed one: `isEnabled` drops it before it joins the rest.
 */
import { getBounds, getEntries } from '../conditions/operands.ts'
import type { FilterEntry, FilterType } from '../conditions/types.ts'
import type { ComponentType, FieldValue } from '../fields/types.ts'
import { parseDateValue, type Clock } from '../time/index.ts'
import type { ActionCondition } from './types.ts'

/** Whether a value is as one entry of a condition wants it. */
type Comparison = (value: unknown, wanted: unknown) => boolean
type Test = (value: unknown, condition: ActionCondition, clock: Clock) => boolean
type Tests = Partial<Record<FilterType, Test>>

/** How the conditions of an action read one kind of field. They are stricter than filters: a day isn't its hours. */
interface Family {
  isEmpty(value: unknown): boolean
  /** The operators that hold for an empty field. */
  whenEmpty: FilterType[]
  /** What can be tested at all; nothing else meets anything. */
  accepts(value: unknown): boolean
  tests: Tests
}

const isNothing = (value: unknown) => value === null || value === undefined
const entriesOf = (condition: ActionCondition) => getEntries(condition.value)
const always: Test = () => true

/** One of the entries fits. Without an entry there is nothing to compare with. */
const some =
  (compare: Comparison, read = textOf): Test =>
  (value, condition) =>
    entriesOf(condition).some((entry) => compare(value, read(entry)))

/**
 * The opposite of `some` only where there are entries: without one, both are false, so an
 * unfinished condition isn't met by accident.
 */
const none =
  (compare: Comparison, read = textOf): Test =>
  (value, condition, clock) =>
    entriesOf(condition).length > 0 && !some(compare, read)(value, condition, clock)

function textOf({ text }: FilterEntry): unknown {
  return text
}

const startsWith: Comparison = (value, wanted) => String(value).startsWith(String(wanted))
const endsWith: Comparison = (value, wanted) => String(value).endsWith(String(wanted))
const includes: Comparison = (value, wanted) => String(value).includes(String(wanted))
/**
 * Only the wanted side is converted. The value is already a string here, because `accepts` of the
 * text family lets nothing else through.
 */
const equals: Comparison = (value, wanted) => value === String(wanted)

const text: Family = {
  isEmpty: isNothing,
  whenEmpty: ['NOT_EQUAL', 'EMPTY', 'NOT_CONTAIN'],
  accepts: (value) => typeof value === 'string',
  tests: {
    EQUAL: some(equals),
    NOT_EQUAL: none(equals),
    CONTAIN: some(includes),
    NOT_CONTAIN: none(includes),
    BEGIN_WITH: some(startsWith),
    END_WITH: some(endsWith),
    // Reached by the empty string, since `isNothing` covers only null and undefined.
    EMPTY: (value) => value === '',
    NOT_EMPTY: (value) => value !== '',
  },
}

/** Numbers by their size, also where one of them is a text; two texts by their characters. */
function order(left: unknown, right: unknown): number {
  // Two texts compare by characters, so '10' comes before '9'; the number 5 against the text '10'
  // compares by size and gives -1.
  const isText = typeof left === 'string' && typeof right === 'string'
  const [one, other] = isText ? [left, right] : [Number(left), Number(right)]
  return one === other ? 0 : one < other ? -1 : one > other ? 1 : NaN
}

/**
 * The value is on the left, so a positive difference means that it is greater than the entry.
 * Moments become timestamps first: 10:00 on a date is greater than the bare date, not equal to it.
 */
const ordered = (fits: (difference: number) => boolean): Test =>
  function (value, condition, clock) {
    const read = isMoment(condition)
      ? (given: unknown) => parseDateValue(given, clock)?.unix()
      : (given: unknown) => given
    return entriesOf(condition).some((entry) => fits(order(read(value), read(entry.text))))
  }

const isMoment = ({ componentType }: ActionCondition) =>
  componentType === 'DATE' || componentType === 'DATETIME'

/**
 * Both bounds belong to the range: 5 within 1 to 5 gives -1 and 0, so RANGE holds and NOT_RANGE
 * doesn't. If a bound is missing, neither of them holds.
 */
const inRange = (isInside: boolean): Test =>
  function (value, condition) {
    const [lower, upper] = getBounds(condition.value)
    if (isNothing(lower.text) || isNothing(upper.text)) return false
    return isInside === (order(lower.text, value) <= 0 && order(value, upper.text) <= 0)
  }

const number: Family = {
  // Zero is a value, not an empty field. EMPTY has no test below, so it fails for 0.
  isEmpty: (value) => isNothing(value) || value === '',
  whenEmpty: ['NOT_EQUAL', 'EMPTY', 'NOT_CONTAIN', 'NOT_RANGE'],
  accepts: (value) => ['number', 'string'].includes(typeof value),
  tests: {
    EQUAL: ordered((difference) => difference === 0),
    NOT_EQUAL: ordered((difference) => difference !== 0),
    GREATER: ordered((difference) => difference > 0),
    GREATER_EQUAL: ordered((difference) => difference >= 0),
    LESS: ordered((difference) => difference < 0),
    LESS_EQUAL: ordered((difference) => difference <= 0),
    RANGE: inRange(true),
    NOT_RANGE: inRange(false),
    NOT_EMPTY: always,
  },
}

/**
 * What isn't an array counts as empty, which is why the casts to arrays further down hold: `judge`
 * asks this first.
 */
const isEmptyList = (value: unknown) => !Array.isArray(value) || value.length === 0
const holds: Comparison = (keys, wanted) => (keys as unknown[]).includes(wanted)

const choice: Family = {
  isEmpty: isEmptyList,
  whenEmpty: ['NOT_EQUAL', 'EMPTY', 'NOT_CONTAIN'],
  // A single choice with two keys meets nothing, not even NOT_EMPTY.
  accepts: (value) => (value as unknown[]).length === 1,
  tests: { EQUAL: some(holds), NOT_EQUAL: none(holds), NOT_EMPTY: always },
}

const choices: Family = {
  isEmpty: isEmptyList,
  whenEmpty: ['EMPTY', 'NOT_CONTAIN'],
  accepts: () => true,
  tests: { CONTAIN: some(holds), NOT_CONTAIN: none(holds), NOT_EMPTY: always },
}

const names: Comparison = (people, wanted) => (people as { id?: string }[]).some(({ id }) => id === wanted)
/**
 * The first id that is present wins; the plain text is the last resort.
 */
const targetOf = (entry: FilterEntry & { targetId?: string }) =>
  entry.targetId ?? entry.fields?.targetId ?? entry.text

const people: Family = {
  ...choices,
  tests: { CONTAIN: some(names, targetOf), NOT_CONTAIN: none(names, targetOf), NOT_EMPTY: always },
}

/**
 * `typeof null` is 'object' too, hence the fallback to an object without keys. An object without
 * keys isn't accepted, and for an area it isn't empty either, so EMPTY fails for it.
 */
const isPlace = (value: unknown) => typeof value === 'object' && Object.keys(value ?? {}).length > 0
/**
 * An area may be given as an object or as its bare code; both come down to the same code.
 */
const codeOf = (area: unknown) => (area as { code?: string } | null)?.code ?? area
const isSameArea: Comparison = (area, wanted) => codeOf(area) === codeOf(wanted)

const area: Family = {
  isEmpty: isNothing,
  whenEmpty: ['NOT_EQUAL', 'EMPTY', 'NOT_CONTAIN'],
  accepts: isPlace,
  tests: { EQUAL: some(isSameArea), NOT_EQUAL: none(isSameArea), NOT_EMPTY: always },
}

const location: Family = {
  isEmpty: isNothing,
  whenEmpty: ['EMPTY'],
  accepts: isPlace,
  tests: { NOT_EMPTY: always },
}

const families: { [Type in ComponentType]?: Family } = {
  ...{ TEXT: text, MAIL: text, TELEPHONE: text },
  ...{ DIGIT: number, RATE: number, FORMULA: number, SUMMARY: number, DATE: number, DATETIME: number },
  ...{ SINGLE_SELECT: choice, MULTIPLE_SELECT: choices, MEMBER: people, DEPARTMENT: people },
  ...{ AREA: area, LOCATION: location },
}

/** Undefined for a field that can't be tested. */
export function judge(condition: ActionCondition, value: FieldValue, clock: Clock): boolean | undefined {
  const family = condition.componentType && families[condition.componentType]
  if (!family) return undefined
  const { filterType } = condition
  // Has to come before `accepts`, which for a single choice reads the length of an array.
  if (family.isEmpty(value)) return family.whenEmpty.includes(filterType)
  // An operator that the family has no test for is false, not undefined, so it still counts among
  // the verdicts.
  return family.accepts(value) && (family.tests[filterType]?.(value, condition, clock) ?? false)
}
