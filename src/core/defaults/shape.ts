import { clamp } from 'es-toolkit'
import {
  toStoredPhone,
  type Component,
  type ComponentModel,
  type ComponentType,
  type FieldValue,
} from '../fields/index.ts'
import { chosenOptions, isSelect } from '../fields/options.ts'
import type { SelectComponentModel } from '../fields/models/select.ts'
import { shownComponent } from '../formulas/fields.ts'
import { toNames } from '../formulas/values.ts'
import { readNumber, toStoredNumber } from '../numbers.ts'
import { formatByDateGranularity, parseDateValue } from '../time/index.ts'

type Fit<Type extends ComponentType = ComponentType> = (
  value: FieldValue,
  field: ComponentModel<Type>,
) => FieldValue

const list: Fit = (value) => (Array.isArray(value) ? value : [])
const object: Fit = (value) => (typeof value === 'object' && value ? value : '')

const fits: { [Type in ComponentType]?: Fit<Type> } = {
  DIGIT: (value, { extra }) => toStoredNumber(readNumber(value), extra),
  RATE: toStars,
  TELEPHONE: (value, { extra }) => toStoredPhone(toNames(value), extra),
  DATE: toStoredDate,
  DATETIME: toStoredTime,
  SINGLE_SELECT: (value, field) => (Array.isArray(value) ? value : toOptionKeys(value, field)),
  MULTIPLE_SELECT: (value, field) => (Array.isArray(value) ? value : toOptionKeys(value, field)),
  MEMBER: list,
  DEPARTMENT: list,
  FILE: list,
  IMAGE: list,
  SUBFORM: list,
  REFERENCE_RECORD: list,
  AREA: object,
  LOCATION: object,
  SIGNATURE: object,
}

/** A calculated value as its field can hold it; empty when it can't, as with a text where a number belongs. */
export function fitValue<Type extends ComponentType>(
  value: FieldValue,
  field: ComponentModel<Type>,
): FieldValue {
  const fit = fits[field.type]
  return fit ? fit(value, field) : toNames(value)
}

/** A date in the form that its field keeps; "" for anything else. */
export function toStoredDate(value: FieldValue, { extra, context }: ComponentModel<'DATE'>): string {
  const granularity = extra.dateFormatter ?? (extra.type === 'DATETIME' ? 'SECOND' : 'DAY')
  return formatByDateGranularity(value, granularity, context)
}

/** The time of day of a date or a time; midnight of a date without one. */
export function toStoredTime(value: FieldValue, { extra, context }: ComponentModel<'DATETIME'>): string {
  return parseDateValue(value, context)?.format(extra.type === 'MINUTES' ? 'HH:mm' : 'HH:mm:ss') ?? ''
}

export function toStars(value: FieldValue, { extra }: ComponentModel<'RATE'>): FieldValue {
  const stars = readNumber(value)
  return stars === undefined ? '' : clamp(Math.round(stars), 0, Number(extra.star ?? 5))
}

/** The options that a value names by their keys, labels or scores. `origin` is the field that the value comes from. */
export function toOptionKeys(value: FieldValue, field: ComponentModel, origin?: Component | null): string[] {
  const select = field as SelectComponentModel
  const keys = namesOf(value, origin).flatMap((name) => select.getOption(name)?.key ?? [])
  return field.type === 'SINGLE_SELECT' ? keys.slice(0, 1) : keys
}

function namesOf(value: FieldValue, origin?: Component | null): unknown[] {
  const shown = origin && (shownComponent(origin) as ComponentModel)
  if (shown && isSelect(shown)) return chosenOptions(shown, value).map((option) => option.value)
  const text = Array.isArray(value) && shown ? shown.formatString(value) : String(value ?? '')
  return text.split(',')
}
