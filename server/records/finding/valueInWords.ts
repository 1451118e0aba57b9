import { isSelect, chosenWords } from '../../../src/core/fields/options.ts'
import type { ComponentModel, FieldValue } from '../../../src/core/fields/index.ts'
import { shownComponent } from '../../../src/core/formulas/fields.ts'

/** How the log, a print and a sheet name a value that isn't empty. */
export function valueInWords(field: ComponentModel, value: FieldValue): string {
  const shown = shownComponent(field)
  return isSelect(shown) ? chosenWords(shown, value).join(',') : field.formatString(value)
}
