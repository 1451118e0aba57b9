import type { CoreContext } from '../../context.ts'
import { validateValue } from '../../validation/index.ts'
import { completeSettings } from '../typeSettings.ts'
import { generateKey } from '../keys.ts'
import type { CommonSettings, SettingsOf } from '../settings.ts'
import type { Component, ComponentType, DefaultValueSetting, FieldValue } from '../types.ts'

/** The field models of one worksheet, by id. Each opened page or form has its own. */
export type ComponentRegistry = Map<string, ComponentModel>

/** What a model may ask for while it is built. */
export interface ModelScope {
  /** The other fields of its worksheet. */
  registry: ComponentRegistry
  /** Builds the models of fields that belong to another worksheet. */
  createForeignModels(definitions: readonly Component[]): ComponentModel[]
}

/** What a form decides about a field while it is open. Without it, the field's definition counts. */
export interface FieldState {
  required?: boolean
  editable?: boolean
  /** The earliest and latest date or time, where a field is limited. */
  startTime?: string
  endTime?: string
}

/* eslint-disable @typescript-eslint/no-unsafe-declaration-merging -- the constructor copies the whole definition */

/** A model reads like the definition that it was built from, with nothing left out. */
export interface ComponentModel<Type extends ComponentType = ComponentType> extends Readonly<
  Component<Type>
> {
  readonly id: string
  readonly key: string
  readonly name: string
  readonly hint: string
  readonly description: string
  readonly readable: boolean
  readonly editable: boolean
  readonly createReadable: boolean
  readonly required: boolean
  readonly unique: boolean
  readonly extra: SettingsOf<Type>
  readonly defaultValue: DefaultValueSetting
}

/** One field of a worksheet: its definition and what follows from its type. It never changes once it is built. */
export class ComponentModel<Type extends ComponentType = ComponentType> {
  declare readonly type: Type
  readonly context: CoreContext

  constructor(definition: Component, context: CoreContext) {
    this.context = context
    Object.assign(this, definition, {
      id: definition.id ?? '',
      key: definition.id || definition.key || generateKey(),
      name: definition.name ?? context.translate(`fm.components.fields.${definition.type}`),
      hint: definition.hint ?? '',
      description: definition.description ?? '',
      readable: definition.readable ?? true,
      editable: definition.editable ?? true,
      createReadable: definition.createReadable ?? false,
      required: definition.required ?? false,
      unique: definition.unique ?? false,
      extra: completeSettings(definition),
      defaultValue: definition.defaultValue ?? {},
    })
  }

  /** What the field holds in a new record before anything is calculated; null for nothing. */
  get defaultFormValue(): FieldValue {
    const { defaultValue }: CommonSettings = this.extra
    return (Array.isArray(defaultValue) && defaultValue[0]?.custom?.[0]?.staticValue) || null
  }

  /** The value as one line of text. */
  formatString(value: FieldValue): string {
    return toText(value)
  }

  /** What is wrong with the value, in the user's language; "" when nothing is. */
  validate(value: FieldValue, state: FieldState = {}): string {
    const { required = this.required, editable = this.editable } = state
    return this.check(value, this.rules({ ...state, required, editable }))
  }

  protected check(value: FieldValue, rules: string[]): string {
    return rules.length ? validateValue(value, rules, { field: this.name, locale: this.context.locale }) : ''
  }

  /** Only `required` judges an empty value; the rules of a type add to it. */
  protected rules({ required, editable }: FieldState): string[] {
    return required && editable ? ['required'] : []
  }
}

/** A field that nobody fills in, so there is nothing to check. */
export class DisplayComponentModel<Type extends ComponentType = ComponentType> extends ComponentModel<Type> {
  override validate() {
    return ''
  }
}

/** People, departments, files and regions are shown by name. */
export function toText(value: unknown): string {
  if (value === null || value === undefined) return ''
  if (Array.isArray(value)) return value.map(toText).filter(Boolean).join(',')
  if (typeof value !== 'object') return String(value)
  const { nickname, name } = value as Record<string, unknown>
  const text = nickname ?? name ?? ''
  return typeof text === 'object' ? '' : String(text)
}
