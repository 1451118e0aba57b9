import dayjs from 'dayjs'
import { t } from '@/locales'
import { phrase } from '@/utils/phrase'

/** When something was done, by the reader's clock: the longer ago, the more exactly. */
export function describeLogTime(moment: string, now = dayjs()): string {
  const done = dayjs(moment)
  // The phone's clock may be behind the server's.
  const seconds = Math.max(now.diff(done, 'second'), 0)
  if (seconds < 60) return phrase(String(seconds), t('common.time.SECOND'), t('common.time.ago'))
  if (seconds < 3600) return phrase(String(Math.floor(seconds / 60)), t('common.time.minutesAgo'))
  if (done.isSame(now, 'day')) return `${t('common.time.TODAY')} ${done.format('HH:mm')}`
  return done.format('YYYY-MM-DD HH:mm:ss')
}
