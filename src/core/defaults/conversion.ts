/*
 * Turns the value of one field into what a field of another type holds, one piece of a template at
 * a time. `convertDefaultValue` picks a converter by the type of the target and hands it what the
 * earlier pieces gave. Converters for texts, numbers and days add to that, while those for
 * options, people, files and rows put their own result in its place. The type of the origin
 * decides how the value is read, and a lookup of areas, departments or records goes through
 * `source`.
 */
import { escape } from 'es-toolkit'
import {
  formatDigit,
  hasValue,
  isType,
  settingsOf,
  type Attachment,
  type Component,
  type ComponentModel,
  type ComponentType,
  type FieldValue,
  type LinkedRecord,
  type MemberValue,
} from '../fields/index.ts'
import { demandNames } from '../fields/notHere.ts'
import { isSelect } from '../fields/options.ts'
import { rowsOf } from '../fields/records.ts'
import type { SelectComponentModel } from '../fields/models/select.ts'
import { shownComponent } from '../formulas/fields.ts'
import { readNumber, toStoredNumber } from '../numbers.ts'
import { findRecordsByRowIds, toNewLink, toNewRow } from './records.ts'
import { toOptionKeys, toStars, toStoredDate, toStoredTime } from './shape.ts'
import type { DefaultValueSource } from './source.ts'

export interface Conversion<Type extends ComponentType = ComponentType> {
  /** What the pieces before this one have given. */
  accumulated: FieldValue
  value: FieldValue
  target: ComponentModel<Type>
  /** The field that the value comes from; null when it is gone. */
  origin: Component | null
  source: DefaultValueSource
  /** The records that the value links to, where they are known. */
  records?: LinkedRecord[]
}

/**
 * Some converters need a lookup and some don't; `convertDefaultValue` is async and so covers both.
 */
type Convert<Type extends ComponentType> = (conversion: Conversion<Type>) => FieldValue | Promise<FieldValue>

const oneLineTypes: ComponentType[] = ['TEXT', 'AREA', 'MAIL', 'TELEPHONE', 'CERTIFICATE']

/**
 * A type that isn't listed here takes the value over unchanged.
 */
const conversions: { [Type in ComponentType]?: Convert<Type> } = {
  TEXT: appendText,
  TEXT_COMB: appendText,
  RICH_TEXT: appendHtml,
  AREA: toArea,
  DIGIT: appendNumber,
  // The number is written as text first and only then turned into stars, so that a piece without a
  // number keeps what came before.
  RATE: (conversion) => toStars(appendNumber(conversion), conversion.target),
  DATE: appendDate,
  // A time can't be pieced together: each piece replaces the one before, and one that can't be a
  // moment leaves ''.
  DATETIME: ({ value, target, origin }) => (maySayWhen(value, origin) ? toStoredTime(value, target) : ''),
  MEMBER: toPeople,
  DEPARTMENT: toPeople,
  SINGLE_SELECT: ({ value, target, origin }) => toOptionKeys(value, target, origin),
  MULTIPLE_SELECT: ({ value, target, origin }) => toOptionKeys(value, target, origin),
  FILE: toList,
  IMAGE: toList,
  SUBFORM: ({ value }) => rowsOf(value).map((row) => toNewRow(row, row.rowId)),
  REFERENCE_RECORD: toLinks,
}

/** Turns one field's value into what a field of another type holds. */
export async function convertDefaultValue<Type extends ComponentType>(
  conversion: Conversion<Type>,
): Promise<FieldValue> {
  const { target, origin } = conversion
  // Line breaks go only where a multiline text lands in a field of one line. They leave no space
  // behind: 'one\ntwo' becomes 'onetwo'.
  const isOneLine = oneLineTypes.includes(target.type) && !settingsOf(target, 'TEXT')?.multiline
  const mustJoinLines = isOneLine && origin && settingsOf(shownComponent(origin), 'TEXT')?.multiline
  const value = mustJoinLines ? joinLines(conversion.value) : conversion.value
  const convert = conversions[target.type]
  if (!convert) return hasValue(value) ? value : ''
  return convert({ ...conversion, value })
}

const joinLines = (value: FieldValue) => (typeof value === 'string' ? value.replace(/[\r\n]+/g, '') : value)

/**
 * Without the fallback, a null from an earlier piece would be written out as the word "null".
 */
const append = (accumulated: FieldValue, text: string) => `${accumulated ?? ''}${text}`

function appendText({ accumulated, value, origin }: Conversion) {
  // A piece whose field is gone or empty adds nothing, but the words around it stay.
  return origin && hasValue(value) ? append(accumulated, plainText(value, origin)) : accumulated
}

/** A field's display text without the separators, percentages and units that belong to its own place. */
function plainText(value: FieldValue, origin: Component): string {
  const shown = shownComponent(origin) as ComponentModel
  const { point, showPercent } = settingsOf(shown, 'DIGIT', 'FORMULA', 'SUMMARY') ?? {}
  // Stars are numbers as well, but keep their own display text.
  if (shown.type === 'DIGIT' || (typeof value === 'number' && shown.type !== 'RATE')) {
    // A percentage is stored as a fraction, so it needs two more digits: with `point` 0, 0.256 is
    // shown as 26% and becomes '0.26' here.
    return formatDigit(value, { point: showPercent ? Number(point ?? 0) + 2 : point, prefix: '' })
  }
  demandNames(shown, value)
  // An object without a display text gives '', as `String` would make "[object Object]" of it.
  return shown.formatString(value) || (typeof value === 'object' ? '' : String(value))
}

function appendHtml({ accumulated, value, origin }: Conversion) {
  if (!origin || !hasValue(value)) return accumulated
  const shown = shownComponent(origin)
  switch (shown.type) {
    // Rich text is markup already; escaping it would show its tags as words.
    case 'RICH_TEXT':
      return append(accumulated, String(value))
    case 'FILE':
      return append(
        accumulated,
        attachmentsToHtml(value, (url, name) => `<a href="${url}">${name}</a>`),
      )
    case 'IMAGE':
    case 'SIGNATURE':
      return append(
        accumulated,
        attachmentsToHtml(value, (url) => `<img src="${url}">`),
      )
    default:
      return append(accumulated, escape(plainText(value, shown)))
  }
}

function attachmentsToHtml(value: FieldValue, toHtml: (url: string, name: string) => string) {
  return ([] as Attachment[])
    .concat(value as Attachment)
    .filter(({ url }) => /^(https?:\/)?\//i.test(url?.original ?? ''))
    .map(({ url, name }) => toHtml(escape(url.original), escape(name ?? '')))
    .join('')
}

async function toArea({ accumulated, value, source }: Conversion) {
  if (!hasValue(value)) return accumulated
  const { code, name, address } = value as { code?: string; name?: string; address?: string }
  if (code && name) return value
  // A lookup that fails counts as an area that isn't found, so the earlier pieces stay and the
  // conversion goes on.
  return (await source.findArea(address ?? String(value)).catch(() => null)) ?? accumulated
}

function appendNumber({ accumulated, value, target, origin }: Conversion) {
  const shown = origin && shownComponent(origin)
  // An option counts by its score, not by its text or key.
  const number = readNumber(
    shown && isSelect(shown) ? (shown as SelectComponentModel).getScore(value) : value,
    // A text is read as if somebody typed it here. Other fields hold their numbers with a point.
    shown?.type === 'TEXT' ? target.context.decimalSign : '.',
  )
  if (number === undefined) return accumulated
  // The digits are strung together, not added up: 2 and then 3 in a field of stars make '23'.
  return append(accumulated, isType(target, 'DIGIT') ? toStoredNumber(number, target.extra) : String(number))
}

function appendDate({ accumulated, value, target, origin }: Conversion<'DATE'>) {
  return maySayWhen(value, origin) ? append(accumulated, toStoredDate(value, target)) : accumulated
}

/** Moments may come as numbers, but other numbers aren't moments. In a form, a number that was typed is a text. */
function maySayWhen(value: FieldValue, origin: Component | null) {
  const type = origin && shownComponent(origin).type
  return type !== 'DIGIT' && (typeof value !== 'number' || !type || type === 'DATE')
}

async function toPeople({ value, target, origin, source }: Conversion<'MEMBER' | 'DEPARTMENT'>) {
  const people = Array.isArray(value) ? (value as MemberValue[]) : []
  const isFromMember = target.type === 'DEPARTMENT' && origin && shownComponent(origin).type === 'MEMBER'
  // Only the first member is asked about, also when the target takes several departments. A failed
  // lookup rejects here, unlike the one for areas.
  const found = isFromMember && people[0] ? await source.findDepartments(people[0].id) : people
  return target.extra.multiple ? found : found.slice(0, 1)
}

function toList({ value }: Conversion) {
  return hasValue(value) ? [value].flat() : []
}

async function toLinks({ accumulated, value, target, source, records }: Conversion) {
  if (!hasValue(value)) return accumulated
  // An entry may be a whole record or just its id.
  const ids = [value].flat().map((entry) => (entry as LinkedRecord).rowId ?? entry)
  const found =
    records ??
    (await findRecordsByRowIds(source, target.referenceWorksheetId ?? '', ids as string[], 'rowId'))
  if (!found.length) return accumulated
  // An end of undefined makes `slice` keep the whole list.
  return found.slice(0, target.referenceRecordType === 'MULTIPLE' ? undefined : 1).map(toNewLink)
}
