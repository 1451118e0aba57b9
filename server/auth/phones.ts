import parsePhoneNumber from 'libphonenumber-js/max'

/** Takes a number apart that begins with its dial prefix. */
export function splitPhone(phone: string): { mobilePrefix: string; mobile: string } {
  const number = parsePhoneNumber(`+${phone}`)
  return number
    ? { mobilePrefix: number.countryCallingCode, mobile: number.nationalNumber }
    : { mobilePrefix: '', mobile: phone }
}

/** The one form of a number that people write with and without a zero behind the prefix. */
export function plainPhone(phone: string): string {
  const { mobilePrefix, mobile } = splitPhone(phone)
  return mobilePrefix + mobile
}

export const isPhoneNumber = (phone: string) => parsePhoneNumber(`+${phone}`)?.isValid() ?? false
