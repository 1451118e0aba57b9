import { computedTypes } from '../../../src/core/defaults/index.ts'
import {
  hasValue,
  toStoredPhone,
  type Component,
  type ComponentType,
  type FieldValue,
  type SelectOption,
} from '../../../src/core/fields/index.ts'
import { optionsOf, readOtherText } from '../../../src/core/fields/options.ts'
import { registerNumberingPlans } from '../../../src/core/numberingPlans.ts'
import { parseNumber } from '../../../src/core/numbers.ts'
import { formatByDateGranularity, parseTimeOfDay, readNow, type Clock } from '../../../src/core/time/index.ts'
import { Refusal } from '../../base/refusal.ts'

/** Gives undefined for what can't be a value of the field. */
type Accept<Type extends ComponentType = ComponentType> = (
  value: unknown,
  component: Component<Type>,
  clock: Clock,
) => FieldValue

const longestText = 200_000

registerNumberingPlans()

const text: Accept = (value, { id, name }) => {
  if (!['string', 'number'].includes(typeof value)) return undefined
  if (String(value).length > longestText)
    throw new Refusal(400, 'textTooLong', { field: id, fieldName: name })
  return String(value)
}

/** Not every sender knows the numbering plans. */
const phone: Accept<'TELEPHONE'> = (value, component, clock) => {
  const given = text(value, component, clock)
  const { extra } = component
  return given && extra?.enableCountryFlag ? toStoredPhone(String(given), extra) : given
}

const number: Accept = (value) =>
  ['string', 'number'].includes(typeof value) ? parseNumber(value) : undefined

/** Nobody fills these in. */
const nothing: Accept = () => undefined

/** What the platform has worked out by itself. */
const calculated: Accept = (value) => value as FieldValue

const acceptByType: { [Type in ComponentType]: Accept<Type> } = {
  TEXT: text,
  MAIL: text,
  TELEPHONE: phone,
  CERTIFICATE: text,
  RICH_TEXT: text,
  TEXT_COMB: text,
  SERIAL_NUMBER: text,
  DIGIT: number,
  RATE: number,
  DATE: (value, { extra }, clock) =>
    formatByDateGranularity(withoutOffset(value), extra?.dateFormatter, clock) || undefined,
  DATETIME: (value, _, clock) => (parseTimeOfDay(value, readNow(clock)) ? value : undefined),
  SINGLE_SELECT: chosenKeys,
  MULTIPLE_SELECT: chosenKeys,
  MEMBER: namesBy('id'),
  DEPARTMENT: namesBy('id'),
  ROLE: namesBy('id'),
  IMAGE: namesBy('id'),
  FILE: namesBy('id'),
  SIGNATURE: (value, component, clock) => namesBy('id')([value].flat(), component, clock),
  REFERENCE_RECORD: readLinks,
  AREA: (value) => readPlace(value, 'code'),
  LOCATION: (value) => readPlace(value, 'address'),
  REFERENCE_FIELD: (value, { referenceComponent }, clock) =>
    referenceComponent ? toStoredValue(value, referenceComponent, clock) : undefined,
  FORMULA: calculated,
  SUMMARY: calculated,
  DATA_BARCODE: calculated,
  SUBFORM: nothing,
  DIVIDER: nothing,
  USER_TARGET: nothing,
}

/** The platform alone fills these in, or nobody. */
export const neverSent: ComponentType[] = [...computedTypes, 'SERIAL_NUMBER', 'DIVIDER']

/** A submitted value as it is kept. It may come as an editor sends it or as a record showed it; null is an empty field. */
export function toStoredValue<Type extends ComponentType>(
  value: unknown,
  component: Component<Type>,
  clock: Clock,
): FieldValue {
  if (!hasValue(value)) return null
  // A definition may name a type that nobody here knows.
  const accept: Accept<Type> = acceptByType[component.type] ?? nothing
  const accepted = accept(value, component, clock)
  if (accepted === undefined) throw new Refusal(400, 'invalidValue', { field: component.id })
  return accepted
}

/** People, files and records are sent by name or whole. */
function namesBy(key: 'id' | 'rowId'): Accept {
  return (value) => {
    if (!Array.isArray(value)) return undefined
    const names = value.map((entry) => (typeof entry === 'object' ? entry?.[key] : entry))
    return names.every((name) => typeof name === 'string') ? names : undefined
  }
}

/** A row may lead back to a record that is saved together with it, and has no name yet. */
function readLinks(value: unknown, component: Component, clock: Clock): FieldValue {
  const rowIds = namesBy('rowId')(value, component, clock)
  return Array.isArray(rowIds) ? rowIds.filter(Boolean) : undefined
}

/** Records keep what the clock of their writer showed. A moment with an offset from UTC begins with that. */
function withoutOffset(value: unknown): unknown {
  return typeof value === 'string' ? value.replace(/(T[\d:.]+)[+-]\d\d:?\d\d$/, '$1') : value
}

function chosenKeys(value: unknown, component: Component): FieldValue {
  const entries = [value].flat() as (string | SelectOption | null)[]
  const keys = entries.map((entry) => (typeof entry === 'object' ? entry?.key : entry))
  const known = new Set<unknown>(optionsOf(component).map(({ key }) => key))
  return keys.every((key) => known.has(key) || readOtherText(key) !== undefined) ? keys : undefined
}

function readPlace(value: unknown, known: 'code' | 'address'): FieldValue {
  return typeof (value as Record<string, unknown>)[known] === 'string' ? value : undefined
}
