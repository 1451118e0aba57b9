import type { CalendarTime } from './CalendarTime.ts'
import { addDays, addMonths, datesFrom } from './dateTimes.ts'

/** "week" shows three days. */
export const calendarModes = ['month', 'week', 'day'] as const
export type CalendarMode = (typeof calendarModes)[number]

interface ModeRules {
  /** All dates that are shown together with one of them. */
  dates(date: string, time: CalendarTime): string[]
  /** The date that is selected after so many steps to the next or the previous period. */
  step(date: string, steps: 1 | -1, time: CalendarTime): string
}

const modes: Record<CalendarMode, ModeRules> = {
  month: {
    dates: (date, time) => time.getCalendarMonthSplitInWeeks(date).flat(),
    step: addMonths,
  },
  week: {
    dates: (date) => datesFrom(date, 3),
    step: (date, steps) => addDays(date, steps * 3),
  },
  day: {
    dates: (date, time) => time.getCalendarWeek(date),
    step: (date, steps, time) => addDays(time.getCalendarWeek(date)[0]!, steps * 7),
  },
}

export const getPeriodDates = (mode: CalendarMode, date: string, time: CalendarTime) =>
  modes[mode].dates(date, time)

export const goToPeriod = (mode: CalendarMode, date: string, steps: 1 | -1, time: CalendarTime) =>
  modes[mode].step(date, steps, time)
