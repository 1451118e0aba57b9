import { round } from 'es-toolkit/compat'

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

/** "12.5" becomes "USD 12.5% net". */
export function labelNumber(text: string, { showPercent, prefix, suffix }: NumberSettings): string {
  // Some write the blank into the unit.
  return [prefix?.trim(), showPercent ? `${text}%` : text, suffix?.trim()].filter(Boolean).join(' ')
}

/** Whole numbers up to here are kept exactly. Beyond, the last digits would become others. */
export const largestWholeNumber = Number.MAX_SAFE_INTEGER

/** Thousands that stand apart: "1,234.5" as the app shows it, "1 234,5", "1.234,5", "1,23,456". A single "1.234" has decimals. */
const apart =
  /^\d{1,3}(?:(?:,\d\d\d?)*,\d{3}(?=\.|$)|(?: \d{3})+(?=[.,]|$)|(?:\.\d{3})+(?=,)|(?:\.\d{3}){2,}$)/

/** One sign before exactly three digits: some read "25.000" as twenty-five, others as twenty-five thousand. */
const readInTwoWays = /^[1-9]\d{0,2}([.,])\d{3}$/

/** The sign that stands before decimals; none where a number that can be read in two ways has none. */
export type DecimalSign = '.' | ',' | ''

/**
 * That sign in a field of `decimals`. One of fewer than three can't mean them by "25.000"; in any other, people write as is
 * `usual` with them.
 */
export function decimalSignIn(decimals: unknown, usual: DecimalSign): DecimalSign {
  return Number(decimals ?? 0) < 3 ? '' : usual
}

/**
 * A number in any common writing as digits with a point: "25,000" is "25000". Undefined for what isn't one number as a whole.
 * `decimalSign` settles what can be read in two ways.
 */
export function toPlainNumber(text: string, decimalSign: DecimalSign = '.'): string | undefined {
  // Chinese keyboards type wide digits as well.
  const [, sign = '', written = ''] = /^([+\-\u2212]?)(.*)$/.exec(text.normalize('NFKC').trim()) ?? []
  const separator = readInTwoWays.exec(written)?.[1]
  const digits = separator
    ? written.replace(separator, separator === decimalSign ? '.' : '')
    : written.replace(apart, (thousands) => thousands.replace(/\D/g, '')).replace(',', '.')
  if (!/^(\d+\.?\d*|\.\d+)$/.test(digits)) return undefined
  return sign && sign !== '+' ? `-${digits}` : digits
}

/** Reads a value that is one number as a whole and small enough to be kept exactly; undefined for any other. */
export function parseNumber(value: unknown): number | undefined {
  const text = typeof value === 'string' ? (toPlainNumber(value) ?? value.trim()) : value
  const number = typeof text === 'number' || text ? Number(text) : NaN
  return Math.abs(number) <= largestWholeNumber ? number : undefined
}

/**
 * Reads the first number of a text, as people write it: "1,234.5 m2" is 1234.5. Undefined when there is no digit.
 * `decimalSign` settles what can be read in two ways.
 */
export function readNumber(value: unknown, decimalSign: DecimalSign = '.'): number | undefined {
  const text = typeof value === 'object' ? '' : String(value ?? '').trim()
  const isPlain = text && (decimalSign === '.' || !readInTwoWays.test(text)) && !Number.isNaN(Number(text))
  const number = isPlain ? Number(text) : findNumber(text, decimalSign)
  return number !== undefined && Number.isFinite(number) ? number : undefined
}

function findNumber(text: string, decimalSign: DecimalSign): number | undefined {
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
