/*
 * Holds text and list functions that need nothing but their arguments, most of which they read
 * through toText, and a maker of counting functions that takes its test from the caller.
 */
import type { FormulaFunction, FunctionTable } from '../context.ts'
import { toText, type FormulaValue } from '../values.ts'

/**
 * Null, undefined and mere spaces are blank; 0 and false are not, because they become "0" and
 * "false".
 */
const isBlank = (value: FormulaValue) => toText(value).trim() === ''

export const textFunctions: FunctionTable = {
  CONCAT: (args) => args.map(toText).join(''),
  ISBLANK: ([value]) => isBlank(value),
  GETPOSITION: ([value]) => value,
  INCLUDE: ([container, item]) =>
    Array.isArray(container) ? container.includes(item) : toText(container).includes(toText(item)),

  /** The text between two characters, or before the end character alone. */
  FIND([value, start, end]) {
    const text = toText(value)
    // The 1 steps past the start character: in "a(b)c" with "(" and ")", the slice runs from 2 to
    // 3 and gives "b".
    const from = toText(start) === '' ? 0 : text.indexOf(toText(start)) + 1
    return text.slice(from, text.indexOf(toText(end)))
  },

  /** How many names a joined list holds. */
  COUNTARRAY(args) {
    const list = args.find((value) => !isBlank(value))
    // A number is taken as a count that is already known, and goes back unchanged.
    if (list === undefined || typeof list === 'number') return list ?? ''
    const text = toText(list)
    return text.split(text.includes('、') ? '、' : ',').length
  },
}

export function countFilled(isFilled: (value: FormulaValue) => boolean): FormulaFunction {
  return (args) => args.filter(isFilled).length
}
