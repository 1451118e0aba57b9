import { hasValue } from '../fields/emptiness.ts'
import { optionValuesText, sumOptionScores } from '../fields/options.ts'
import { rowsOf } from '../fields/records.ts'
import type { Component, ComponentType, FieldValue } from '../fields/types.ts'
import { formatDecimals } from '../numbers.ts'
import { formatByDateGranularity } from '../time/index.ts'
import { shownComponent, type FieldOfRecord } from './fields.ts'
import { toNames, toNumber, toText, type FormulaValue } from './values.ts'

interface Place {
  /** The function or operator that takes the value. */
  consumer: string
  /** The formula's own text, without the fields in it. */
  wording: string
}

type ToOperand = (value: never, component: Component, place: Place) => FormulaValue

const textConsumers = new Set(['&', 'CONCAT', 'CONCATENATE', 'TEXTJOIN'])

const toOperand: Partial<Record<ComponentType, ToOperand>> = {
  DIGIT: numberOrText,
  RATE: numberOrText,
  SUMMARY: numberOrText,
  FORMULA: (value, { extra }, { consumer }) =>
    typeof value === 'number' && textConsumers.has(consumer)
      ? formatDecimals(value, extra?.point)
      : numberOrText(value),
  SINGLE_SELECT: selectOperand,
  MULTIPLE_SELECT: selectOperand,
  MEMBER: (members: { id: string }[], _, { consumer }) =>
    consumer === 'IDTODEPT' ? members[0]?.id : toNames(members, '、'),
  DEPARTMENT: (departments) => toNames(departments, '、'),
  DATE: (value, { extra }) => formatByDateGranularity(value, extra?.type === 'DATETIME' ? 'MINUTE' : 'DAY'),
  LOCATION: locationOperand,
  SUBFORM: (rows) => (Array.isArray(rows) ? rowsOf(rows).length : ''),
}

/** What a field brings into the formula of a default value; the empty text when it holds nothing. */
export function toFormulaOperand({ component, value }: FieldOfRecord, place: Place): FormulaValue {
  const shown = shownComponent(component)
  if (!hasValue(value)) return ''
  const convert = toOperand[shown.type]
  if (convert) return convert(value as never, shown, place) ?? ''
  return typeof value === 'object' ? toNames(value) : (value as FormulaValue)
}

function numberOrText(value: FieldValue) {
  const number = toNumber(value as FormulaValue)
  return Number.isNaN(number) ? toText(value as FormulaValue) : number
}

function selectOperand(value: FieldValue, select: Component) {
  if (select.extra?.enableScoreFlag) return sumOptionScores(select, value)
  return optionValuesText(value, select.extra ?? {})
}

/** The formula says by its words which part of a place it wants. */
function locationOperand(place: Record<string, string | number>, _: Component, { wording }: Place) {
  if (wording.includes('title')) return place.title
  const [hasX, hasY] = [wording.includes('x'), wording.includes('y')]
  if (hasX !== hasY) return hasX ? place.x : place.y
  return wording.includes('x,y') ? `${place.x},${place.y}` : place.address
}
