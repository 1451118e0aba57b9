import dayjs from 'dayjs'
import relativeTime from 'dayjs/plugin/relativeTime'
import { getAppLocale } from '@/locales'

dayjs.extend(relativeTime)

/** How long ago something was, to the minute: "3 hours ago". Empty for nothing. */
export function ageOf(moment: string | null | undefined): string {
  // The texts of a template follow the language, and so do these.
  void getAppLocale()
  if (!moment) return ''
  const [now, then] = [dayjs(), dayjs(moment)]
  // The phone's clock may be behind the server's.
  return (then.isAfter(now) ? now : then).startOf('minute').from(now)
}
