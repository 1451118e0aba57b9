import { shallowReactive } from 'vue'
import type { Worksheet } from '@/api/types/worksheets'
import type { Pending } from '@/core/defaults'
import {
  isLinkedTable,
  valueOf,
  type ComponentModel,
  type FieldValue,
  type FieldValues,
  type WorksheetModel,
} from '@/core/fields'
import { generateKey } from '@/core/fields/keys'
import { readValue, rowsOf } from '@/core/fields/records'
import type { RuleEffects } from '@/core/rules'
import type { RecordAccess } from '../access/recordAccess'
import type { PermissionSetting } from './fieldPermissions'
import { roundRecordDigits } from './roundRecordDigits'

/** The record around the row of a sub-form, while the row is edited; or the one that a new record was opened from. */
export interface MainRecord {
  worksheetId: string
  /** Its field that is about to link the new record. */
  linkedBy?: string
  fields: readonly ComponentModel[]
  values: Readonly<FieldValues>
  /** Gives them to those who calculate with them. */
  read?(id: string): FieldValue
  /** The values that the server has. */
  savedValues?: Readonly<FieldValues>
  /** What the server may have beside them. */
  sent?: readonly FieldValues[]
}

/** Something that takes its time, such as an upload. Its field is saved when it has ended. */
export interface FieldWork {
  /** What a user who wants to save is told. */
  describe(): string
  /** The change is taken back. */
  cancel(): void
}

/** What the user is in the middle of. It goes on when the record is loaded anew. */
export interface Editing {
  /** Tells the fields of one record's form from those of another. */
  key: string
  /** The fields that the user has reached. Nobody is told of mistakes in the others yet. */
  checked: Set<string>
  busy: Map<string, FieldWork>
  /** What fields would hold if the pages that were opened from them, such as that of a row, were done as they stand. */
  above: Map<string, ReadAbove | undefined>
}

/** Gives nothing where nothing was typed. */
export type ReadAbove = () => FieldValue | undefined

export const startEditing = (): Editing => ({
  key: generateKey(),
  checked: shallowReactive(new Set<string>()),
  busy: shallowReactive(new Map<string, FieldWork>()),
  above: new Map(),
})

/** A form, as the one that takes its place needs to know it. */
export interface FormerForm {
  readonly key: string
  readonly savedValues: Readonly<FieldValues>
  readonly values: Readonly<FieldValues>
  /** What the server may have. */
  readonly sent?: readonly FieldValues[]
  /** What still had to follow a change there. */
  readonly pending?: Pending
  /** What was filled in there over a value that the server would have worked out. */
  readonly decidedIds?: readonly string[]
  /** Missing after the window was loaded anew. */
  readonly editing?: Editing
}

export interface FormSetup extends PermissionSetting {
  worksheet: Worksheet
  access: Pick<RecordAccess, 'isMember' | 'source' | 'isFree' | 'findLinkedRecords'>
  appId?: string
  recordId?: string
  /** The values of the record, or those that a new one is given. */
  values?: FieldValues
  main?: MainRecord
  /** The sub-forms whose rows are all in `values`. The form asks for the others. */
  knownRows?: readonly string[]
  /** What the rules of the main record say about the fields of its rows. */
  imposed?: Record<string, RuleEffects>
  /** The form of the same record as it was loaded before. What was typed there goes on. */
  former?: FormerForm
  /** A row that was filled in before goes on, too. */
  isResumed?: boolean
}

/** What a form holds when it opens. */
export function startValues(
  model: WorksheetModel,
  { access, state, recordId, values = {} }: FormSetup,
): FieldValues {
  const given = state === 'edit' ? roundRecordDigits(model.components, values) : { ...values }
  for (const { id, type } of model.components)
    if (id in given) given[id] = valueOf(type, readValue(given, id)) ?? null
  if (state === 'edit') return { ...given, id: recordId }
  // Who makes a record is known before it is saved.
  const { currentUser } = access.source
  const start: FieldValues = {
    createdBy: currentUser && [currentUser],
    ...model.initDefaultFormValue(),
    ...given,
  }
  for (const { id, type } of model.components) {
    if (type === 'SINGLE_SELECT' || type === 'MULTIPLE_SELECT') start[id] ??= []
  }
  return start
}

/** The sub-form that the form's row stands in: its other rows, and all of them as the server has them. */
export function rowsAround({ worksheet, main, values }: FormSetup) {
  const tables = (main?.fields ?? []).filter(
    ({ type, referenceWorksheetId }) => type === 'SUBFORM' && referenceWorksheetId === worksheet.id,
  )
  const rowsIn = (record?: Readonly<FieldValues>) => tables.flatMap(({ id }) => rowsOf(record?.[id]))
  return {
    siblings: rowsIn(main?.values).filter(({ rowId }) => rowId !== values?.rowId),
    stored: [main?.savedValues, ...(main?.sent ?? [])].flatMap(rowsIn),
  }
}

/** Rows and actions have no tabs: what they show stands in the form. */
export function hasTab(field: ComponentModel, { shownIds }: FormSetup) {
  const isShown = shownIds && (!shownIds.length || shownIds.includes(field.id))
  return !isShown && isLinkedTable(field)
}
