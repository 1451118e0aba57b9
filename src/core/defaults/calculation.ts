import type { CoreContext } from '../context.ts'
import type { FormulaContext } from '../formulas/context.ts'
import type { ProgramRunner } from '../formulas/formulaDefault.ts'
import {
  createComponentModels,
  type ComponentModel,
  type ComponentRegistry,
  type ComponentType,
  type FieldValue,
} from '../fields/index.ts'
import { keepsLinkedValue } from '../fields/isType.ts'
import { saysSame } from '../fields/sameness.ts'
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

/** These have to be brought up to date before a record is saved. */
export const computedTypes: readonly ComponentType[] = [
  'REFERENCE_FIELD',
  'DATA_BARCODE',
  'SUMMARY',
  'FORMULA',
  'TEXT_COMB',
]

export const isComputed = (field: ComponentModel) =>
  computedTypes.includes(field.type) && !keepsLinkedValue(field)

/** Tells whether the value is another one. */
export function storeValue({ form, registry }: Calculation, id: string, value: FieldValue): boolean {
  const isSame = value === undefined || saysSame(registry.get(id), form.get(id), value)
  if (!isSame) form.set(id, value, 'default')
  return !isSame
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
