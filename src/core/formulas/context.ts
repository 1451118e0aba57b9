import type { CoreContext } from '../context.ts'
import type { FieldReference } from './references.ts'
import type { FormulaValue } from './values.ts'

/** What the functions of a formula may ask the world for. */
export interface FormulaContext extends CoreContext {
  /** The name of the member's first department; "" without one. */
  departmentNameOf(memberId: string): Promise<string>
  /** Where parts of the program may get lost on their way: asks for one until it is there. */
  fetchPart?<Part>(load: () => Promise<Part>): Promise<Part>
}

/** Gives the value of a field for the function or operator that takes it; undefined when there is no such field. */
export type ReadField = (reference: FieldReference, consumer: string) => FormulaValue

export type FormulaFunction = (
  args: FormulaValue[],
  context: FormulaContext,
) => FormulaValue | Promise<FormulaValue>

export type FunctionTable = Record<string, FormulaFunction>
