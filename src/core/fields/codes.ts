import { shownComponent } from '../formulas/fields.ts'
import { isSelect } from './options.ts'
import type { Component, FieldValue } from './types.ts'

/** Stands in for a text that no code can hold. */
export const invalidData = 'invalid-data'

/** More bars than these are too thin for scanners, and wider than the picture that a phone can draw. */
const longestBars = 80

/** Such a code opens its record wherever it is scanned. */
export const leadsToRecord = ({ extra }: Component<'DATA_BARCODE'>) =>
  extra?.type !== 'BARCODE' && extra?.dataSourceType === 'RECORD_LINK'

/**
 * What a code says of the field that it shows; "" when there is nothing to say. Bars only stand for texts, and texts and
 * numbers stand in a code as they are, without units. `describe` puts everything else into words.
 */
export function codeContent(
  { extra, referenceComponentId }: Component<'DATA_BARCODE'>,
  value: FieldValue,
  coded: Component,
  describe: (value: FieldValue, shown: Component) => string,
): string {
  const shown = shownComponent(coded)
  // A choice is kept by the keys of its options. A code says their names.
  const content = value && isSelect(shown) ? describe(value, shown) : value
  const isBarcode = extra?.type === 'BARCODE'
  if (!content || (isBarcode && typeof content !== 'string')) return ''
  if (typeof content === 'object') return describe(content, shown)
  // The id of a new row changes when it is saved.
  if (referenceComponentId === 'rowId' && String(content).startsWith('T_')) return ''
  const text = referenceComponentId === 'rowId' ? `id-${content}` : String(content)
  return isBarcode ? toBars(text) : text
}

/** Bars know no Chinese characters, which are left out. What holds others that they don't know would be a different text. */
function toBars(text: string): string {
  const rest = text.replace(/[\u4e00-\u9fff\u{20000}-\u{2fa1f}]/gu, '')
  return /^\p{ASCII}+$/u.test(rest) && rest.length <= longestBars ? rest : invalidData
}
