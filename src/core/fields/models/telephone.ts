import { countryDialCodeList } from '../countryDialCodes.ts'
import type { FieldState } from './model.ts'
import { WrittenComponentModel } from './text.ts'
import type { FieldValue } from '../types.ts'

export class TelephoneComponentModel extends WrittenComponentModel<'TELEPHONE'> {
  /** The default number of a mobile field belongs to the field's country. */
  override get defaultFormValue(): FieldValue {
    const number = super.defaultFormValue
    const country = this.isMobile && countryDialCodeList.find((entry) => entry.country_code === this.country)
    return country && number && !String(number).startsWith('+') ? `+${country.phone_code}${number}` : number
  }

  /** Numbers without "+" are numbers of this country. */
  private get country(): string | undefined {
    return this.extra.defaultCountry?.[0]
  }

  private get isMobile() {
    return this.extra.type === 'MOBILE'
  }

  protected override rules(state: FieldState) {
    const mobile = this.country ? `phone:${this.country}` : 'phone'
    return [...super.rules(state), this.isMobile ? mobile : 'landline']
  }
}
