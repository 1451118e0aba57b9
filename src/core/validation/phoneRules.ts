import { isSupportedCountry, isValidPhoneNumber } from 'libphonenumber-js/max'
import { setPhoneNumberCheck } from './phone.ts'

/** Lets the `phone` rule know every country's numbering plan. Import this file where phone numbers are edited. */
export function registerPhoneRules() {
  setPhoneNumberCheck((text, country) =>
    isValidPhoneNumber(text, country && isSupportedCountry(country) ? country : undefined),
  )
}
