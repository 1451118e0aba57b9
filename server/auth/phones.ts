import { parsePhone } from '../../src/core/numberingPlans.ts'
import type { PhoneParts } from '../../src/core/phones.ts'

/** Takes a number apart that begins with its dial prefix. */
export const splitPhone = (phone: string): PhoneParts =>
  parsePhone(`+${phone}`) ?? { mobilePrefix: '', mobile: phone }

/** The one form of a number that people write with and without a zero behind the prefix. */
export function plainPhone(phone: string): string {
  const { mobilePrefix, mobile } = splitPhone(phone)
  return mobilePrefix + mobile
}

export const isPhoneNumber = (phone: string) => parsePhone(`+${phone}`) !== undefined
