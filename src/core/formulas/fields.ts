import type { Component, FieldValue } from '../fields/types.ts'
import type { FieldReference } from './references.ts'

export interface FieldOfRecord {
  component: Component
  value: FieldValue
}

/** Finds a field with its value as the record stands; null when the field doesn't exist (any more). */
export type FindField = (reference: FieldReference) => FieldOfRecord | null

/** A field that shows another one is read as that one. */
export function shownComponent(component: Component): Component {
  const { type, referenceComponent } = component
  return type === 'REFERENCE_FIELD' && referenceComponent ? shownComponent(referenceComponent) : component
}
