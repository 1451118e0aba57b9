import type { CalendarEvent } from './events.ts'

/** An event as a bar on one of its dates. */
export interface Band {
  event: CalendarEvent
  /** Where it goes on from the date before, in the same row, it needs no title again. */
  isTitled: boolean
}

/** There is room for two events on each of the neighbouring dates. */
export function getBands(days: readonly (readonly CalendarEvent[])[]): Band[][] {
  return days.map((events, day) =>
    events.slice(0, 2).map((event, row) => ({ event, isTitled: days[day - 1]?.[row] !== event })),
  )
}
