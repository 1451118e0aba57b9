import { readPhone } from '@/core/phones'
import { fetchPart } from '@/utils/latePart'

/** For one of these, with or without the zero that is dialled at home, the dial code is chosen beside it. */
export const isLocalPhone = (typed: string) => /^(\d{7,11}|0\d{7,12})$/.test(readPhone(typed) ?? '')

/** What the server knows an account by. A phone number may be typed as the app shows it, with or without its dial code. */
export async function accountName(typed: string, mobilePrefix: string): Promise<string> {
  const phone = readPhone(typed)
  if (!phone) return typed
  const isWhole = !isLocalPhone(typed) || (phone.startsWith(mobilePrefix) && !(await isLocal(phone)))
  return isWhole ? phone.replace('+', '') : mobilePrefix + phone

  /** In some countries, numbers begin as their dial code does. The numbering plans of all of them are large. */
  async function isLocal(mobile: string) {
    const { isKnownPhone } = await fetchPart(() => import('@/core/numberingPlans'))
    return isKnownPhone(mobilePrefix, mobile)
  }
}
