import type { CoreContext } from '../context.ts'
import type { FormulaContext } from '../formulas/context.ts'
import type { ProgramRunner } from '../formulas/formulaDefault.ts'
import { createComponentModels, type ComponentRegistry, type FieldValue } from '../fields/index.ts'
import { systemFields } from '../fields/systemFields.ts'
import type { DefaultValueSource } from './source.ts'

export interface RecordForm {
  /** Gives a `NotHere` for what is on its way, or can't be worked out here. */
  get(id: string): FieldValue
  /** Is given a `NotHere` for what can't be worked out here. */
  set(id: string, value: FieldValue, cause: 'default'): void
}

/** The fields of a record and where their values are read. */
export interface RecordView {
  registry: ComponentRegistry
  form: Pick<RecordForm, 'get'>
  /** The record that holds this one as a row. */
  mainRecord?: RecordView
  /** The server has filled it in, hidden fields included. What a new record holds was filled in here. */
  isSaved?: boolean
  /** There may be other fields, of which the reader isn't told. */
  isPartial?: boolean
}

/** All that the calculation of a record's default values works with. */
export interface Calculation extends RecordView {
  form: RecordForm
  source: DefaultValueSource
  context: CoreContext
  /** Without one, defaults that are programs stay empty. */
  runProgram?: ProgramRunner
  fetchPart?: FormulaContext['fetchPart']
}

/** The worksheet's fields and those that every record has. */
export function withSystemFields({
  registry,
  context,
}: Pick<Calculation, 'registry' | 'context'>): ComponentRegistry {
  const complete: ComponentRegistry = new Map(registry)
  const missing = [...systemFields.values()].filter(({ id = '' }) => !registry.has(id))
  createComponentModels(missing, context, complete)
  return complete
}

export function toFormulaContext({ context, source, fetchPart }: Calculation): FormulaContext {
  return {
    ...context,
    fetchPart,
    departmentNameOf: async (memberId) => (await source.findDepartments(memberId))[0]?.name ?? '',
  }
}
