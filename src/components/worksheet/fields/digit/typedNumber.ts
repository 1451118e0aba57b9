import { parseNumber, toPlainNumber } from '@/core/numbers'

/** "25,000" is "25000", and "12,5" from a number pad without a point is "12.5". What is no number stays, to be refused in words. */
export function readTypedNumber(text: string): string {
  return toPlainNumber(text) ?? text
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
