import { ComponentModel } from './model.ts'
import { valueOf } from '../shapes.ts'
import type { FieldValue, LocationValue } from '../types.ts'

export class LocationComponentModel extends ComponentModel<'LOCATION'> {
  override formatString(value: FieldValue) {
    return valueOf('LOCATION', value)?.address ?? ''
  }
}

/** What a place is called and where it is. Some have only one of them. */
export const placeLines = ({ title, address }: LocationValue) => [title, address].filter(Boolean)
