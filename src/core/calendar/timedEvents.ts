import { partition, sortBy } from 'es-toolkit'
import type { CalendarTime } from './CalendarTime.ts'
import { addDays, dateStringFrom, minutesBetween } from './dateTimes.ts'
import type { CalendarEvent } from './events.ts'

/** What stands in the hour grid, and what takes a place in the all-day row. */
export function eventSeparator(events: readonly CalendarEvent[], time: CalendarTime) {
  const [singleDayTimedEvents, fullDayAndMultipleDayEvents] = partition(
    events,
    ({ time: { start, end } }) => {
      const date = dateStringFrom(start)
      return end < addDays(date, 1) || end < time.getDayBoundaries(date).end
    },
  )
  return { singleDayTimedEvents, fullDayAndMultipleDayEvents }
}

export function getEventsForDay(events: readonly CalendarEvent[], date: string, time: CalendarTime) {
  const { start, end } = time.getDayBoundaries(date)
  return events.filter((event) => event.time.start >= start && event.time.start < end)
}

/** Where an event stands in the hour grid of its day. */
export interface EventBlock {
  event: CalendarEvent
  /** In hours. */
  top: number
  height: number
  /** As shares of the column. */
  left: number
  width: number
}

/** Events that overlap share the column. */
export function calculateConcurrencyForEvents(
  events: readonly CalendarEvent[],
  time: CalendarTime,
): EventBlock[] {
  const sorted = sortBy(events, [(event) => event.time.start])
  return sorted.map((event, index) => {
    const { start, end } = event.time
    const previous = sorted.slice(0, index).filter((other) => other.time.end > start).length
    const following = sorted.slice(index + 1).filter((other) => other.time.start < end).length
    const total = previous + following + 1
    return {
      event,
      top: time.getPositionInDay(start),
      height: minutesBetween(start, end) / 60,
      left: previous / total,
      width: 1 / total,
    }
  })
}
