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
  return [prefix, showPercent ? `${text}%` : text, suffix].filter(Boolean).join(' ')
}

/** The first number in a text. Its sign may stand before a currency: "-$5". */
const writtenNumber = /(-?)[^\d-]*?(\.?\d[\d,. ]*)/

/** Reads a number as people write it: "1,234.5 m2" is 1234.5. Undefined when there is no digit. */
export function readNumber(value: unknown): number | undefined {
  const text = String(value ?? '').trim()
  const [, sign, digits] = writtenNumber.exec(text) ?? []
  if (!digits) return undefined
  const number = Number(text)
  const written = Number.isNaN(number) ? parseFloat(sign + digits.replace(/[, ]/g, '')) : number
  return Number.isFinite(written) ? written : undefined
}
