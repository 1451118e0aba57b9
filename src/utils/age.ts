import dayjs from 'dayjs'
import relativeTime from 'dayjs/plugin/relativeTime'
import { getAppLocale } from '@/locales'

dayjs.extend(relativeTime)

/** How long ago something was, to the minute: "3 hours ago". Empty for nothing. */
export function ageOf(moment: string | null | undefined): string {
  // The texts of a template follow the language, and so do these.
  void getAppLocale()
  return moment ? dayjs(moment).startOf('minute').fromNow() : ''
}
