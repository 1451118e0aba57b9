import type { AppLocale } from '../../context.ts'
import { withoutNoise } from '../../numbers.ts'
import { formatByDateGranularity } from '../../time/index.ts'
import type { FormulaFunction, FunctionTable } from '../context.ts'
import { toDate, toNumber, toText, type FormulaValue } from '../values.ts'
import { toChineseCapitalAmount } from './chineseAmount.ts'
import { dateDistance, dateFunctions } from './dates.ts'
import { toEnglishAmountWords } from './englishAmount.ts'
import { countFilled, textFunctions } from './texts.ts'

const isFilled = (value: FormulaValue) => toText(value) !== ''

/** The functions that only formulas of default values have, or have in their own way. */
export const defaultValueFunctions: FunctionTable = {
  ...dateFunctions,
  ...textFunctions,
  DATEIF: dateDistance('common.unknown'),
  DATENOW: (_, { now }) => formatByDateGranularity(now(), 'SECOND'),
  COUNTA: countFilled(isFilled),
  WEEKDAY: ([value], { now }) => {
    const date = toDate(value, now())
    return date ? date.day() || 7 : ''
  },
  NUMBERSTRING: ([amount], { locale }) => amountInWords(toNumber(amount), locale),
  IDTODEPT: ([memberId], { departmentNameOf }) =>
    isFilled(memberId) ? departmentNameOf(toText(memberId)).catch(() => '') : '',
}

/** The functions that formula fields have in their own way. */
export const formulaFieldFunctions: FunctionTable = {
  ...dateFunctions,
  DATEIF: dateDistance('common.time.FOR_DAY'),
  COUNTA: countFilled((value) => isFilled(value) && value !== 0),
  SUM: sumOrJoin,
}

function sumOrJoin(args: Parameters<FormulaFunction>[0]) {
  if (!args.length) return ''
  return args.every((value) => typeof value === 'number')
    ? args.reduce((sum, value) => sum + value, 0)
    : args.map(toText).join('')
}

function amountInWords(amount: number, locale: AppLocale) {
  if (!Number.isFinite(amount) || Math.abs(amount) < 0.01) return ''
  const text = String(withoutNoise(amount))
  if (locale === 'en-us' || locale === 'id') return toEnglishAmountWords(text)
  return toChineseCapitalAmount(text, locale === 'zh-hk' ? 'traditional' : 'simplified')
}
