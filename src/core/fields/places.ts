/*
 * Writes a location as its address alone, or "" where there is none.
 */
import { ComponentModel } from './model.ts'
import type { FieldValue, LocationValue } from './types.ts'

export class LocationComponentModel extends ComponentModel {
  override formatString(value: FieldValue) {
    return (value as LocationValue | null)?.address ?? ''
  }
}
