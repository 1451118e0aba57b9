import parsePhoneNumber from 'libphonenumber-js/max'

/** Whether the country of the dial code has such a number. */
export const isPhoneNumber = (mobilePrefix: string, mobile: string) =>
  parsePhoneNumber(`+${mobilePrefix}${mobile}`)?.isValid() ?? false

/** Takes a number apart that begins with "+" and its dial code. Undefined for any other, or while it isn't complete. */
export function splitPhoneNumber(number: string): { prefix: string; mobile: string } | undefined {
  const parsed = number.startsWith('+') ? parsePhoneNumber(number) : undefined
  return parsed?.isValid() ? { prefix: parsed.countryCallingCode, mobile: parsed.nationalNumber } : undefined
}

/** Puts a blank behind the dial code of a number that the server keeps as digits only. */
export function describePhone(phone: string): string {
  const number = parsePhoneNumber(`+${phone}`)
  return number ? `+${number.countryCallingCode} ${number.nationalNumber}` : phone
}
