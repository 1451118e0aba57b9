/*
 * Calculates formulas over dates: the time between two dates, a date moved by some amounts, or the
 * distance of a date from now. Operands are first read as text together with the field they come
 * from, since that field decides how exact the date is and whether it stands for a whole day.
 * Dates that are missing or can't be read end as an empty text instead of an error.
 */
import dayjs, { type Dayjs, type ManipulateType } from 'dayjs'
import { hasValue } from '../fields/emptiness.ts'
import { settingsOf } from '../fields/isType.ts'
import { isSelect, sumOptionScores } from '../fields/options.ts'
import type { FormulaOperand, FormulaSettings } from '../fields/settings.ts'
import type { Component } from '../fields/types.ts'
import { withoutNoise } from '../numbers.ts'
import {
  formatByDateGranularity,
  parseDate,
  parseDateValue,
  parseTimeOfDay,
  readNow,
  toMoment,
  type Clock,
} from '../time/index.ts'
import type { FindField } from './fields.ts'
import { splitFormulaTokens } from './references.ts'
import { asShown, toText, type FormulaValue } from './values.ts'

/**
 * An operand before it is parsed. The field is null for a fixed text, and the text is empty when
 * there is no value.
 */
interface Moment {
  text: string
  field: Component | null
}

const resultPatterns: Record<string, string> = {
  DATETIME: 'YYYY-MM-DD HH:mm',
  SECOND: 'HH:mm:ss',
  MINUTE: 'HH:mm',
}

/** The value of a formula field that computes with dates; "" when a date is missing or isn't one. */
export function calcDateFormula(settings: FormulaSettings, find: FindField, clock: Clock): string | number {
  const start = readOperand(settings.startValue, find)
  if (!start.text) return ''
  switch (settings.computeType) {
    case 'DURATION':
      return asShown(duration(start, readOperand(settings.endValue, find), settings, clock), settings)
    case 'ADD_SUB':
      return calcDateAddSub(start.text, settings.calculateValue, settings.format, find, clock)
    default:
      return asShown(distanceFromNow(start, settings, clock), settings)
  }
}

/** Moves a date by the amounts of a template and writes it in the result's format. */
export function calcDateAddSub(
  start: string,
  amounts: FormulaOperand | undefined,
  format: string | undefined,
  find: FindField,
  clock: Clock,
): string {
  const date = parseDateValue(start, clock)
  if (!date || !amounts?.custom) return ''
  // The terms apply one after another, and their order can matter, as a month is cut to its last
  // day: 2024-01-30 with +1M+1d gives 2024-03-01, with +1d+1M it gives 2024-02-29.
  const moved = readTerms(amounts.custom, find).reduce(
    (moment, { amount, unit }) => moment.add(amount, unit),
    date,
  )
  return moved.isValid() ? moved.format(resultPatterns[format ?? ''] ?? 'YYYY-MM-DD') : ''
}

/**
 * Case matters: "m" is a minute and "M" a month.
 */
const unitLetters: Record<string, ManipulateType> = {
  m: 'minute',
  h: 'hour',
  d: 'day',
  M: 'month',
  Y: 'year',
}
const letters = Object.keys(unitLetters).join('')
/**
 * Optional signs, a number and a unit letter. Text that doesn't fit, such as a number without its
 * letter, is skipped.
 */
const terms = new RegExp(String.raw`([+\-\s]*)(\d+(?:\.\d+)?)\s*([${letters}])`, 'g')

/**
 * Fields are replaced by their amounts before the terms are matched, so a field may give the
 * number and the template its sign and unit: "-<id>d" with 3 in the field reads as "-3d".
 */
function readTerms(template: string, find: FindField) {
  const text = splitFormulaTokens([template])
    .map((piece) => (typeof piece === 'string' ? piece : amountOf(find(piece))))
    .join('')
  // Two minus signs meet where a negative amount is taken away.
  return [...text.matchAll(terms)].map(([, signs = '', amount, letter]) => ({
    amount: signs.split('-').length % 2 ? Number(amount) : -Number(amount),
    unit: unitLetters[letter!]!,
  }))
}

function amountOf(field: ReturnType<FindField>) {
  // Without a value the term becomes zero and moves nothing.
  if (!field || !hasValue(field.value)) return '0'
  if (!isSelect(field.component)) return toText(field.value as FormulaValue)
  return String(sumOptionScores(field.component, field.value))
}

/** Whether a formula field tells how far a date is from now. That changes while nobody saves anything. */
export const countsFromNow = ({ dataType, computeType = '' }: FormulaSettings) =>
  dataType === 'DATE' && !['DURATION', 'ADD_SUB'].includes(computeType)

function duration(start: Moment, end: Moment, { format, unit }: FormulaSettings, clock: Clock) {
  if (!end.text) return ''
  const today = readNow(clock)
  // Each side lends its day to the other if that is just a time of day. The end is tried first,
  // then the start that was found; with two times, both fall on today.
  const from = toDate(start, parseDate(end.text, clock) ?? today, clock)
  const until = toDate(end, from ?? today, clock)
  if (!from || !until) return ''

  // The end of a whole day is the start of the next: from 2024-03-01 to 2024-03-05 makes 5 days
  // instead of 4.
  const countsInFull = format === 'INCLUDE_LAST_DAY' && isWholeDay(end)
  return difference(countsInFull ? until.add(1, 'day') : until, from, unit)
}

function distanceFromNow(start: Moment, { computeSort, unit, showMinus }: FormulaSettings, clock: Clock) {
  const now = readNow(clock)
  const date = toDate(start, now, clock)
  if (!date) return ''
  // Days are counted on the calendar, hours by the time that passes, also when the clocks are changed meanwhile.
  const untilDate = wholeDays.includes(unit)
    ? difference(date, now, unit)
    : difference(dayjs.utc(toMoment(date, clock)), dayjs.utc(clock.now()), unit)
  // Two hours before the target, untilDate is 2; unless the target comes first in the setting, the
  // result is -2. Subtracting from 0 avoids the negative zero that a minus sign would make of 0.
  const distance = computeSort === 'DATE_TARGET_MINUS_NOW' ? untilDate : 0 - untilDate
  // With showMinus set to true, a negative distance gives an empty text.
  return showMinus === true && distance < 0 ? '' : distance
}

/**
 * Serves for units of a result as well as for the granularity of a date field.
 */
const wholeDays: (string | undefined)[] = ['YEAR', 'MONTH', 'DAY']

function difference(end: Dayjs, start: Dayjs, unit = 'MINUTE') {
  // The last argument asks dayjs for fractions: 90 minutes are 1.5 in hours.
  return withoutNoise(end.diff(start, unit.toLowerCase() as ManipulateType, true))
}

function readOperand(operand: FormulaOperand | undefined, find: FindField): Moment {
  if (operand?.type !== 'CUSTOM') return { text: operand?.value?.[0]?.text ?? '', field: null }
  const fieldId = operand.extra?.[0]?.componentId
  const found = fieldId ? find({ fieldId }) : null
  if (!found || !hasValue(found.value)) return { text: '', field: null }

  const { component, value } = found
  // For a field that shows another one, the field behind it tells how exact the date is.
  return { text: toText(value as FormulaValue), field: component.referenceComponent ?? component }
}

/** A time of day falls on the given day; a date is as exact as its field. */
function toDate({ text, field }: Moment, day: Dayjs, clock: Clock) {
  const granularity = settingsOf(field, 'DATE')?.dateFormatter
  const date = parseDate(text, clock) ?? parseTimeOfDay(text, day)
  // Writing the date at the field's granularity and reading it again drops whatever is finer.
  return date && granularity ? parseDate(formatByDateGranularity(date, granularity, clock), clock) : date
}

function isWholeDay({ text, field }: Moment) {
  const granularity = settingsOf(field, 'DATE')?.dateFormatter
  // A fixed text has no granularity, so its characters decide: "2024-03-05" is a whole day,
  // "2024-03-05 08:30" isn't, because of the space and the colon.
  return granularity ? wholeDays.includes(granularity) : /^[\d/-]+$/.test(text)
}
