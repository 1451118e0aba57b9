import parsePhoneNumber, { isSupportedCountry } from 'libphonenumber-js/max'
import { setPhoneParser, type PhoneParts } from './phones.ts'

/**
 * Takes a number apart that somebody can have. Without "+" it belongs to `country`. The zero that is dialled at home goes,
 * except in countries that keep it.
 */
export function parsePhone(number: string, country = ''): PhoneParts | undefined {
  const defaultCountry = isSupportedCountry(country) ? country : undefined
  const parsed = parsePhoneNumber(number, { defaultCountry, extract: false })
  return parsed?.isValid()
    ? { mobilePrefix: parsed.countryCallingCode, mobile: parsed.nationalNumber }
    : undefined
}

/** Whether the country of a dial code has such a number. */
export const isKnownPhone = (mobilePrefix: string, mobile: string) =>
  parsePhone(`+${mobilePrefix}${mobile}`) !== undefined

/** Lets fields know every country's numbering plan. */
export const registerNumberingPlans = () => setPhoneParser(parsePhone)
