import type { ComponentModel } from './models/model.ts'
import type { SettingsOf } from './settings.ts'
import type { Component, ComponentType } from './types.ts'

/** Whether a field is of one of the types. Where it is, the compiler knows its settings. */
export function isType<Type extends ComponentType>(
  field: ComponentModel,
  ...types: Type[]
): field is ComponentModel<Type>
export function isType<Type extends ComponentType>(
  field: Component,
  ...types: Type[]
): field is Component<Type>
export function isType(field: Component, ...types: ComponentType[]) {
  return types.includes(field.type)
}

/** The settings of a field that may be of another type, or not be there at all; undefined then. */
export function settingsOf<Type extends ComponentType>(
  field: Component | null | undefined,
  ...types: Type[]
): SettingsOf<Type> | undefined {
  return field && isType(field, ...types) ? field.extra : undefined
}

/** Whether linked records are shown as a table. On a record's page, they have a tab of their own then. */
export const isLinkedTable = (field: Component) => settingsOf(field, 'REFERENCE_RECORD')?.present === 'TABLE'

/**
 * Whether a field goes on showing what the record behind a link was when it was linked, also if that was nothing. Only another
 * link changes it.
 */
export const keepsLinkedValue = (field: Component) => settingsOf(field, 'REFERENCE_FIELD')?.type === 'STORAGE'
