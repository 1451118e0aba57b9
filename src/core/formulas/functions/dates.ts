/*
 * Shifts dates and measures the time between two of them, as functions that take their arguments
 * by position. One function serves both directions of shifting, with the sign as its parameter.
 * What can't be read as a date gives "" rather than an error.
 */
import type { ManipulateType } from 'dayjs'
import type { FormulaFunction, FunctionTable } from '../context.ts'
import { toDate, toNumber, toText } from '../values.ts'

const unitLabels: Record<string, string> = {
  y: 'common.time.YEAR',
  M: 'common.time.MONTH',
  d: 'common.time.FOR_DAY',
  h: 'common.time.HOUR',
  m: 'common.time.MINUTE',
}

export const dateFunctions: FunctionTable = {
  DATEADD: shiftDate(1),
  DATESUBTRACT: shiftDate(-1),
}

/** A length of time with its unit as a word. Mode 2 counts the last day in full. */
export function dateDistance(labelOfOtherUnits: string): FormulaFunction {
  return ([start, end, mode, unit], context) => {
    const from = toDate(start, context)
    const to = toDate(end, context)
    if (!from || !to) return ''

    const unitCode = toText(unit) || 'd'
    // From 8 to 14 March are 6 days; mode 2 makes them 7. Other units ignore the mode.
    const until = toNumber(mode) === 2 && unitCode === 'd' ? to.add(1, 'day') : to
    const label = context.translate(unitLabels[unitCode] ?? labelOfOtherUnits)
    return `${until.diff(from, unitCode as ManipulateType)}${label}`
  }
}

function shiftDate(direction: 1 | -1): FormulaFunction {
  return ([value, amount, unit, format], context) => {
    const date = toDate(value, context)
    const distance = toNumber(amount)
    if (!date || Number.isNaN(distance)) return ''
    const pattern = (toText(format) || 'DATE') === 'DATE' ? 'YYYY-MM-DD' : 'YYYY-MM-DD HH:mm'
    // The case of the unit counts: "M" is a month, "m" a minute.
    const moved = date.add(direction * distance, (toText(unit) || 'd') as ManipulateType)
    // A huge amount leads beyond the dates that JavaScript can hold.
    return moved.isValid() ? moved.format(pattern) : ''
  }
}
