import { sortBy } from 'es-toolkit'
import { dateStringFrom, minutesBetween } from './dateTimes.ts'
import type { CalendarEvent } from './events.ts'

/** The order in which the dates of a month list them: first what ends last, counted from the midnight before its start. */
export function sortByDuration(events: readonly CalendarEvent[]): CalendarEvent[] {
  return sortBy(events, [({ time }) => -minutesBetween(dateStringFrom(time.start), time.end)])
}
