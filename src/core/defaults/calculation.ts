import type { CoreContext } from '../context.ts'
import type { FormulaContext } from '../formulas/context.ts'
import type { FieldOfRecord } from '../formulas/fields.ts'
import type { ProgramRunner } from '../formulas/formulaDefault.ts'
import type { FieldReference } from '../formulas/references.ts'
import {
  createComponentModels,
  hasValue,
  type ComponentRegistry,
  type FieldValue,
  type FieldValues,
} from '../fields/index.ts'
import { readValue, rowsOf } from '../fields/records.ts'
import { systemFields } from '../fields/systemFields.ts'
import type { DefaultValueSource } from './source.ts'

export interface RecordForm {
  get(id: string): FieldValue
  set(id: string, value: FieldValue, cause: 'default'): void
}

/** The fields of a record and where their values are read. */
export interface RecordView {
  registry: ComponentRegistry
  form: Pick<RecordForm, 'get'>
  /** The record that holds this one as a row. */
  mainRecord?: RecordView
  /** There are other fields, of which the reader isn't told. */
  isPartial?: boolean
  /** Fields of a new record that only the server can work out, unless somebody fills them in. */
  left?: ReadonlySet<string>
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

/** Finds a field in the record, else in the one around it. */
export function findField(record: RecordView, reference: FieldReference): FieldOfRecord | null {
  const { fieldId, tableId } = reference
  const component = record.registry.get(tableId ?? fieldId)
  if (!component) return record.mainRecord ? findField(record.mainRecord, reference) : null
  if (!tableId) return { component, value: record.form.get(fieldId) }

  const column = component.referenceWorksheetComponents?.find(({ id }) => id === fieldId)
  if (!column) return null
  const own = record.form.get(fieldId)
  return {
    component: column,
    value: hasValue(own) ? own : readValue(rowsOf(record.form.get(tableId))[0], fieldId),
  }
}

/** All values of a record, laid over those of the record around it. */
export function readValues({ registry, form, mainRecord }: RecordView): FieldValues {
  const own = [...registry.keys()].map((id) => [id, withoutWayBack(form.get(id))])
  return { ...(mainRecord && readValues(mainRecord)), ...Object.fromEntries(own) }
}

/** A new record also shows the one that it was opened from. Until that is saved, nothing can be found by it. */
function withoutWayBack(value: FieldValue) {
  return Array.isArray(value) ? value.filter((entry) => !entry?.toWayProduce || entry.rowId) : value
}

export function toFormulaContext({ context, source, fetchPart }: Calculation): FormulaContext {
  return {
    ...context,
    fetchPart,
    departmentNameOf: async (memberId) => (await source.findDepartments(memberId))[0]?.name ?? '',
  }
}
