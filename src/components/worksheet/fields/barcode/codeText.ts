import { clientConfig } from '@/config/clientConfig'
import { getRuntimeConfig } from '@/config/siteConfiguration'
import { isType, type Component, type FieldValue } from '@/core/fields'
import { shownComponent } from '@/core/formulas/fields'
import { pageAddress } from '@/platform'
import { readChoices } from '../select/choices'
import { describeValue } from '../texts'

/** The record that a code stands on. */
export interface CodeRecord {
  recordId: string
  worksheetId: string
}

/** What the code of a field says; "" when it has nothing to say. Bars only stand for texts. `coded` is the field that it shows. */
export function codeText(
  field: Component<'DATA_BARCODE'>,
  value: FieldValue,
  record: CodeRecord,
  coded: Component = field,
): string {
  const { type, dataSourceType } = field.extra ?? {}
  const isBarcode = type === 'BARCODE'
  if (!isBarcode && dataSourceType === 'RECORD_LINK') return recordCodeLink(field, record)
  const content = toContent(value, shownComponent(coded))
  if (!content || (isBarcode && typeof content !== 'string')) return ''
  const text = field.referenceComponentId === 'rowId' ? `id-${value}` : describeContent(content, coded)
  return isBarcode ? toBars(text) : text
}

/** A choice is kept by the keys of its options, which say nothing to whoever scans them. */
function toContent(value: FieldValue, coded: Component): FieldValue {
  if (!value || !isType(coded, 'SINGLE_SELECT', 'MULTIPLE_SELECT')) return value
  return readChoices(coded, value)
    .map(({ label }) => label)
    .join('、')
}

/** Texts and numbers stand in a code as they are, without units. */
const describeContent = (content: FieldValue, coded: Component) =>
  typeof content === 'object' ? describeValue(content, coded) : String(content)

/** Opens the record wherever it is scanned, once there is one. */
function recordCodeLink({ id }: Component, { recordId, worksheetId }: CodeRecord) {
  if (!recordId) return ''
  const page = pageAddress('/pages/scan-code/redirect', { recordId, componentId: id ?? '', worksheetId })
  return `${clientConfig.VITE_MAIN_API_ENDPOINT || getRuntimeConfig('endpoint.default')}/m${page}`
}

/** Stands in for a text that no code can hold. */
export const invalidData = 'invalid-data'

/** More bars than these are too thin for scanners, and wider than the picture that a phone can draw. */
const longestBars = 80

/** Bars know no Chinese characters, which are left out. What holds others that they don't know would be a different text. */
function toBars(text: string): string {
  const rest = text.replace(/[\u4e00-\u9fff\u{20000}-\u{2fa1f}]/gu, '')
  return /^\p{ASCII}+$/u.test(rest) && rest.length <= longestBars ? rest : invalidData
}
