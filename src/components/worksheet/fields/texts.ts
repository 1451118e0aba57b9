/*
 * Writes field values as one line of text. describeValue first narrows a value to what its field's
 * type can hold, then passes it to that type's describer. Types without one, and values that don't
 * fit, go to plainText. It and joinNames call each other, so nested lists end up in one line too.
 */
import {
  ComponentModel,
  createComponentModel,
  formatDigit,
  formatFormula,
  placeLines,
  valueOf,
  type Component,
  type ComponentType,
  type FieldValue,
  type ValueOf,
} from '@/core/fields'
import { rowsOf } from '@/core/fields/records'
import { htmlToText } from '@/core/fields/richText'
import { labelNumber } from '@/core/numbers'
import { nationalNumber } from '@/core/phones'
import { coreContext, t } from '@/locales'
import { describeDate } from './date/describeDate'

type Describers = {
  [Type in ComponentType]?: (value: ValueOf<Type>, field: Component<Type>) => string | undefined
}

/** The types whose text isn't simply what they hold. */
const textByType: Describers = {
  // An empty result means that the value couldn't be formatted, so text such as "unknown" is shown
  // as it is.
  DIGIT: (value, { extra = {} }) => formatDigit(value, extra) || plainText(value),
  DATE: (value, { extra }) => describeDate(value, extra?.dateFormatter) ?? plainText(value),
  RATE: (stars) => `${stars} ${t('uniApp.worksheetForm.level')}`,
  MEMBER: joinNames,
  DEPARTMENT: joinNames,
  TELEPHONE: (number, { extra }) => (extra?.enableCountryFlag ? number : nationalNumber(String(number))),
  FILE: (files) => `${files.length}${t('uniApp.worksheetForm.fileCount')}`,
  SUBFORM: describeRows,
  REFERENCE_RECORD: describeLinks,
  LOCATION: (place) => placeLines(place).join(' '),
  FORMULA: formatFormula,
  SUMMARY: (value, field) => modelOf(field).formatString(value),
  RICH_TEXT: (html) => htmlToText(String(html)),
}

/** A value that isn't empty, as one line of text. */
export function describeValue<Type extends ComponentType>(value: FieldValue, field: Component<Type>): string {
  // Undefined when the value doesn't fit the type. The describers rely on this: `files.length`,
  // for one, would fail on null.
  const own = valueOf(field.type, value)
  const describe = textByType[field.type]
  return describe && own !== undefined ? (describe(own, field) ?? '') : plainText(own)
}

/** People, departments, regions and roles go by their names. */
function plainText(value: unknown): string {
  if (Array.isArray(value)) return joinNames(value)
  if (typeof value !== 'object') return String(value ?? '')
  // Null gets here as well, since its typeof is "object".
  const { nickname, name } = (value ?? {}) as Record<string, unknown>
  const text = nickname || name || ''
  // A name that is an object itself gives no text instead of "[object Object]".
  return typeof text === 'object' ? '' : String(text)
}

function joinNames(entries: unknown): string {
  return [entries].flat().map(plainText).join('、')
}

/** Lists carry the number of a sub-form's rows, single records the rows. */
function describeRows(value: ValueOf<'SUBFORM'>, { extra }: Component<'SUBFORM'>) {
  // A number is the count already; in a list, rows marked as deleted don't count. Zero becomes
  // "--", still with prefix and suffix.
  const count = Array.isArray(value) ? rowsOf(value).length : value
  const text = count ? `${count}${t('uniApp.worksheetForm.subFormCount')}` : '--'
  return labelNumber(text, { prefix: extra?.prefix, suffix: extra?.suffix })
}

function describeLinks(links: ValueOf<'REFERENCE_RECORD'>) {
  if (!Array.isArray(links)) return plainText(links)
  const [first, ...others] = links
  // A single link shows its title, but two links give "2 associate".
  if (first && !others.length) return first.title || t('e.worksheet.unnamed')
  return `${links.length}${t('uniApp.worksheetForm.referenceCount')}`
}

function modelOf(field: Component) {
  // An existing model is kept: one made anew here would get only the field, without the others
  // that it was created with.
  return field instanceof ComponentModel ? field : createComponentModel(field, coreContext)
}
