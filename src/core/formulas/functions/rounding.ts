/*
 * Holds the table of spreadsheet functions that round. Each entry goes through ofNumbers, which
 * turns the arguments into numbers, or answers with errors.value, before the calculation sees
 * them. Two helpers do most of the work: roundAt rounds the size of a number at a decimal place
 * and puts the sign back, while toStep finds a multiple of a step and rounds the signed quotient.
 * Both strip binary noise before rounding, since a stray last digit could otherwise tip floor or
 * ceil by a whole unit.
 */
import { clamp } from 'es-toolkit'
import { formatDecimals, formatThousands, withoutNoise } from '../../numbers.ts'
import type { FormulaFunction, FunctionTable } from '../context.ts'
import { errors } from '../errors.ts'
import { toNumber, type FormulaValue } from '../values.ts'

type Calculate = (...numbers: number[]) => FormulaValue

/** Rounding starts from the number as a spreadsheet shows it: 4.35 * 100 is 435 there, and 434.99999999999994 in binary. */
export const roundingFunctions: FunctionTable = {
  ROUND: ofNumbers((value, places = 0) => roundAt(value, places, Math.round)),
  ROUNDUP: ofNumbers((value, places = 0) => roundAt(value, places, Math.ceil)),
  ROUNDDOWN: ofNumbers((value, places = 0) => roundAt(value, places, Math.floor)),
  TRUNC: ofNumbers((value, places = 0) => roundAt(value, places, Math.floor)),
  INT: ofNumbers((value) => Math.floor(withoutNoise(value))),
  EVEN: ofNumbers((value) => awayFromZero(value, (size) => Math.ceil(size / 2) * 2)),
  ODD: ofNumbers((value) => awayFromZero(value, (size) => Math.ceil((size - 1) / 2) * 2 + 1) || 1),

  FLOOR: ofNumbers((value, step = 1) => {
    if (value > 0 && step < 0) return errors.num
    return step === 0 && value !== 0 ? errors.div0 : toStep(value, step, Math.floor)
  }),
  CEILING: ofNumbers((value, step = 1) =>
    value > 0 && step < 0 ? errors.num : toStep(value, step, Math.ceil),
  ),
  MROUND: ofNumbers((value, step) => {
    if (step === undefined) return errors.value
    // Equal signs make the quotient positive, so a half goes away from zero: -5 by -2 is 2.5, then
    // 3, then -6.
    return value * step < 0 ? errors.num : toStep(value, step, Math.round)
  }),
  FLOORMATH: ofNumbers((value, step = 1, towardsZero = 0) =>
    toStep(value, Math.abs(step), value < 0 && towardsZero ? Math.ceil : Math.floor),
  ),
  CEILINGMATH: ofNumbers((value, step = 1, fromZero = 0) =>
    toStep(value, Math.abs(step), value < 0 && fromZero ? Math.floor : Math.ceil),
  ),
  FLOORPRECISE: ofNumbers((value, step = 1) => toStep(value, Math.abs(step), Math.floor)),
  CEILINGPRECISE: ofNumbers((value, step = 1) => toStep(value, Math.abs(step), Math.ceil)),

  QUOTIENT: ofNumbers((value, divisor = 0) =>
    divisor === 0 ? errors.div0 : Math.trunc(withoutNoise(value / divisor)),
  ),
  MOD: ofNumbers((value, divisor = 0) => {
    if (divisor === 0) return errors.div0
    // For -3 and 2 the quotient -1.5 goes down to -2, the multiple is -4, and 1 remains: the
    // result takes the divisor's sign.
    return withoutNoise(value - toStep(value, divisor, Math.floor))
  }),
  FIXED: ofNumbers((value, places = 2, plain = 0) => {
    const text = formatDecimals(roundAt(value, places, Math.round), places)
    return plain ? text : formatThousands(text)
  }),
}

/** An empty place in a formula counts as zero, a text as the number that it holds. */
function ofNumbers(calculate: Calculate): FormulaFunction {
  return (args) => {
    const numbers = args.map((value) => (value === null ? 0 : toNumber(value)))
    // Arguments left out at the end are not in the list, so the defaults in the table apply to
    // them; a null has already become 0.
    if (!numbers.length || numbers.some(Number.isNaN)) return errors.value
    const result = calculate(...numbers)
    // There is no "-0" in a spreadsheet.
    return result === 0 ? 0 : result
  }
}

type Round = (value: number) => number

/** Rounds -2.5 as far as 2.5. */
function awayFromZero(value: number, round: Round): number {
  // Only the size is rounded, so ceil leads away from zero and floor towards it. A zero has the
  // sign 0 and stays 0, which is why ODD falls back to 1.
  return Math.sign(value) * round(withoutNoise(Math.abs(value)))
}

function roundAt(value: number, places: number, round: Round): number {
  const digits = clamp(Math.trunc(places), -20, 20)
  // 1.005 at 2 places moves to 100.5, rounds to 101 and moves back to 1.01.
  return awayFromZero(value, (size) => movePoint(round(withoutNoise(movePoint(size, digits))), -digits))
}

/** Moves the decimal point without the stray digits of a multiplication. */
function movePoint(value: number, places: number): number {
  // Large and tiny numbers already have an exponent in their text, so the places are added to it:
  // "1e+21" moved by 2 becomes "1e23".
  const [digits, exponent = 0] = String(value).split('e')
  return Number(`${digits}e${Number(exponent) + places}`)
}

/** The multiple of a step next to a value. */
function toStep(value: number, step: number, round: Round): number {
  // 0.3 / 0.1 is 2.9999999999999996 in binary, which floor would take down to 2 if the noise
  // stayed.
  return step === 0 ? 0 : withoutNoise(round(withoutNoise(value / step)) * step)
}
