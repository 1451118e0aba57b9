import { clientConfig } from '@/config/clientConfig'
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
  return isBarcode ? toAscii(text) || 'invalid-data' : text
}

/** Opens the record wherever it is scanned. */
function recordCodeLink({ id }: Component, { recordId, worksheetId }: CodeRecord) {
  const page = pageAddress('/pages/scan-code/redirect', { recordId, componentId: id ?? '', worksheetId })
  return `${clientConfig.VITE_MAIN_API_ENDPOINT}/m${page}`
}

const toAscii = (text: string) => text.replace(/\P{ASCII}/gu, '')
