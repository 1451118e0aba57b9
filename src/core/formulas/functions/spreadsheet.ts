import * as library from '@formulajs/formulajs'
import { readNow } from '../../time/index.ts'
import type { FormulaContext, FormulaFunction, FunctionTable } from '../context.ts'
import { errors } from '../errors.ts'
import { toDate, type FormulaValue } from '../values.ts'
import { callWithEvenDays } from './evenDays.ts'

/** The library tells its errors apart by their identity. */
const libraryErrors = new Map(
  Object.entries(errors).map(([name, error]) => [
    error,
    (library.utils as unknown as { errors: Record<string, Error> }).errors[name],
  ]),
)

/** How many arguments of a function, from the first on, are dates. The library would read them as the browser does. */
const dateArguments: Record<string, number> = {
  ...{ YEAR: 1, MONTH: 1, DAY: 1, HOUR: 1, MINUTE: 1, SECOND: 1, WEEKDAY: 1, WEEKNUM: 1, ISOWEEKNUM: 1 },
  ...{ EDATE: 1, EOMONTH: 1, WORKDAY: 1, WORKDAYINTL: 1, DATEVALUE: 1, TIMEVALUE: 1 },
  ...{ DATEDIF: 2, DAYS: 2, DAYS360: 2, NETWORKDAYS: 2, NETWORKDAYSINTL: 2, YEARFRAC: 2 },
}

/** Functions that can make something of an error; all others pass it on. */
const errorReaders = new Set('IF IFS IFERROR IFNA SWITCH CHOOSE ISERROR ISERR ISNA ERRORTYPE'.split(' '))

/** The largest sensible count in an argument, by its place. Beyond it, a slip of the finger would keep the phone busy for minutes. */
const largestCounts: Record<string, [place: number, largest: number]> = {
  WORKDAY: [1, 100_000],
  WORKDAYINTL: [1, 100_000],
  REPT: [1, 32_767],
  BASE: [2, 255],
  MUNIT: [0, 100],
}

/** Where the library reads the clock by itself, or is wrong. */
const corrections: FunctionTable = {
  NOW: (_, context) => readNow(context).toDate(),
  TODAY: (_, context) => readNow(context).startOf('day').toDate(),
  DATEVALUE: ([date]) => date,
  HOUR: ([time]) => (time instanceof Date ? time.getUTCHours() : library.HOUR(time)),
}

/** The closed table of spreadsheet functions. */
const functions = new Map(
  Object.entries(library).filter((entry): entry is [string, (...args: FormulaValue[]) => FormulaValue] => {
    return typeof entry[1] === 'function'
  }),
)

export function findSpreadsheetFunction(name: string): FormulaFunction | undefined {
  const known = functions.get(name)
  if (!known) return undefined
  const calculate = Object.hasOwn(corrections, name)
    ? corrections[name]!
    : (args: FormulaValue[]) => callWithEvenDays(known, args)

  return (args, context) => {
    const error = errorReaders.has(name) ? undefined : args.find((value) => value instanceof Error)
    const [place, largest] = largestCounts[name] ?? [0, Infinity]
    if (Math.abs(Number(args[place])) > largest) return errors.num
    return error ?? calculate(readArguments(name, args, context), context)
  }
}

function readArguments(name: string, args: FormulaValue[], context: FormulaContext) {
  const dates = dateArguments[name] ?? 0
  return args.map((value, index) => {
    if (value instanceof Error) return libraryErrors.get(value) ?? value
    return index < dates && typeof value === 'string'
      ? (toDate(value, context)?.toDate() ?? errors.value)
      : value
  })
}
