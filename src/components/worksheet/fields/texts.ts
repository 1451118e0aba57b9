import {
  ComponentModel,
  createComponentModel,
  formatDigit,
  formatFormula,
  type Attachment,
  type Component,
  type ComponentType,
  type FieldValue,
  type LinkedRecord,
  type LocationValue,
  type SubFormRow,
} from '@/core/fields'
import { rowsOf } from '@/core/fields/records'
import { htmlToText } from '@/core/fields/richText'
import { labelNumber } from '@/core/numbers'
import { coreContext, t } from '@/locales'
import { describeDate } from './date/describeDate'
import { nationalNumber } from './telephone/nationalNumber'

type Describe = (value: never, field: Component) => string | undefined

/** The types whose text isn't simply what they hold. */
const textByType: Partial<Record<ComponentType, Describe>> = {
  DIGIT: (value, { extra = {} }) => formatDigit(value, extra) || plainText(value),
  DATE: (value, { extra }) => describeDate(value, extra?.dateFormatter) ?? plainText(value),
  RATE: (stars) => `${stars} ${t('uniApp.worksheetForm.level')}`,
  MEMBER: joinNames,
  DEPARTMENT: joinNames,
  TELEPHONE: (number, { extra }) => (extra?.enableCountryFlag ? number : nationalNumber(String(number))),
  FILE: (files: Attachment[]) => `${files.length}${t('uniApp.worksheetForm.fileCount')}`,
  SUBFORM: describeRows,
  REFERENCE_RECORD: describeLinks,
  LOCATION: ({ title, address }: LocationValue) => [title, address].filter(Boolean).join(' '),
  FORMULA: formatFormula,
  SUMMARY: (value, field) => modelOf(field).formatString(value),
  RICH_TEXT: (html) => htmlToText(String(html)),
}

/** A value that isn't empty, as one line of text. */
export function describeValue(value: FieldValue, field: Component): string {
  const describe: Describe = textByType[field.type] ?? plainText
  return describe(value as never, field) ?? ''
}

/** People, departments, regions and roles go by their names. */
function plainText(value: unknown): string {
  if (Array.isArray(value)) return joinNames(value)
  if (typeof value !== 'object') return String(value ?? '')
  const { nickname, name } = (value ?? {}) as { nickname?: string; name?: string }
  return nickname || name || ''
}

function joinNames(entries: unknown): string {
  return [entries].flat().map(plainText).join('、')
}

/** Lists carry the number of a sub-form's rows, single records the rows. */
function describeRows(value: number | SubFormRow[] | null, { extra }: Component) {
  const count = Array.isArray(value) ? rowsOf(value).length : value
  const text = count ? `${count}${t('uniApp.worksheetForm.subFormCount')}` : '--'
  return labelNumber(text, { prefix: extra?.prefix, suffix: extra?.suffix })
}

function describeLinks(links: number | LinkedRecord[]) {
  if (!Array.isArray(links)) return plainText(links)
  return links.length === 1 ? links[0]?.title : `${links.length}${t('uniApp.worksheetForm.referenceCount')}`
}

function modelOf(field: Component) {
  return field instanceof ComponentModel ? field : createComponentModel(field, coreContext)
}
