/*
 * Reads the text of a formula into a tree of nodes by recursive descent. The parser climbs from
 * the loosest operator rank to the tightest, then reads signs, then a single operand, which may
 * lead back to the loosest rank through parentheses or arguments. Every token is taken at one
 * shared position that only moves forward. Mistakes in the formula are thrown inside the parser,
 * but parseFormula returns them as values and remembers them like trees.
 */
import { referencePattern, splitFormulaTokens, toReference } from './references.ts'
import type { FieldReference, TemplatePiece } from './references.ts'

export type Operator = '=' | '<>' | '<' | '>' | '<=' | '>=' | '&' | '+' | '-' | '*' | '/' | '^'

export type FormulaNode =
  | { kind: 'constant'; value: number | boolean | null }
  | { kind: 'text'; pieces: TemplatePiece[] }
  | { kind: 'field'; reference: FieldReference }
  | { kind: 'call'; name: string; args: FormulaNode[] }
  | { kind: 'negation'; operand: FormulaNode }
  /** Operators of one rank, applied from left to right. */
  | { kind: 'operation'; first: FormulaNode; rest: { operator: Operator; operand: FormulaNode }[] }

/**
 * Marks a mistake in the formula's text, so that parse can tell it from a failure of the program,
 * which it throws on.
 */
export class FormulaSyntaxError extends Error {}

/** From the loosest to the tightest. */
const operatorRanks = [/<>|<=|>=|==|[=<>]/y, /&/y, /[+-]/y, /[*/]/y, /\^/y]
/**
 * Has no sign, because signed reads that; "1.", ".5" and "1e3" all count as numbers.
 */
const numberToken = /(?:\d+(?:\.\d*)?|\.\d+)(?:e[+-]?\d+)?/iy
const textToken = /"(?:[^"]|"")*"/y
const nameToken = /[a-z_][\w.]*/iy
const referenceToken = new RegExp(referencePattern, 'y')

const constants: Record<string, boolean | null> = { TRUE: true, FALSE: false, NULL: null }

/** Far beyond what people write, and well within the call stack. */
const deepestNesting = 100

/**
 * Callers with the same text share one tree, so nobody may change its nodes.
 */
const parsed = new Map<string, FormulaNode | FormulaSyntaxError>()

/** Reads a spreadsheet formula; each text once. */
export function parseFormula(text: string): FormulaNode | FormulaSyntaxError {
  let result = parsed.get(text)
  if (!result) {
    result = parse(text)
    parsed.set(text, result)
  }
  return result
}

function parse(text: string) {
  try {
    return new Parser(text).parse()
  } catch (error) {
    if (error instanceof FormulaSyntaxError) return error
    throw error
  }
}

class Parser {
  private position = 0
  private depth = 0
  private readonly text: string

  constructor(text: string) {
    this.text = text
  }

  parse() {
    const formula = this.operation(0)
    // Without this check, "1 2" would pass as 1 and the rest would be dropped silently.
    if (this.position < this.text.length) throw this.unexpected()
    return formula
  }

  private operation(rank: number): FormulaNode {
    const pattern = operatorRanks[rank]
    // Past the last rank come the signs, so they bind tighter than "^": "-2^2" is the negation of
    // 2, raised to 2.
    if (!pattern) return this.signed()

    const first = this.operation(rank + 1)
    const rest: { operator: Operator; operand: FormulaNode }[] = []
    for (let token = this.take(pattern); token; token = this.take(pattern)) {
      const operator = token[0] === '==' ? '=' : (token[0] as Operator)
      // The operand is read one rank tighter: in "2 + 3 * 4", the part behind "+" comes back as
      // the whole product.
      rest.push({ operator, operand: this.operation(rank + 1) })
    }
    return rest.length ? { kind: 'operation', first, rest } : first
  }

  private signed(): FormulaNode {
    let negative = false
    // A loop rather than recursion, so a long run of signs doesn't deepen the call stack. Two
    // minus signs cancel out.
    for (let sign = this.take(/[+-]/y); sign; sign = this.take(/[+-]/y)) {
      if (sign[0] === '-') negative = !negative
    }
    const operand = this.operand()
    return negative ? { kind: 'negation', operand } : operand
  }

  private operand(): FormulaNode {
    // Where an operand is due, "<" can't be a comparison, so a field reference is tried here.
    const reference = this.take(referenceToken)
    if (reference) return { kind: 'field', reference: toReference(reference) }

    const number = this.take(numberToken)
    if (number) return { kind: 'constant', value: Number(number[0]) }

    const quoted = this.take(textToken)
    if (quoted)
      return { kind: 'text', pieces: splitFormulaTokens([quoted[0].slice(1, -1).replaceAll('""', '"')]) }

    const name = this.take(nameToken)
    // Upper case makes function names and constants work in any letter case.
    if (name) return this.named(name[0].toUpperCase())

    if (!this.take(/\(/y)) throw this.unexpected()
    const inner = this.nested(() => this.operation(0))
    if (!this.take(/\)/y)) throw this.unexpected()
    return inner
  }

  private named(name: string): FormulaNode {
    if (this.take(/\(/y)) return { kind: 'call', name, args: this.nested(() => this.args()) }
    if (!Object.hasOwn(constants, name)) throw new FormulaSyntaxError(`"${name}" has no meaning here`)
    return { kind: 'constant', value: constants[name]! }
  }

  private args() {
    const args: FormulaNode[] = []
    // Only "F()" has no arguments; after a comma another one must follow, or operand throws.
    if (this.take(/\)/y)) return args
    do args.push(this.operation(0))
    while (this.take(/,/y))
    if (!this.take(/\)/y)) throw this.unexpected()
    return args
  }

  private nested<T>(read: () => T) {
    if (++this.depth > deepestNesting) throw new FormulaSyntaxError('The formula is nested too deeply')
    const result = read()
    // Not reached when read throws, which does no harm: the error ends this parser, and each parse
    // starts a new one.
    this.depth--
    return result
  }

  /** The token at the current position, with the blanks around it. */
  private take(pattern: RegExp) {
    this.skipBlanks()
    // The sticky patterns are shared between parsers and keep their own lastIndex, so it must be
    // set before each match.
    pattern.lastIndex = this.position
    const match = pattern.exec(this.text)
    if (!match) return null
    this.position = pattern.lastIndex
    // Blanks behind a token go too, so that parse finds the true end of the text after the last
    // one.
    this.skipBlanks()
    return match
  }

  private skipBlanks() {
    while (/\s/.test(this.text.charAt(this.position))) this.position++
  }

  private unexpected() {
    return new FormulaSyntaxError(`Unexpected "${this.text.charAt(this.position)}" at ${this.position}`)
  }
}
