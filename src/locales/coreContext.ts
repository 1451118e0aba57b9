import type { CoreContext } from '@/core/context'
import { phoneDecimalSign } from '@/platform/device/system'
import { findTimeZone } from '@/platform/device/timeZone'
import { getAppLocale } from './appLocale'
import { translate } from './i18n'

/** What the calculations in `core` learn from this app: its language, its texts and the phone's clock. */
export const coreContext: CoreContext = {
  get locale() {
    return getAppLocale()
  },
  translate,
  get decimalSign() {
    return phoneDecimalSign()
  },
  now: () => new Date(),
  get timeZone() {
    return findTimeZone()
  },
}
