/*
 * Gives a telephone field its rules and its starting value, both by the `type` and first
 * `defaultCountry` of its settings. A default passes through `toStoredPhone`, which puts the
 * country's dial code before a mobile number.
 */
import { parseKnownPhone, readPhone } from '../../phones.ts'
import { countryDialCodeList } from '../countryDialCodes.ts'
import type { TelephoneSettings } from '../settings.ts'
import type { FieldState } from './model.ts'
import { WrittenComponentModel } from './text.ts'
import type { FieldValue } from '../types.ts'

export class TelephoneComponentModel extends WrittenComponentModel<'TELEPHONE'> {
  override get defaultFormValue(): FieldValue {
    const number = super.defaultFormValue
    return number && toStoredPhone(String(number), this.extra)
  }

  protected override rules(state: FieldState) {
    // Numbers without "+" are numbers of this country.
    const country = this.extra.defaultCountry?.[0]
    const mobile = country ? `phone:${country}` : 'phone'
    return [...super.rules(state), this.extra.type === 'MOBILE' ? mobile : 'landline']
  }
}

/** A mobile number as it is dialled from anywhere. Without "+" it belongs to the field's country. */
export function toStoredPhone(text: string, { type = 'MOBILE', defaultCountry }: TelephoneSettings): string {
  const number = type === 'MOBILE' ? readPhone(text) : ''
  // A landline, or a text in which no number is read, stays as it was written.
  if (!number) return text
  const country = defaultCountry?.[0]
  const known = parseKnownPhone?.(number, country)
  if (known) return `+${known.mobilePrefix}${known.mobile}`
  const own = countryDialCodeList.find(({ country_code }) => country_code === country)
  // With a `phone_code` of 44, "7700" becomes "+447700"; a number with "+" or without a listed
  // country stays as read.
  return number.startsWith('+') || !own ? number : `+${own.phone_code}${number}`
}
