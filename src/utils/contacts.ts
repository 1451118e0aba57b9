/** An e-mail address without what keyboards and copies leave around it. */
export const readEmail = (text: string): string => text.normalize('NFKC').replace(/\s/g, '')

/**
 * The digits of a phone number, whichever way it is written, behind "+" when they begin with its country. Undefined for
 * what is no phone number.
 */
export function readPhone(text: string): string | undefined {
  const plain = text.normalize('NFKC').replace(/[\s().‐-–-]/g, '')
  const [, country, digits] = /^(\+|00(?=[1-9]\d{6}))?(\d*)$/.exec(plain) ?? []
  return digits === undefined ? undefined : (country ? '+' : '') + digits
}
