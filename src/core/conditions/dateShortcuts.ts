import type { Dayjs } from 'dayjs'
import type { AppLocale } from '../context.ts'
import { languages } from '../languages.ts'
import { parseDate, readNow, type Clock, type Period } from '../time/index.ts'

/** The periods that a date condition can name, in the order of the picker, each with the key of its text. */
export const dateShortcuts = [
  { value: 'TODAY', name: 'common.time.TODAY' },
  { value: 'YESTERDAY', name: 'common.time.YESTERDAY' },
  { value: 'TOMORROW', name: 'common.time.TOMORROW' },
  { value: 'THIS_WEEK', name: 'common.time.THIS_WEEK' },
  { value: 'PAST_WEEK', name: 'common.time.PAST_WEEK' },
  { value: 'THIS_MONTH', name: 'common.time.THIS_MONTH' },
  { value: 'LAST_MONTH', name: 'common.time.PAST_MONTH' },
  { value: 'THIS_YEAR', name: 'common.time.THIS_YEAR' },
  { value: 'LAST_YEAR', name: 'common.time.PAST_YEAR' },
  { value: 'ONE_WEEK_AGO', name: 'common.time.ONE_WEEK_AGO' },
  { value: 'ONE_WEEK_FROM_NOW', name: 'common.time.ONE_WEEK_FROM_NOW' },
  { value: 'ONE_MONTH_AGO', name: 'common.time.ONE_MONTH_AGO' },
  // Spelt so in stored filters.
  { value: 'NE_MONTH_FROM_NOW', name: 'common.time.ONE_MONTH_FROM_NOW' },
  { value: 'NUMBER_OF_DAYS_AGO', name: 'common.time.NUMBER_OF_DAYS_AGO' },
  { value: 'NUMBER_OF_DAYS_FROM_NOW', name: 'common.time.NUMBER_OF_DAYS_FROM_NOW' },
  { value: 'NEXT_NUMBER_OF_DAYS', name: 'common.time.NEXT_NUMBER_OF_DAYS' },
  { value: 'PAST_NUMBER_OF_DAYS', name: 'common.time.PAST_NUMBER_OF_DAYS' },
  { value: 'EXACT_DATE', name: 'common.time.EXACT_DATE' },
] as const

export type DateShortcut = (typeof dateShortcuts)[number]['value']

type DayRange = [first: Dayjs, last: Dayjs]

interface Moment {
  today: Dayjs
  /** The first day of this week. */
  weekStart: Dayjs
  /** The day count that was typed with the shortcut. */
  count: number
}

const single = (day: Dayjs): DayRange => [day, day]
const monthOf = (day: Dayjs): DayRange => [day.startOf('month'), day.endOf('month')]
const yearOf = (day: Dayjs): DayRange => [day.startOf('year'), day.endOf('year')]

const lastMonth = ({ today }: Moment) => monthOf(today.subtract(1, 'month'))
const lastYear = ({ today }: Moment) => yearOf(today.subtract(1, 'year'))
const inOneMonth = ({ today }: Moment) => single(today.add(1, 'month'))

/** The designer of rules writes some shortcuts in another way than the filters of views. */
const shortcutDays: Record<string, (moment: Moment) => DayRange> = {
  TODAY: ({ today }) => single(today),
  YESTERDAY: ({ today }) => single(today.subtract(1, 'day')),
  TOMORROW: ({ today }) => single(today.add(1, 'day')),
  THIS_WEEK: ({ weekStart }) => [weekStart, weekStart.add(6, 'day')],
  PAST_WEEK: ({ weekStart }) => [weekStart.subtract(7, 'day'), weekStart.subtract(1, 'day')],
  THIS_MONTH: ({ today }) => monthOf(today),
  LAST_MONTH: lastMonth,
  PAST_MONTH: lastMonth,
  THIS_YEAR: ({ today }) => yearOf(today),
  LAST_YEAR: lastYear,
  PAST_YEAR: lastYear,
  ONE_WEEK_AGO: ({ today }) => single(today.subtract(1, 'week')),
  ONE_WEEK_FROM_NOW: ({ today }) => single(today.add(1, 'week')),
  ONE_MONTH_AGO: ({ today }) => single(today.subtract(1, 'month')),
  ONE_MONTH_FROM_NOW: inOneMonth,
  NE_MONTH_FROM_NOW: inOneMonth,
  NUMBER_OF_DAYS_AGO: ({ today, count }) => single(today.subtract(count, 'day')),
  NUMBER_OF_DAYS_FROM_NOW: ({ today, count }) => single(today.add(count, 'day')),
  PAST_NUMBER_OF_DAYS: ({ today, count }) => [today.subtract(count, 'day'), today.subtract(1, 'day')],
  NEXT_NUMBER_OF_DAYS: ({ today, count }) => [today.add(1, 'day'), today.add(count, 'day')],
}

const needsCount = (name: string) => name.includes('NUMBER_OF_DAYS')

/** Whether a shortcut says nothing without the `day` that goes with it. */
export const needsDay = (text: unknown) => text === 'EXACT_DATE' || needsCount(String(text))

interface Reader extends Clock {
  locale: AppLocale
}

/** Whole days by the user's clock. Null when the text names no shortcut, or when the shortcut lacks its day. */
export function getShortcutPeriod(text: string, day: unknown, reader: Reader): Period | null {
  const days = getShortcutDays(text, day, reader)
  return days && { start: days[0].startOf('day'), end: days[1].endOf('day') }
}

function getShortcutDays(name: string, day: unknown, reader: Reader): DayRange | null {
  if (name === 'EXACT_DATE') {
    const date = parseDate(day, reader)
    return date && single(date)
  }
  if (!Object.hasOwn(shortcutDays, name)) return null
  const count = day === null || day === '' ? NaN : Number(day)
  if (needsCount(name) && Number.isNaN(count)) return null

  const today = readNow(reader)
  const daysSinceWeekStart = (today.day() - Number(languages[reader.locale].weekStartsOnMonday) + 7) % 7
  return shortcutDays[name]!({ today, weekStart: today.subtract(daysSinceWeekStart, 'day'), count })
}
