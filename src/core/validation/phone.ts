import { formats } from './formats.ts'

/** Whether a text is a phone number: an international one, or one of the given country. */
export type PhoneNumberCheck = (text: string, country?: string) => boolean

/** The numbering plans of all countries are large, so they are loaded apart. Until then the shape has to do. */
let isValidNumber: PhoneNumberCheck = (text) => /^\+?\d{5,15}$/.test(text.replace(/[\s().-]/g, ''))

export function setPhoneNumberCheck(check: PhoneNumberCheck) {
  isValidNumber = check
}

/** Mobile numbers without "+" belong to the given country; without one, any number of up to 15 characters will do. */
export function isPhoneNumber(value: unknown, country?: string) {
  const text = value ? String(value) : ''
  if (text.startsWith('+86')) return formats.mainlandMobile.test(text.slice(3))
  if (text.includes('+')) return isValidNumber(text)
  if (country === 'CN') return formats.mainlandMobile.test(text)
  return country ? isValidNumber(text, country) : /^[\d\s().-]{1,15}$/.test(text)
}
