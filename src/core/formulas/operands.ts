/*
 * Turns the value of a form field into something a formula can calculate with. An empty field
 * gives the empty text at once; for others, convert looks up a reader by the component's type and
 * falls back to names or the raw value. Some readers also look at the place where the value is
 * used, so the same field can give a number to one operator and a formatted text to another.
 */
import { hasValue } from '../fields/emptiness.ts'
import { settingsOf } from '../fields/isType.ts'
import { demandNames } from '../fields/notHere.ts'
import { optionValuesText, sumOptionScores } from '../fields/options.ts'
import { rowsOf } from '../fields/records.ts'
import type { Component, ComponentType, FieldValue, LocationValue, ValueOf } from '../fields/types.ts'
import { formatDecimals } from '../numbers.ts'
import { formatByDateGranularity, type Clock } from '../time/index.ts'
import { shownComponent, type FieldOfRecord } from './fields.ts'
import { toNames, toNumber, toText, type FormulaValue } from './values.ts'

export interface Place {
  /** The function or operator that takes the value. */
  consumer: string
  /** The formula's own text, without the fields in it. */
  wording: string
  clock: Clock
}

/**
 * Ties each reader to the value and component of its own type. Types without a reader take the
 * general way in convert.
 */
type ToOperands = {
  [Type in ComponentType]?: (value: ValueOf<Type>, component: Component<Type>, place: Place) => FormulaValue
}

/** What makes words of a number takes it as its field shows it. */
const textConsumers = new Set(['&', 'CONCAT', 'CONCATENATE', 'TEXTJOIN', 'NUMBERSTRING'])

const toOperand: ToOperands = {
  DIGIT: numberOrText,
  RATE: numberOrText,
  SUMMARY: calculatedNumber,
  FORMULA: calculatedNumber,
  SINGLE_SELECT: selectOperand,
  MULTIPLE_SELECT: selectOperand,
  // IDTODEPT gets the id of the first member only; with no members this is undefined, which
  // convert turns into the empty text.
  MEMBER: (members, _, { consumer }) => (consumer === 'IDTODEPT' ? members[0]?.id : toNames(members, '、')),
  DEPARTMENT: (departments) => toNames(departments, '、'),
  DATE: (value, { extra }, { clock }) =>
    formatByDateGranularity(value, extra?.type === 'DATETIME' ? 'MINUTE' : 'DAY', clock),
  LOCATION: locationOperand,
  // A sub-form counts as its number of rows.
  SUBFORM: (rows) => (Array.isArray(rows) ? rowsOf(rows).length : ''),
}

/** What a field brings into the formula of a default value; the empty text when it holds nothing. */
export function toFormulaOperand({ component, value }: FieldOfRecord, place: Place): FormulaValue {
  return hasValue(value) ? convert(shownComponent(component), value, place) : ''
}

function convert<Type extends ComponentType>(component: Component<Type>, value: FieldValue, place: Place) {
  const read = toOperand[component.type]
  // The cast holds because the reader was looked up by this component's own type.
  if (read) return read(value as ValueOf<Type>, component, place) ?? ''
  demandNames(component, value)
  return typeof value === 'object' ? toNames(value) : (value as FormulaValue)
}

function calculatedNumber(value: FieldValue, field: Component, { consumer }: Place) {
  const { point } = settingsOf(field, 'FORMULA', 'SUMMARY') ?? {}
  // With 2 decimal places set, 1.5 joins a text as "1.50", but stays the number 1.5 for "+".
  // Without a setting for the places, it stays a number for both.
  const isShown = typeof value === 'number' && textConsumers.has(consumer) && hasValue(point)
  return isShown ? formatDecimals(value, point) : numberOrText(value)
}

function numberOrText(value: FieldValue) {
  // A text such as "12" becomes the number 12, while one that is no number stays a text instead of
  // turning into NaN.
  const number = toNumber(value as FormulaValue)
  return Number.isNaN(number) ? toText(value as FormulaValue) : number
}

function selectOperand(value: FieldValue, select: Component) {
  const settings = settingsOf(select, 'SINGLE_SELECT', 'MULTIPLE_SELECT') ?? {}
  // With scores switched on, the choice counts as the sum of its scores, otherwise as the text of
  // its options.
  return settings.enableScoreFlag ? sumOptionScores(select, value) : optionValuesText(value, settings)
}

/** The formula says by its words which part of a place it wants. */
function locationOperand(place: LocationValue, _: Component, { wording }: Place) {
  if (wording.includes('title')) return place.title
  const [hasX, hasY] = [wording.includes('x'), wording.includes('y')]
  // Just one of the two letters in the wording asks for that coordinate alone. The test is
  // case-sensitive and covers the whole wording, so a small "x" anywhere in it counts.
  if (hasX !== hasY) return hasX ? place.x : place.y
  // With both letters present, only the exact "x,y" gives the pair; everything else gives the
  // address.
  return wording.includes('x,y') ? `${place.x},${place.y}` : place.address
}
