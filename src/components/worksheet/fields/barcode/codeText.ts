import { clientConfig } from '@/config/clientConfig'
import { getRuntimeConfig } from '@/config/siteConfiguration'
import type { Component, FieldValue } from '@/core/fields'
import { pageAddress } from '@/platform'
import { describeValue } from '../texts'

/** The record that a code stands on. */
export interface CodeRecord {
  recordId: string
  worksheetId: string
}

/** What the code of a field says; "" when it has nothing to say. Bars only stand for texts. */
export function codeText(field: Component<'DATA_BARCODE'>, value: FieldValue, record: CodeRecord): string {
  const { type, dataSourceType } = field.extra ?? {}
  const isBarcode = type === 'BARCODE'
  if (!isBarcode && dataSourceType === 'RECORD_LINK') return recordCodeLink(field, record)
  if (!value || (isBarcode && typeof value !== 'string')) return ''
  const text = field.referenceComponentId === 'rowId' ? `id-${value}` : describeValue(value, field)
  return isBarcode ? toBars(text) : text
}

/** Opens the record wherever it is scanned. */
function recordCodeLink({ id }: Component, { recordId, worksheetId }: CodeRecord) {
  const page = pageAddress('/pages/scan-code/redirect', { recordId, componentId: id ?? '', worksheetId })
  return `${clientConfig.VITE_MAIN_API_ENDPOINT || getRuntimeConfig('endpoint.default')}/m${page}`
}

/** Stands in for a text that no code can hold. */
export const invalidData = 'invalid-data'

/** Bars know no Chinese characters, which are left out. What holds others that they don't know would be a different text. */
function toBars(text: string): string {
  const rest = text.replace(/[\u4e00-\u9fff\u{20000}-\u{2fa1f}]/gu, '')
  return /^\p{ASCII}+$/u.test(rest) ? rest : invalidData
}
