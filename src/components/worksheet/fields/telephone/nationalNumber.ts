/** The country codes of the world (none begins with another) before a number of a likely length. */
const international = /^\+(?:1|7|2[07]|3[0-469]|4[013-9]|5[1-8]|6[0-6]|8[1246]|9[0-58]|\d{3})(\d{4,13})$/

/** The digits after the country code. What isn't an international number stays as it is. */
export function nationalNumber(number: string): string {
  return international.exec(number.replace(/[\s().-]/g, ''))?.[1] ?? number
}
