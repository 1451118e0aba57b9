import { clientConfig } from '@/config/clientConfig'
import { getRuntimeConfig } from '@/config/siteConfiguration'
import { isType, type Component, type FieldValue } from '@/core/fields'
import { codeContent, leadsToRecord } from '@/core/fields/codes'
import { pageAddress } from '@/platform'
import { readChoices } from '../select/choices'
import { describeValue } from '../texts'

/** The record that a code stands on. */
export interface CodeRecord {
  recordId: string
  worksheetId: string
}

/** What the code of a field says; "" when it has nothing to say. `coded` is the field that it shows. */
export function codeText(
  field: Component<'DATA_BARCODE'>,
  value: FieldValue,
  record: CodeRecord,
  coded: Component = field,
): string {
  return leadsToRecord(field)
    ? recordCodeLink(field, record)
    : codeContent(field, value, coded, describeContent)
}

function describeContent(content: FieldValue, coded: Component): string {
  if (!isType(coded, 'SINGLE_SELECT', 'MULTIPLE_SELECT')) return describeValue(content, coded)
  return readChoices(coded, content)
    .map(({ label }) => label)
    .join('、')
}

/** An unsaved record has no link. */
function recordCodeLink({ id }: Component, { recordId, worksheetId }: CodeRecord) {
  if (!recordId) return ''
  const page = pageAddress('/pages/scan-code/redirect', { recordId, componentId: id ?? '', worksheetId })
  return `${clientConfig.VITE_MAIN_API_ENDPOINT || getRuntimeConfig('endpoint.default')}/m${page}`
}
