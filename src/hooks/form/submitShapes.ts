import { toSubmitValue, type ComponentModel, type FieldValue } from '@/core/fields'
import { coreContext } from '@/locales'

/**
 * Turns a form's values into what the server takes. New options get their keys by that, so an unchanged value keeps its shape:
 * a second try after a broken connection has to send the same options.
 */
export function createSubmitShapes() {
  const shapes = new Map<string, { value: FieldValue; shape: FieldValue }>()

  return function toShape(field: ComponentModel, value: FieldValue): FieldValue {
    const known = shapes.get(field.id)
    if (known && known.value === value) return known.shape
    const shape = toSubmitValue(field, value, coreContext)
    shapes.set(field.id, { value, shape })
    return shape
  }
}
