import { parseKnownPhone, readPhone } from '../phones.ts'
import { formats } from './formats.ts'

/** Until the numbering plans are loaded, the shape has to do. */
const isValidNumber = (text: string, country?: string) =>
  parseKnownPhone ? parseKnownPhone(text, country) !== undefined : /^\+?\d{5,15}$/.test(readPhone(text) ?? '')

/** Mobile numbers without "+" belong to the given country; without one, any number of up to 15 characters will do. */
export function isPhoneNumber(value: unknown, country?: string) {
  const text = value ? String(value) : ''
  if (text.startsWith('+86')) return formats.mainlandMobile.test(text.slice(3))
  if (text.includes('+')) return isValidNumber(text)
  if (country === 'CN') return formats.mainlandMobile.test(text)
  return country ? isValidNumber(text, country) : /^[\d\s().-]{1,15}$/.test(text)
}
