import { useNow } from '@vueuse/core'
import dayjs from 'dayjs'
import relativeTime from 'dayjs/plugin/relativeTime'
import { getAppLocale } from '@/locales'

dayjs.extend(relativeTime)

const minutes = useNow({ interval: 60_000 })

/** How long ago something was, to the minute: "3 hours ago". Empty for nothing. */
export function ageOf(moment: string | null | undefined): string {
  // The texts of a template follow the language, and so do these. They grow older while they are read, too.
  void getAppLocale()
  void minutes.value
  if (!moment) return ''
  const [now, then] = [dayjs(), dayjs(moment)]
  // The phone's clock may be behind the server's.
  return (then.isAfter(now) ? now : then).startOf('minute').from(now)
}
