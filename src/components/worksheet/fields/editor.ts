import { inject, type InjectionKey, type Ref } from 'vue'
import type { RequestFailure } from '@/api/client/requestFailure'
import type { Worksheet } from '@/api/types/worksheets'
import type {
  ComponentModel,
  ComponentType,
  FieldValue,
  FieldValues,
  LinkedRecord,
  ValueOf,
} from '@/core/fields'
import type { RuleEffects } from '@/core/rules'
import type { Editing, FieldWork, MainRecord } from '@/hooks/form/formSetup'

/**
 * What the editor of a type is given, such as `EditorProps<'DIGIT'>`. An editor draws `modelValue` and reports each change
 * by `update:modelValue`. It keeps no second copy, so a value that comes from elsewhere (a default, a rule, Cancel) shows
 * at once.
 */
export interface EditorProps<Type extends ComponentType> {
  field: ComponentModel<Type>
  modelValue: ValueOf<Type> | null
  disabled?: boolean
}

/** What an editor may need to know of the form that it stands in. No editor reads the page's query. */
export interface FormSurroundings {
  /** Tells one form from another, also after the window was loaded anew. */
  readonly key: string
  readonly state: 'create' | 'edit'
  /** It was begun before: what the user has emptied since stays so. */
  readonly isResumed: boolean
  /** Whether a member of the organization fills it in. Editors ask the platform through `useRecordAccess()`. */
  readonly access: { readonly isMember: boolean }
  readonly appId: string
  readonly worksheetId: string
  readonly worksheet: Pick<Worksheet, 'worksheetPermission'>
  /** The user's role in the application. */
  readonly role?: string
  readonly viewId: string
  readonly recordId: string
  /** The worksheet's fields and what the form holds for them right now. */
  readonly fields: readonly ComponentModel[]
  readonly values: Readonly<FieldValues>
  /** Gives them to those who calculate with them. */
  read(id: string): FieldValue
  readonly savedValues: Readonly<FieldValues>
  /** What the server may have beside the saved values. */
  readonly sent: readonly FieldValues[]
  /** The enclosing record, while a row of a sub-form is edited. */
  readonly main?: MainRecord
  /** What the rules say about the columns of a sub-form or reference. */
  columnEffectsOf(fieldId: string): Record<string, RuleEffects>
  /** Why the rows of a sub-form or the links aren't there, and a way to ask for them again. */
  rowsFailureOf(fieldId: string): RequestFailure | undefined
  /** Whether all of them are there, so that the list can be changed. */
  hasAllRows(fieldId: string): boolean
  loadRows(fieldId: string): Promise<void>
  /** Fills in what a new record finds out by itself. */
  preset(fieldId: string, value: FieldValue): void
  /** Lets the field's links follow records that were changed elsewhere. */
  renewLinks(fieldId: string, renew: (links: LinkedRecord[]) => LinkedRecord[]): void
  /** A save waits while any field is busy, such as with an upload. Without work, the field is free again. */
  setBusy(fieldId: string, work?: FieldWork): void
  /** Pages that were opened from a field say here what is being written on them. */
  readonly editing: Pick<Editing, 'above'>
}

/** What a screen reader is told of the field with its input. */
interface FieldState {
  required: boolean
  invalid: boolean
  /** The element that shows its name. */
  nameId: string
}

export const fieldStateKey: InjectionKey<Readonly<Ref<FieldState>>> = Symbol('field state')

export const formSurroundingsKey: InjectionKey<FormSurroundings> = Symbol('form surroundings')

export function useFormSurroundings(): FormSurroundings {
  const surroundings = inject(formSurroundingsKey)
  if (!surroundings) throw new Error('Field editors stand in a record form')
  return surroundings
}
