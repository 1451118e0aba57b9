import { sortBy } from 'es-toolkit'
import { isOnDate, type CalendarEvent } from './events.ts'

/**
 * The entries of the all-day row, for each of the dates. An event keeps its row on all of its dates, so that it reads as
 * one band.
 */
export function positionFullDayEventsInWeek(
  dates: readonly string[],
  events: readonly CalendarEvent[],
): CalendarEvent[][] {
  const rows = dates.map((): (CalendarEvent | undefined)[] => [])
  for (const event of sortBy(events, [({ time }) => time.start])) {
    const days = rows.filter((_, index) => isOnDate(event, dates[index]!))
    const free = days[0]?.findIndex((entry) => !entry) ?? -1
    const row = free < 0 ? (days[0]?.length ?? 0) : free
    for (const day of days) day[row] = event
  }
  return rows.map((entries) => entries.filter((entry) => entry !== undefined))
}
