import { inject, type InjectionKey } from 'vue'
import type { Worksheet } from '@/api/types/worksheets'
import type { ComponentModel, FieldValue, FieldValues } from '@/core/fields'
import type { RuleEffects } from '@/core/rules'
import type { MainRecord } from '@/hooks/form/formSetup'

/**
 * What every field editor is given. An editor draws `modelValue` and reports each change by `update:modelValue`.
 * It keeps no second copy, so a value that comes from elsewhere (a default, a rule, Cancel) shows at once.
 */
export interface EditorProps<Value = FieldValue> {
  field: ComponentModel
  modelValue: Value
  disabled?: boolean
}

/** What an editor may need to know of the form that it stands in. No editor reads the page's query. */
export interface FormSurroundings {
  readonly state: 'create' | 'edit'
  /** The form is open to people who haven't signed in. */
  readonly isPublic: boolean
  readonly shareId: string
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
  /** The enclosing record, while a row of a sub-form is edited. */
  readonly main?: MainRecord
  /** What the rules say about the columns of a sub-form or reference. */
  columnEffectsOf(fieldId: string): Record<string, RuleEffects>
  /** For a value that the record held already and that its field loads by itself: it counts as no change. */
  setValue(fieldId: string, value: FieldValue, cause: 'initial'): void
  /** A save waits while any field is busy, such as with an upload. */
  setBusy(fieldId: string, busy: boolean): void
}

export const formSurroundingsKey: InjectionKey<FormSurroundings> = Symbol('form surroundings')

export function useFormSurroundings(): FormSurroundings {
  const surroundings = inject(formSurroundingsKey)
  if (!surroundings) throw new Error('Field editors stand in a record form')
  return surroundings
}
