/*
 * Calculates a formula by walking the tree that parseFormula makes of it, from the operands up to
 * the root. Field values come from the caller's read function, and functions come from the
 * parser's own table or else from a spreadsheet library that is loaded on demand and shared by
 * both parsers. Errors travel upwards as ordinary values until toResult turns them into null. The
 * walk stays synchronous until a function or the library has to be waited for.
 */
import { add, withoutNoise } from '../numbers.ts'
import type { Clock } from '../time/index.ts'
import type { FormulaContext, FunctionTable, ReadField } from './context.ts'
import { errors } from './errors.ts'
import { defaultValueFunctions, formulaFieldFunctions } from './functions/own.ts'
import { FormulaSyntaxError, parseFormula, type FormulaNode, type Operator } from './parser.ts'
import { toDate, toNumber, toText, type FormulaValue } from './values.ts'

type Result = FormulaValue | Promise<FormulaValue>

/** Calculates formulas with functions of its own before those of a spreadsheet. */
class FormulaParser {
  private readonly functions: FunctionTable

  constructor(functions: FunctionTable) {
    this.functions = functions
  }

  /** The result, or null when the formula is wrong or can't be calculated. */
  async parse(formula: string, read: ReadField, context: FormulaContext) {
    // An empty formula gives an empty text, so that it can be told from a wrong one, which gives
    // null.
    if (formula.trim() === '') return ''
    const tree = parseFormula(formula)
    return tree instanceof FormulaSyntaxError ? null : toResult(await this.evaluate(tree, read, context))
  }

  /** Calls one function by its name. */
  async call(name: string, args: FormulaValue[], context: FormulaContext) {
    return toResult(await this.apply(name, args, context))
  }

  /** `consumer` is the function or operator that takes the value. */
  private evaluate(node: FormulaNode, read: ReadField, context: FormulaContext, consumer = ''): Result {
    switch (node.kind) {
      case 'constant':
        return node.value
      case 'text':
        return node.pieces
          .map((piece) => {
            if (typeof piece === 'string') return piece
            const value = read(piece, '&')
            // Inside a text, an unknown field stays visible as its token; standing alone, it
            // counts as an empty text.
            return value === undefined ? `<${piece.fieldId}>` : toText(value)
          })
          .join('')
      case 'field':
        return read(node.reference, consumer) ?? ''
      case 'negation':
        // Taken as 0 minus the value, so it follows the same rules for numbers and errors as a
        // subtraction.
        return whenReady([this.evaluate(node.operand, read, context, '-')], ([value]) =>
          calculate('-', 0, value),
        )
      case 'call': {
        // With 1 and 3 in the field, SUM(<id>, 2) gets the arguments 1, 3 and 2. Any other list is
        // wrapped once more, since flatMap would otherwise spread it too.
        const args = node.args.flatMap((arg) => {
          const value = this.evaluate(arg, read, context, node.name)
          // A field of several numbers stands for as many arguments.
          return arg.kind === 'field' && Array.isArray(value) ? value : [value]
        })
        return whenReady(args, (values) => this.apply(node.name, values, context))
      }
      case 'operation': {
        // An operand is read for the operator before it, the first one for the operator after it.
        // This needs at least one entry in rest.
        const operands = [
          this.evaluate(node.first, read, context, node.rest[0]!.operator),
          ...node.rest.map(({ operator, operand }) => this.evaluate(operand, read, context, operator)),
        ]
        // Works from left to right, where the operator at an index belongs to the operand at the
        // same index: 10-4-3 is 6-3, so 3.
        return whenReady(operands, ([first, ...others]) =>
          others.reduce(
            (left, right, index) => operate(node.rest[index]!.operator, left, right, context),
            first,
          ),
        )
      }
    }
  }

  /** "STDEV.S" is STDEVS in the tables. */
  private apply(fullName: string, args: FormulaValue[], context: FormulaContext): Result {
    const name = fullName.replaceAll('.', '')
    // Asking for own keys keeps names that every object inherits, such as "constructor", from
    // passing as functions.
    const own = Object.hasOwn(this.functions, name) ? this.functions[name] : undefined
    // An error among the arguments is the result at once, so the own functions aren't called with
    // one. Library functions do get it and deal with it themselves.
    if (own) return args.find((value) => value instanceof Error) ?? own(args, context)
    return library
      ? applyFromLibrary(library, name, args, context)
      : loadLibrary(context).then((loaded) => applyFromLibrary(loaded, name, args, context))
  }
}

type Library = typeof import('./functions/spreadsheet.ts')

/**
 * Once this is set, library functions are called without waiting. If loading fails it stays unset,
 * and the next call tries again.
 */
let library: Library | undefined

/** The library of spreadsheet functions is large. It comes with the first formula that calls one of them. */
async function loadLibrary({ fetchPart = (load) => load() }: FormulaContext): Promise<Library> {
  library = await fetchPart(() => import('./functions/spreadsheet.ts'))
  return library
}

function applyFromLibrary(
  { findSpreadsheetFunction }: Library,
  name: string,
  args: FormulaValue[],
  context: FormulaContext,
): Result {
  // A name that the library doesn't know gives #NAME?, and a function that throws gives #VALUE!. A
  // promise that it returns is passed on without being awaited here.
  try {
    return findSpreadsheetFunction(name)?.(args, context) ?? errors.name
  } catch {
    return errors.value
  }
}

/**
 * The two parsers differ only in the functions that they put before the library.
 */
export const defaultValueFormulaParser = new FormulaParser(defaultValueFunctions)
export const formulaComponentParser = new FormulaParser(formulaFieldFunctions)

/** Goes on at once, unless a function still waits for its answer. */
function whenReady(values: Result[], next: (values: FormulaValue[]) => Result): Result {
  // Promise.all keeps the order of the values, which the operators and arguments rely on.
  return values.some((value) => value instanceof Promise)
    ? Promise.all(values).then(next)
    : next(values as FormulaValue[])
}

function toResult(value: FormulaValue) {
  if (value instanceof Error || value === undefined) return null
  // NaN and the infinities count as not calculable.
  if (typeof value === 'number') return Number.isFinite(value) ? withoutNoise(value) : null
  return value instanceof Date || Array.isArray(value) ? toText(value) : value
}

function operate(operator: Operator, left: FormulaValue, right: FormulaValue, clock: Clock): FormulaValue {
  // If both sides are errors, the left one wins.
  const error = [left, right].find((value) => value instanceof Error)
  if (error) return error

  switch (operator) {
    case '&':
      return toText(left) + toText(right)
    case '+':
    case '-':
    case '*':
    case '/':
    case '^':
      return calculate(operator, left, right)
    default:
      return compare(operator, left, right, clock)
  }
}

function calculate(operator: '+' | '-' | '*' | '/' | '^', left: FormulaValue, right: FormulaValue) {
  // Negation comes here without passing through operate, so an error in its operand has to be
  // caught again.
  if (right instanceof Error) return right
  const [a, b] = [toNumber(left), toNumber(right)]
  if (Number.isNaN(a) || Number.isNaN(b)) return errors.value
  // Checked ahead of the division, whose infinite or NaN result would otherwise be reported as
  // #NUM!.
  if (operator === '/' && b === 0) return errors.div0

  const results = { '+': add(a, b), '-': add(a, -b), '*': a * b, '/': a / b, '^': a ** b }
  // All five results are worked out, but only the one asked for is checked: -4 to the power of 0.5
  // is NaN and gives #NUM!.
  return Number.isFinite(results[operator]) ? results[operator] : errors.num
}

function compare(operator: Operator, left: FormulaValue, right: FormulaValue, clock: Clock) {
  const [a, b] = toComparable(left, right, clock)
  switch (operator) {
    case '=':
      return a === b
    case '<>':
      return a !== b
    case '<':
      return a < b
    case '>':
      return a > b
    case '<=':
      return a <= b
    default:
      return a >= b
  }
}

/** Two values of one kind: a text beside a number counts as its number if it has one, beside a date as its date. */
function toComparable(
  left: FormulaValue,
  right: FormulaValue,
  clock: Clock,
): [string | number, string | number] {
  if (left instanceof Date || right instanceof Date) {
    // A side that isn't a date becomes NaN, for which every comparison is false except "<>".
    return [toDate(left, clock)?.valueOf() ?? NaN, toDate(right, clock)?.valueOf() ?? NaN]
  }
  // Without the rounding, 0.1*3 would be 0.30000000000000004 and differ from 0.3.
  const numbers: [number, number] = [withoutNoise(toNumber(left)), withoutNoise(toNumber(right))]
  // At least one side must be a number or boolean. Two texts are compared as texts, so "10" comes
  // before "9".
  if ((isNumeric(left) || isNumeric(right)) && !numbers.some(Number.isNaN)) return numbers
  // A number beside a text that has none keeps its type: "=" is then false and "<>" true.
  return [isNumeric(left) ? Number(left) : toText(left), isNumeric(right) ? Number(right) : toText(right)]
}

const isNumeric = (value: FormulaValue) => typeof value === 'number' || typeof value === 'boolean'
