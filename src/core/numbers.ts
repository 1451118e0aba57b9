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

/** 0.07 becomes 7, without the stray digits of a binary multiplication. */
export function toPercent(share: number): number {
  return Number((share * 100).toPrecision(15))
}

/** Reads a number as people write it: "1,234.5 kg" is 1234.5. Undefined when there is no digit. */
export function readNumber(value: unknown): number | undefined {
  const text = String(value ?? '').trim()
  if (!/\d/.test(text)) return undefined
  const number = Number(text)
  const written = Number.isNaN(number) ? parseFloat(text.replace(/[^\d.-]/g, '')) : number
  return Number.isFinite(written) ? written : undefined
}
