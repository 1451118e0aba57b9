import { round } from 'es-toolkit/compat'
import { hasValue } from './fields/emptiness.ts'
import { plainSigns } from './words.ts'

/** "1234567.5" becomes "1,234,567.5". A point without digits after it is dropped. */
export function formatThousands(text: string): string {
  if (!text) return text
  const [integer = '', fraction] = text.split('.')
  const grouped = integer.replace(/\d{1,3}(?=(\d{3})+$)/g, '$&,')
  return fraction ? `${grouped}.${fraction}` : grouped
}

/** A number with exactly so many decimals, halves away from zero: 1.005 is "1.01". A rounded result is never "-0". */
export function formatDecimals(number: number, decimals: unknown): string {
  const places = Math.min(Math.max(Math.trunc(Number(decimals)) || 0, 0), 15)
  // In binary, 1.005 lies a little below its half; this rounds the number as it is written.
  const rounded = Number.isInteger(number) ? number : Math.sign(number) * round(Math.abs(number), places)
  return rounded.toFixed(places).replace(/^-(?=0(\.0*)?$)/, '')
}

/** A number in the fifteen digits that a calculation gets right, so that 0.1 + 0.2 is 0.3. */
export function withoutNoise(value: number): number {
  return Number.isInteger(value) ? value : Number(value.toPrecision(15))
}

/** What is left of numbers that cancel each other out, in relation to them, is a trace of their binary form. */
const trace = 2 ** -48

/** Adds two numbers, so that 0.3 - 0.2 - 0.1 is nothing. */
export function add(a: number, b: number): number {
  const sum = a + b
  const isTrace = Math.abs(sum) < Math.abs(a) * trace
  return isTrace && !(Number.isSafeInteger(a) && Number.isSafeInteger(b)) ? 0 : sum
}

/** 0.07 becomes 7. */
export function toPercent(share: number): number {
  return withoutNoise(share * 100)
}

/** How a field shows its numbers. */
interface NumberSettings {
  point?: unknown
  showCommas?: boolean
  showPercent?: boolean
  prefix?: string
  suffix?: string
}

/** 1234.5 becomes "USD 1,234.50 net", as the settings say. */
export function formatNumber(number: number, settings: NumberSettings): string {
  const text = formatDecimals(settings.showPercent ? toPercent(number) : number, settings.point)
  return labelNumber(settings.showCommas ? formatThousands(text) : text, settings)
}

/** A number with the decimals of its field, of which a percentage needs two more; "" for none. */
export function toStoredNumber(number: number | undefined, { point, showPercent }: NumberSettings): string {
  if (number === undefined) return ''
  return hasValue(point) ? formatDecimals(number, Number(point) + (showPercent ? 2 : 0)) : String(number)
}

/** "12.5" becomes "USD 12.5% net". */
export function labelNumber(text: string, { showPercent, prefix, suffix }: NumberSettings): string {
  // Some write the blank into the unit.
  return [prefix?.trim(), showPercent ? `${text}%` : text, suffix?.trim()].filter(Boolean).join(' ')
}

/** Whole numbers up to here are kept exactly. Beyond, the last digits would become others. */
export const largestWholeNumber = Number.MAX_SAFE_INTEGER

/** What stands before the decimals, as the language of a phone writes them. */
export type DecimalSign = '.' | ','

export const decimalSignOf = (language?: string): DecimalSign =>
  new Intl.NumberFormat(language).format(0.5).includes(',') ? ',' : '.'

/** The two ways of writing a number, by that sign. Thousands may stand apart: "1,234.5", "1,23,456.5", "1.234,5", "1 234,5". */
const writings: Record<DecimalSign, RegExp> = {
  '.': /^(\d*|[1-9]\d{0,2}(?:(?:,\d\d\d?)*,\d{3}|(?: \d{3})+))(?:\.(\d*))?$/,
  ',': /^(\d*|[1-9]\d{0,2}(?:(?:\.\d{3})+|(?: \d{3})+))(?:,(\d*))?$/,
}

/**
 * A number in any common writing as digits with a point: "25,000" is "25000". Undefined for what isn't one number as a whole.
 * What can be read in two ways is read as its writer's phone writes it; with a point, "1.250" is one and a quarter.
 */
export function toPlainNumber(text: string, decimalSign: DecimalSign = '.'): string | undefined {
  const [, sign, written = ''] = /^([+\-\u2212]?)(.*)$/.exec(plainSigns(text)) ?? []
  const otherSign = decimalSign === '.' ? ',' : '.'
  const [, whole = '', decimals] =
    writings[decimalSign].exec(written) ?? writings[otherSign].exec(written) ?? []
  if (!whole && !decimals) return undefined
  const digits = whole.replace(/\D/g, '') + (decimals === undefined ? '' : `.${decimals}`)
  return sign && sign !== '+' ? `-${digits}` : digits
}

/** Reads a value that is one number as a whole and small enough to be kept exactly; undefined for any other. */
export function parseNumber(value: unknown): number | undefined {
  const text = typeof value === 'string' ? (toPlainNumber(value) ?? value.trim()) : value
  const number = typeof text === 'number' || text ? Number(text) : NaN
  return Math.abs(number) <= largestWholeNumber ? number : undefined
}

/** Reads the first number of a text, as people write it: "1,234.5 m2" is 1234.5. Undefined when there is no digit. */
export function readNumber(value: unknown, decimalSign?: DecimalSign): number | undefined {
  const text = typeof value === 'object' ? '' : String(value ?? '').trim()
  const whole = typeof value === 'number' ? value : Number((toPlainNumber(text, decimalSign) ?? text) || NaN)
  const number = Number.isNaN(whole) ? findNumber(text, decimalSign) : whole
  return number !== undefined && Number.isFinite(number) ? number : undefined
}

function findNumber(text: string, decimalSign?: DecimalSign): number | undefined {
  const found = /(^|[^\p{L}\d.])\.\d|\d/u.exec(text)
  if (!found) return undefined
  const start = found.index + (found[1] ?? '').length
  const [written = ''] = /^[\d., ]*\d/.exec(text.slice(start)) ?? []
  const size = Number(toPlainNumber(written, decimalSign) ?? parseFloat(written))
  return hasMinus(text.slice(0, start)) ? -size : size
}

/** The sign may stand before a currency, as in "-$5". Behind a letter or digit it is a hyphen. */
function hasMinus(before: string): boolean {
  const place = before.lastIndexOf('-')
  return place >= 0 && !/[\p{L}\d]/u.test(before.charAt(place - 1))
}
