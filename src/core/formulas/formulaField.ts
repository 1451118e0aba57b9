/*
 * Works out a formula field's value in one of three ways chosen by its settings: a date
 * calculation, an expression run by the parser, or a named function over a list of numbers. All
 * three read fields through the same `find`, and both numeric ways end in `asShown` with the
 * field's settings. There an empty or missing field counts as 0, unless the expression is set to
 * stay empty in that case.
 */
import { hasValue } from '../fields/emptiness.ts'
import { settingsOf } from '../fields/isType.ts'
import { chosenScores, isSelect, sumOptionScores } from '../fields/options.ts'
import type { Component } from '../fields/types.ts'
import type { FormulaContext } from './context.ts'
import { calcDateFormula } from './dateFormula.ts'
import { formulaComponentParser } from './evaluate.ts'
import { shownComponent, type FieldOfRecord, type FindField } from './fields.ts'
import { toFormulaOperand, type Place } from './operands.ts'
import { findReferences, splitFormulaTokens, wordingOf, type FieldReference } from './references.ts'
import { asShown, toNumber, toText, type FormulaValue } from './values.ts'

/** The value of a formula field: the number that it shows or a date text; "" or null when there is none. */
export async function calcFormulaComponentValue(
  component: Component,
  find: FindField,
  context: FormulaContext,
): Promise<string | number | boolean | null> {
  const settings = settingsOf(component, 'FORMULA')
  if (!settings) return null
  // Whatever isn't DIGIT, a missing data type included, is reckoned as a date.
  if (settings.dataType !== 'DIGIT') return calcDateFormula(settings, find, context)

  const expression = settings.digitValue?.custom ?? ''
  if (!expression) return ''
  const result =
    settings.computeType === 'CUSTOM'
      ? await calculate(expression, settings.zeroFlag === true, find, context)
      : await aggregate(settings.computeType ?? '', expression, find, context)
  return asShown(result, settings) as string | number | boolean | null
}

async function calculate(expression: string, emptyIsZero: boolean, find: FindField, context: FormulaContext) {
  const isEmpty = (reference: FieldReference) => !hasValue(find(reference)?.value)
  if (!emptyIsZero && findReferences(expression).some(isEmpty)) return ''
  const wording = wordingOf(splitFormulaTokens([expression]))
  return formulaComponentParser.parse(
    expression,
    (reference, consumer) => toOperand(find(reference), { consumer, wording, clock: context }),
    context,
  )
}

async function aggregate(name: string, expression: string, find: FindField, context: FormulaContext) {
  const numbers = findReferences(expression).flatMap((reference) => toNumbers(find(reference)))
  return numbers.length ? formulaComponentParser.call(name, numbers, context) : ''
}

function toOperand(field: FieldOfRecord | null, place: Place): FormulaValue {
  if (!field || !hasValue(field.value)) return 0
  const component = shownComponent(field.component)
  if (!isSelect(component)) {
    // People, regions, files and records count by their names.
    return typeof field.value === 'object' ? toFormulaOperand(field, place) : readNumber(field.value)
  }
  // A consumer that begins with a word character is taken for a function and gets the scores one
  // by one; an operator needs a single number, their sum.
  const isArgument = /^\w/.test(place.consumer)
  const scores = chosenScores(component, field.value)
  return isArgument && scores.length ? scores : sumOptionScores(component, field.value)
}

function toNumbers(field: FieldOfRecord | null): number[] {
  if (!field || !hasValue(field.value)) return [0]
  const component = shownComponent(field.component)
  // Scores of 0 are left out here, though an empty field does count as 0 above.
  if (isSelect(component)) return chosenScores(component, field.value).filter((score) => score !== 0)
  const number = readNumber(field.value)
  // Text that is no number drops out, so MAX over `<words><three>` is 3.
  return typeof number === 'number' ? [number] : []
}

/** A time of day counts by its hours. */
function readNumber(value: unknown): FormulaValue {
  const text = toText(value as FormulaValue)
  // "09:30" is cut to "09" and counts as 9.
  const number = toNumber(text.split(':')[0]!)
  return Number.isNaN(number) ? text : number
}
