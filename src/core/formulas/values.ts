import dayjs from 'dayjs'
import type { NumberFormat } from '../fields/settings.ts'
import { toStoredNumber, withoutNoise } from '../numbers.ts'
import { parseDateValue, type Clock } from '../time/index.ts'

/**
 * What a formula calculates with. A date holds what the user's clock shows, as if that were UTC. An error is a value too: it
 * runs through the formula until a function catches it.
 */
export type FormulaValue = string | number | boolean | null | undefined | Date | Error | FormulaValue[]

/** The number that a value stands for; not a number when it stands for none, as the empty text does. */
export function toNumber(value: FormulaValue): number {
  if (typeof value === 'string') return value.trim() === '' ? NaN : Number(value)
  return value instanceof Date || Array.isArray(value) ? NaN : Number(value)
}

/** What a formula field holds of a number that it has worked out: others count with what they see there. */
export const asShown = <Value>(value: Value, settings: NumberFormat): Value | number =>
  typeof value === 'number' ? Number(toStoredNumber(value, settings)) : value

export function toText(value: FormulaValue): string {
  if (value instanceof Date) return formatMoment(value)
  if (Array.isArray(value)) return value.map(toText).join(',')
  if (typeof value === 'number') return String(withoutNoise(value))
  return value === null || value === undefined ? '' : String(value)
}

/** People, records, files and places stand in a text by their names. */
export function toNames(value: unknown, separator = ','): string {
  const names = [value].flat().map((entry) => {
    if (typeof entry !== 'object' || !entry) return String(entry ?? '')
    const { nickname, name, title, address, id } = entry as Record<string, string | undefined>
    return nickname ?? name ?? title ?? address ?? id ?? ''
  })
  return names.filter(Boolean).join(separator)
}

/** Reads a date or time as people type it in formulas: "9:05" as well as "09:05". */
export function toDate(value: FormulaValue, clock: Clock) {
  if (value instanceof Date) return dayjs.utc(value)
  return parseDateValue(typeof value === 'string' ? value.replace(/\b\d\b/g, '0$&') : value, clock)
}

/** A date, with its time unless that is midnight. "" for a date beyond all calendars. */
function formatMoment(date: Date) {
  const moment = dayjs.utc(date)
  if (!moment.isValid()) return ''
  return moment.format(moment.isSame(moment.startOf('day')) ? 'YYYY-MM-DD' : 'YYYY-MM-DD HH:mm:ss')
}
