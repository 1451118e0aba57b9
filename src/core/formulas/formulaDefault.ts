import type { DefaultValueSetting } from '../fields/types.ts'
import type { FormulaContext } from './context.ts'
import { defaultValueFormulaParser } from './evaluate.ts'
import type { FindField } from './fields.ts'
import { toFormulaOperand } from './operands.ts'
import { splitFormulaTokens, wordingOf, type FieldReference, type TemplatePiece } from './references.ts'
import type { FormulaValue } from './values.ts'

/**
 * Runs a small program that a worksheet's designer wrote: the body of a function that reads field values from `$fields`.
 * It runs where it can reach nothing else, and not for long. Rejects when the program fails.
 */
export type ProgramRunner = (code: string, values: Record<string, unknown>) => Promise<unknown>

/** The value of a default that is a formula, or a program, over other fields; null when it has none. */
export async function calcFormulaDefaultValue(
  { formula = '', customFormulaFlag }: DefaultValueSetting,
  find: FindField,
  context: FormulaContext,
  runProgram?: ProgramRunner,
): Promise<unknown> {
  const pieces = splitFormulaTokens([formula])
  const wording = wordingOf(pieces)
  const read = (reference: FieldReference, consumer: string) => {
    const field = find(reference)
    return field ? toFormulaOperand(field, { consumer, wording, clock: context }) : undefined
  }
  if (customFormulaFlag) return runProgram ? run(pieces, (reference) => read(reference, ''), runProgram) : ''

  const result = await defaultValueFormulaParser.parse(formula, read, context)
  return result === ' ' ? '' : result
}

/** The program reads each field from a table of values; what looks like a field and is none stays program text. */
async function run(
  pieces: TemplatePiece[],
  read: (reference: FieldReference) => FormulaValue,
  runProgram: ProgramRunner,
) {
  const values: Record<string, FormulaValue> = {}
  const code = pieces.map((piece) => {
    if (typeof piece === 'string') return piece
    const name = [piece.fieldId, piece.tableId].filter(Boolean).join('~')
    const value = read(piece)
    if (value === undefined) return `<${name}>`
    values[name] = value
    return `$fields["${name}"]`
  })
  try {
    return await runProgram(code.join(''), values)
  } catch {
    return ''
  }
}
