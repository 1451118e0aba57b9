import parsePhoneNumber from 'libphonenumber-js/max'

/** Takes a number apart that begins with its dial prefix. */
export function splitPhone(phone: string): { mobilePrefix: string; mobile: string } {
  const number = parsePhoneNumber(`+${phone}`)
  return number
    ? { mobilePrefix: number.countryCallingCode, mobile: number.nationalNumber }
    : { mobilePrefix: '', mobile: phone }
}
