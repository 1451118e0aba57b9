/*
 * Builds the tests that compare numbers, dates and times of day with an operand. Each exported
 * function supplies two readers: one turns a field's value into a key, the other an operand's
 * entry into a span of such keys. `createOrderTest` reads the operand once, when the test is made;
 * the test then reads and compares one value at a time. Date and time keys are texts with the
 * largest unit first, so comparing them as texts follows time.
 */
import { settingsOf } from '../fields/isType.ts'
import { parseNumber, toStoredNumber } from '../numbers.ts'
import { formatByDateGranularity, parseDateValue, parsePeriod, readNow } from '../time/index.ts'
import { getShortcutPeriod } from './dateShortcuts.ts'
import { firstOf, getBounds, getEntries, isEntered } from './operands.ts'
import type { ConditionContext, FilterEntry, FilterType } from './types.ts'
import type { Comparison, ValueTest } from './valueTests.ts'

export function createNumberTest(comparison: Comparison) {
  const { field, context } = comparison
  const shown = context.isSearch && settingsOf(field, 'DIGIT')
  // People look for the figures that they read. Sums have kept more digits than they show.
  const read = (value: unknown) => {
    const number = parseNumber(value)
    return shown && number !== undefined ? Number(toStoredNumber(number, shown)) : number
  }
  return createOrderTest(comparison, read, ({ text }) => toSpan(parseNumber(firstOf(text))))
}

const storedDate = /^\d{4}(-\d\d){0,2}( \d\d(:\d\d){0,2})?$/

/** Dates are compared as texts in the form of the tested field, so a day is "today" whatever its hour. */
export function createDateTest(comparison: Comparison) {
  const { field, context } = comparison
  const granularity = settingsOf(field, 'DATE')?.dateFormatter
  const toText = (value: unknown) => formatByDateGranularity(value, granularity, context) || undefined
  // The present moment, written in the field's form, tells how long a finished text is. If that is
  // a day like '2024-05-15', stored texts of 10 characters skip the parsing, and one with an hour
  // is still cut down by `toText`.
  const length = toText(context.now())?.length
  // Thousands of stored dates have that form already.
  const read = (value: unknown) =>
    typeof value === 'string' && value.length === length && storedDate.test(value) ? value : toText(value)
  return createOrderTest(comparison, read, (entry) => {
    const period = getPeriod(entry, context)
    const [start, end] = [toText(period?.start), toText(period?.end)]
    return start && end ? { start, end } : null
  })
}

function getPeriod({ text, day }: FilterEntry, context: ConditionContext) {
  if (text === 'CURRENT_TIME') return parsePeriod(readNow(context), context)
  return getShortcutPeriod(String(text), day, context) ?? parsePeriod(firstOf(text), context)
}

export function createTimeTest(comparison: Comparison) {
  const { context } = comparison
  // Seconds are dropped, so 17:45:30 becomes '17:45' and still lies in a range that ends at 17:45.
  const toText = (value: unknown) => parseDateValue(value, context)?.format('HH:mm')
  return createOrderTest(comparison, toText, ({ text }) =>
    toSpan(toText(text === 'CURRENT_TIME' ? context.now() : firstOf(text))),
  )
}

/** What an operand covers: a number is a span of its own, "this week" has two ends, a range may lack one. */
interface Span<T> {
  start?: T
  end?: T
}

const toSpan = <T>(value: T | undefined): Span<T> | null =>
  value === undefined ? null : { start: value, end: value }

function createOrderTest<T extends string | number>(
  { filterType, operand }: Comparison,
  read: (value: unknown) => T | undefined,
  readSpan: (entry: FilterEntry) => Span<T> | null,
): ValueTest | undefined {
  const isRange = filterType === 'RANGE'
  const [lower, upper = lower] = isRange ? getBounds(operand) : getEntries(operand).slice(0, 1)
  // A blank bound gives a span without ends, which leaves that side of the range open. A blank
  // operand of another operator gives null, and then there is no test.
  const [first, last] = [lower, upper].map((entry = {}) =>
    isEntered(entry) ? readSpan(entry) : isRange ? {} : null,
  )
  if (!first || !last) return undefined

  const isBefore = (key: T) => first.start !== undefined && key < first.start
  const isAfter = (key: T) => last.end !== undefined && key > last.end
  const isInside = (key: T) => !isBefore(key) && !isAfter(key)
  // A span is compared as a whole: with "this week", GREATER means after its last day, LESS before
  // its first, and EQUAL any day within it.
  const tests: Partial<Record<FilterType, (key: T) => boolean>> = {
    EQUAL: isInside,
    RANGE: isInside,
    GREATER: isAfter,
    LESS: isBefore,
    GREATER_EQUAL: (key) => !isBefore(key),
    LESS_EQUAL: (key) => !isAfter(key),
  }
  const test = tests[filterType]
  if (!test) return undefined
  return (value) => {
    const key = read(firstOf(value))
    // A value without a key passes nothing, not even a range that is open on both sides.
    return key !== undefined && test(key)
  }
}
