/** Some phones have only a comma on their number pad. In a pasted "1,234.5" it parts the thousands. */
export function readTypedNumber(text: string): string {
  return /^-?\d{1,3}(,\d{3})+(\.\d*)?$/.test(text) ? text.replaceAll(',', '') : text.replace(',', '.')
}

/** The number alone, without zeros around it: "0012.50" is "12.5". What is no number stays. */
export function trimTypedNumber(text: string): string {
  const number = Number.parseFloat(text)
  return Number.isNaN(number) ? text : String(number)
}

/**
 * The number with exactly so many decimals. Rounds what the computer holds, exact halves away from zero: 1.005 lies
 * a little below its half and becomes "1.00".
 */
export function roundTypedNumber(text: string, decimals: unknown): string {
  const number = Number.parseFloat(text)
  if (Number.isNaN(number)) return text
  return number.toFixed(Number(decimals) || 0).replace(/^-(?=0(\.0*)?$)/, '')
}

/** Moves the point of a number by so many places to the right, without the stray digits of a multiplication. */
export function shiftPoint(text: string, places: number): string {
  const number = Number(`${text}e${places}`)
  return Number.isNaN(number) ? text : String(number)
}
