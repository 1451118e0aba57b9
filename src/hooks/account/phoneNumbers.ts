import parsePhoneNumber from 'libphonenumber-js/max'

/** Whether the country of the dial code has such a number. */
export const isPhoneNumber = (mobilePrefix: string, mobile: string) =>
  parsePhoneNumber(`+${mobilePrefix}${mobile}`)?.isValid() ?? false

/** Puts a blank behind the dial code of a number that the server keeps as digits only. */
export function describePhone(phone: string): string {
  const number = parsePhoneNumber(`+${phone}`)
  return number ? `+${number.countryCallingCode} ${number.nationalNumber}` : phone
}
