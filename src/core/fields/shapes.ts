import type { ComponentType, FieldValue, ValueOf } from './types.ts'

type Test = (value: unknown) => boolean
/** Gives undefined for what can't be a value of the field. */
type Read = (value: FieldValue) => FieldValue

const isPlain: Test = (value) =>
  ['string', 'number', 'boolean'].includes(typeof value) || value instanceof Date

/** A person, a record, a file or a place. Whatever names it is a text. */
const isEntry: Test = (value) => {
  if (typeof value !== 'object' || !value || Array.isArray(value)) return false
  const { nickname, name, title, address } = value as Record<string, unknown>
  return [nickname, name, title, address].every((text) => (text ?? '') === '' || isPlain(text))
}

const isNamed: Test = (value) => {
  const { nickname, name } = Object(value) as Record<string, unknown>
  return isEntry(value) && Boolean(nickname || name)
}

const isPicture: Test = (value) =>
  isEntry(value) && typeof (value as { url?: { original?: unknown } }).url?.original === 'string'

const one =
  (fits: Test): Read =>
  (value) =>
    fits(value) ? value : undefined

/** What fits of a list. A single entry may stand without its list. */
const listOf =
  (fits: Test): Read =>
  (value) => {
    if (Array.isArray(value) && value.every(fits)) return value
    const fitting = [value].flat().filter(fits)
    return fitting.length ? fitting : undefined
  }

const plain = one(isPlain)
const choices: Read = (value) => plain(value) ?? listOf(isPlain)(value)
/** In a list, records only say how many there are. */
const records: Read = (value) => (typeof value === 'number' ? value : listOf(isEntry)(value))

/** The types whose values have to have a certain shape before anything can be said about them. */
const readers: Partial<Record<ComponentType, Read>> = {
  TEXT: plain,
  MAIL: plain,
  TELEPHONE: plain,
  CERTIFICATE: plain,
  RICH_TEXT: plain,
  TEXT_COMB: plain,
  SERIAL_NUMBER: plain,
  DIGIT: plain,
  RATE: plain,
  FORMULA: plain,
  DATE: plain,
  DATETIME: plain,
  SINGLE_SELECT: choices,
  MULTIPLE_SELECT: choices,
  MEMBER: listOf(isNamed),
  DEPARTMENT: listOf(isNamed),
  FILE: listOf(isEntry),
  IMAGE: listOf(isPicture),
  SIGNATURE: (value) => (listOf(isPicture)(value) as FieldValue[] | undefined)?.[0],
  AREA: one(isEntry),
  LOCATION: one(isEntry),
  SUBFORM: records,
  REFERENCE_RECORD: records,
}

/** A value from outside as one of its field's type. What can't be one leaves the field empty. */
export function valueOf<Type extends ComponentType>(
  type: Type,
  value: FieldValue,
): ValueOf<Type> | undefined {
  const read = value === null ? undefined : readers[type]
  return (read ? read(value) : value) as ValueOf<Type> | undefined
}
