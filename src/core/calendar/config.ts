import type { WeekStart } from './CalendarTime.ts'
import type { CalendarMode } from './period.ts'

/** How a calendar is set up. */
export interface CalendarConfig {
  defaultMode: CalendarMode
  /** Modes that can't be chosen. */
  disableModes?: CalendarMode[]
  week: { startsOn: WeekStart }
  /** The hours at which a calendar day begins and ends. */
  dayBoundaries?: { start: number; end: number }
  /** Height, in px, of so many minutes in the hour grid. */
  dayIntervals: { length: 15 | 30 | 60; height: number }
  showCurrentTime: boolean
  /** Days of the neighbouring months in the weeks that they share with the month. */
  month?: { showTrailingAndLeadingDates?: boolean }
}
