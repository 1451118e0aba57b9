/*
 * Builds the choices for the dial code of a phone number, joining a fixed list of countries with
 * the dial codes kept in `core`.
 */
import { countryDialCodeList } from '@/core/fields/countryDialCodes'

export interface MobilePrefixOption {
  /** Its text is `auth.mobilePrefixOptions.<name>`. */
  name: string
  /** The dial code, without "+". */
  value: string
  /**
   * Tells apart countries that share a dial code, as the United States and Canada do with 1.
   */
  countryCode: string
}

/**
 * The order here is the order of the options.
 */
const countries: [name: string, countryCode: string][] = [
  ['china_mainland', 'CN'],
  ['china_hong_kong', 'HK'],
  ['china_macao', 'MO'],
  ['china_taiwan', 'TW'],
  ['cambodia', 'KH'],
  ['japan', 'JP'],
  ['korea', 'KR'],
  ['singapore', 'SG'],
  ['thailand', 'TH'],
  ['malaysia', 'MY'],
  ['united_states', 'US'],
  ['canada', 'CA'],
  ['australia', 'AU'],
  ['united_kingdom', 'GB'],
  ['germany', 'DE'],
  ['france', 'FR'],
  ['russia', 'RU'],
  ['india', 'IN'],
  ['new_zealand', 'NZ'],
  ['italy', 'IT'],
  ['netherlands', 'NL'],
  ['spain', 'ES'],
  ['sweden', 'SE'],
  ['austria', 'AT'],
  ['switzerland', 'CH'],
  ['lithuania', 'LT'],
  ['philippines', 'PH'],
  ['indonesia', 'ID'],
  ['vietnam', 'VN'],
  ['LUX', 'LU'],
  ['united_arab_emirates', 'AE'],
  ['TUR', 'TR'],
]

/** The countries whose people sign in. */
export function mobilePrefixOptions(): MobilePrefixOption[] {
  const dialCodes = new Map(countryDialCodeList.map((entry) => [entry.country_code, entry.phone_code]))
  // Each country code above must occur in `countryDialCodeList`: the `!` only quiets the compiler,
  // and a missing one would give an undefined `value`.
  return countries.map(([name, countryCode]) => ({ name, value: dialCodes.get(countryCode)!, countryCode }))
}
