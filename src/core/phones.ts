import { plainSigns } from './words.ts'

/**
 * The digits of a phone number, whichever way it is written, behind "+" when they begin with its country. Undefined for
 * what is no phone number.
 */
export function readPhone(text: string): string | undefined {
  const plain = plainSigns(text).replace(/[\s().‐-–-]/g, '')
  const [, country, digits] = /^(\+|00(?=[1-9]\d{6}))?(\d*)$/.exec(plain) ?? []
  return digits === undefined ? undefined : (country ? '+' : '') + digits
}

/** The country codes of the world (none begins with another) before a number of a likely length. */
const international = /^\+(1|7|2[07]|3[0-469]|4[013-9]|5[1-8]|6[0-6]|8[1246]|9[0-58]|\d{3})(\d{4,13})$/

/** The digits after the country code. What isn't an international number stays as it is. */
export const nationalNumber = (number: string): string =>
  international.exec(readPhone(number) ?? '')?.[2] ?? number

/** Without the zero that is dialled at home. */
function partsOf(number: string) {
  const plain = readPhone(number) ?? number
  const [, country, digits = plain] = international.exec(plain) ?? []
  return { country, digits: digits.replace(/^0+/, '') }
}

/** Compares numbers by their digits, though only one of them may have its country. */
function createPhoneTest(wanted: string, test: (digits: string, wanted: string) => boolean) {
  const { country, digits } = partsOf(wanted)
  return (number: string) => {
    const other = partsOf(number)
    return test(other.digits, digits) && (!country || !other.country || other.country === country)
  }
}

/** Tells whether a number is `wanted`, however both are written. */
export const samePhoneAs = (wanted: string) => createPhoneTest(wanted, (digits, whole) => digits === whole)

/** Tells whether a number begins with `wanted`, with its country or as it is dialled at home. */
export function phoneFrom(wanted: string): (number: string) => boolean {
  const start = readPhone(wanted) || wanted
  const isBegun = createPhoneTest(wanted, (digits, own) => own !== '' && digits.startsWith(own))
  return (number) => (readPhone(number) ?? number).startsWith(start) || isBegun(number)
}

/** Tells whether a number has `wanted` in it, however both are written. */
export function phoneWith(wanted: string): (number: string) => boolean {
  const part = readPhone(wanted) || wanted
  const isBegun = phoneFrom(wanted)
  return (number) => (readPhone(number) ?? number).includes(part) || isBegun(number)
}

/** What people know a number by. */
export type PhoneParts = { mobilePrefix: string; mobile: string }

type PhoneParser = (number: string, country?: string) => PhoneParts | undefined

/** Knows the numbering plans of all countries. They are large, so that they are loaded apart: by `numberingPlans.ts`. */
export let parseKnownPhone: PhoneParser | undefined

export const setPhoneParser = (parser: PhoneParser) => void (parseKnownPhone = parser)
