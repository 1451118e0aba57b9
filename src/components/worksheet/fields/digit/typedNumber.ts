import { settingsOf, type Component } from '@/core/fields'
import { parseNumber, toPlainNumber } from '@/core/numbers'
import { phoneDecimalSign } from '@/platform'

const currency = /(^|\P{L})(?:\p{L}{0,3}\p{Sc}|Rp\.?|[A-Z]{3})(?!\p{L})/u

/**
 * What somebody types as a number, or pastes with what stands around it where it is shown: "25,000", "HK$ 25,000.50", "7.5%".
 * What is no number stays, to be refused in words.
 */
export function readTypedNumber(text: string, field: Component): string {
  const settings = settingsOf(field, 'DIGIT')
  const { prefix, suffix, unit, showPercent } = settings ?? {}
  const bare = [prefix, suffix, unit, showPercent && '%'].reduce<string>(
    (rest, label) => (label ? rest.replace(label, '') : rest),
    text.normalize('NFKC'),
  )
  const written = bare.replace(currency, '$1').replace(/^\s*-\s+/, '-')
  const own = toPlainNumber(written, phoneDecimalSign())
  if (!settings || Number(settings.point)) return own ?? text
  // Where there are no decimals, "25,000" and "25.000" are the same number on every phone. The app itself shows the first.
  const whole = (['.', ','] as const)
    .map((sign) => toPlainNumber(written, sign))
    .find((number) => !number?.includes('.'))
  return whole ?? own ?? text
}

/** A number as the phone's language writes it, and as it is read again. What is no number stays as it was typed. */
export const writeTypedNumber = (number: string) =>
  phoneDecimalSign() === ',' ? number.replace(/^(-?\d*)\.(\d*)$/, '$1,$2') : number

/** The number alone, without zeros around it: "0012.50" is "12.5". */
export function trimTypedNumber(text: string): string {
  return String(parseNumber(text) ?? text)
}

/**
 * The number with exactly so many decimals. Rounds what the computer holds, exact halves away from zero: 1.005 lies
 * a little below its half and becomes "1.00".
 */
export function roundTypedNumber(text: string, decimals: unknown): string {
  const number = parseNumber(text)?.toFixed(Number(decimals) || 0)
  return number?.replace(/^-(?=0(\.0*)?$)/, '') ?? text
}

/** Moves the point of a number by so many places to the right, without the stray digits of a multiplication. */
export function shiftPoint(text: string, places: number): string {
  const number = Number(`${text}e${places}`)
  return Number.isNaN(number) ? text : String(number)
}
