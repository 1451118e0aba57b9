import { ComponentModel } from './model.ts'
import { valueOf } from '../shapes.ts'
import type { FieldValue } from '../types.ts'

export class LocationComponentModel extends ComponentModel<'LOCATION'> {
  override formatString(value: FieldValue) {
    return valueOf('LOCATION', value)?.address ?? ''
  }
}
