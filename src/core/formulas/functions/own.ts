/*
 * Puts together the two tables of functions that formulas can call, one for default values and one
 * for formula fields. Both start from the same common functions, and entries further down replace
 * those of the same name. They differ on purpose: COUNTA counts a 0 only in default values, and
 * SUM joins texts only in formula fields.
 */
import type { AppLocale } from '../../context.ts'
import { add, formatDecimals } from '../../numbers.ts'
import { formatByDateGranularity } from '../../time/index.ts'
import type { FormulaFunction, FunctionTable } from '../context.ts'
import { toDate, toNumber, toText, type FormulaValue } from '../values.ts'
import { toChineseCapitalAmount } from './chineseAmount.ts'
import { dateDistance, dateFunctions } from './dates.ts'
import { toEnglishAmountWords } from './englishAmount.ts'
import { roundingFunctions } from './rounding.ts'
import { formatAsText } from './textFormat.ts'
import { countFilled, textFunctions } from './texts.ts'

/**
 * Has to stand above the tables, because `countFilled` receives it while they are being built.
 */
const isFilled = (value: FormulaValue) => toText(value) !== ''

const commonFunctions: FunctionTable = {
  ...dateFunctions,
  ...roundingFunctions,
  TEXT: ([value, format], context) => formatAsText(value, toText(format), context),
}

/** The functions that only formulas of default values have, or have in their own way. */
export const defaultValueFunctions: FunctionTable = {
  ...commonFunctions,
  ...textFunctions,
  DATEIF: dateDistance('common.unknown'),
  DATENOW: (_, context) => formatByDateGranularity(context.now(), 'SECOND', context),
  COUNTA: countFilled(isFilled),
  // What is no number counts as 0.
  SUM: (args) => sum(args.flat().map((value) => toNumber(value) || 0)),
  WEEKDAY: ([value], context) => {
    const date = toDate(value, context)
    // Day.js numbers Sunday 0; here the week ends with it as 7.
    return date ? date.day() || 7 : ''
  },
  NUMBERSTRING: ([amount], { locale }) => amountInWords(toNumber(amount), locale),
  IDTODEPT: ([memberId], { departmentNameOf }) =>
    isFilled(memberId) ? departmentNameOf(toText(memberId)).catch(() => '') : '',
}

/** The functions that formula fields have in their own way. */
export const formulaFieldFunctions: FunctionTable = {
  ...commonFunctions,
  DATEIF: dateDistance('common.time.FOR_DAY'),
  COUNTA: countFilled((value) => isFilled(value) && value !== 0),
  SUM: sumOrJoin,
}

function sumOrJoin(args: Parameters<FormulaFunction>[0]) {
  if (!args.length) return ''
  // A single argument that is no number turns the whole sum into joined text.
  return args.every((value) => typeof value === 'number') ? sum(args) : args.map(toText).join('')
}

const sum = (numbers: number[]) => numbers.reduce(add, 0)

function amountInWords(amount: number, locale: AppLocale) {
  // Less than half a cent would round to nothing.
  if (!Number.isFinite(amount) || Math.abs(amount) < 0.005) return ''
  // Rounding comes first, so 12.999 becomes "13.00" and then "13", which is spelled without cents;
  // "12.50" keeps its zero.
  const text = formatDecimals(amount, 2).replace(/\.00$/, '')
  if (locale === 'en-us' || locale === 'id') return toEnglishAmountWords(text)
  return toChineseCapitalAmount(text, locale === 'zh-hk' ? 'traditional' : 'simplified')
}
