import { settingsOf, type Component } from '@/core/fields'
import { decimalSignIn, parseNumber, toPlainNumber, type DecimalSign } from '@/core/numbers'
import { phoneDecimalSign } from '@/platform'

/** What begins the decimals in a number that can be read in two ways. Where a field leaves it open, people write as their phone does. */
export function decimalSignOf(field: Component): DecimalSign {
  return decimalSignIn(settingsOf(field, 'DIGIT')?.point, phoneDecimalSign())
}

/** "25,000" is "25000", and "12,5" from a number pad without a point is "12.5". What is no number stays, to be refused in words. */
export function readTypedNumber(text: string, decimalSign: DecimalSign): string {
  return toPlainNumber(text, decimalSign) ?? text
}

/** A number with its decimals behind the sign by which they are read again. */
export function writeTypedNumber(number: string, decimalSign: DecimalSign): string {
  return decimalSign === ',' ? number.replace('.', ',') : number
}

const currency = /(^|\P{L})(?:\p{L}{0,3}\p{Sc}|Rp\.?|[A-Z]{3})(?!\p{L})/u

/** A number with what stands around it where it is shown: "HK$ 25,000.50", "7.5%". In a percentage, 7.5 is 7.5%. */
export function readShownNumber(text: string, field: Component): string {
  const { prefix, suffix, unit, showPercent } = settingsOf(field, 'DIGIT') ?? {}
  const bare = [prefix, suffix, unit, '%'].reduce<string>(
    (rest, label) => (label ? rest.replace(label, '') : rest),
    text.normalize('NFKC'),
  )
  const written = bare.replace(currency, '$1').replace(/^\s*-\s+/, '-')
  const number = toPlainNumber(written, decimalSignOf(field))
  if (number === undefined) return text
  return text.includes('%') && !showPercent ? shiftPoint(number, -2) : number
}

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
