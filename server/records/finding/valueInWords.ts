/*
 * Turns one value of a field into plain text, choosing the way by the kind of field that
 * shownComponent gives: chosen options are joined by commas, a place by line breaks.
 */
import { isSelect, chosenWords } from '../../../src/core/fields/options.ts'
import {
  isFilledIn,
  placeLines,
  valueOf,
  type ComponentModel,
  type FieldValue,
} from '../../../src/core/fields/index.ts'
import { shownComponent } from '../../../src/core/formulas/fields.ts'

/** How the log, a print and a sheet name a value; "" for nothing. */
export function valueInWords(field: ComponentModel, value: FieldValue = null): string {
  const shown = shownComponent(field)
  if (!isFilledIn(shown, value)) return ''
  if (isSelect(shown)) return chosenWords(shown, value).join(',')
  const place = shown.type === 'LOCATION' && valueOf('LOCATION', value)
  // What is left is formatted by the field itself, not by the component that the cases above
  // looked at.
  return place ? placeLines(place).join('\n') : field.formatString(value)
}
