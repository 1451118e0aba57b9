import { countryDialCodeList, type CountryDialCode } from '@/core/fields/countryDialCodes'
import { readPhone } from '@/core/phones'

/** As many digits as a phone number can have. */
const longestNumber = 15

export function findCountry(code: string | undefined): CountryDialCode | undefined {
  return countryDialCodeList.find((country) => country.country_code === code)
}

/** The country whose dial code a number such as "+85291234567" begins with. Of several, the preferred one. */
export function countryOf(number: string, preferred?: string): string | undefined {
  const fitting = countryDialCodeList.filter(({ phone_code }) => number.startsWith(`+${phone_code}`))
  const length = Math.max(...fitting.map(({ phone_code }) => phone_code.length))
  const closest = fitting.filter(({ phone_code }) => phone_code.length === length)
  return (closest.find((country) => country.country_code === preferred) ?? closest[0])?.country_code
}

/**
 * What people write between the digits is dropped. Only a landline has an extension, and keeps the hyphens before it.
 * Undefined for more digits than a number has, such as two numbers in one: a part of them would be another number.
 */
export function readTypedPhone(text: string, isMobile: boolean): string | undefined {
  const plain = text.normalize('NFKC')
  const number = isMobile ? readMobile(plain) : readLandline(plain)
  return number.replace(/\D/g, '').length > longestNumber ? undefined : number
}

function readMobile(text: string) {
  const number = text.replace(/(\d)[\s,;.]*(?:ext|x|#).*/i, '$1')
  return readPhone(number) ?? number.replace(/\D/g, '')
}

const readLandline = (text: string) =>
  text.replace(/(\d)[\s.]*(?:[,;#]|ext|x)/i, '$1-').replace(/[^\d+-]/g, '')
