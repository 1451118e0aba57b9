import type { CalendarEvent } from './events.ts'

/** An event as a bar on one of its dates. */
export interface Band {
  event: CalendarEvent
  /** For how many dates it goes on in this row: that much room has its title. 0 where it comes from the date before. */
  titleRoom: number
}

/** There is room for two events on each of the neighbouring dates. */
export function getBands(days: readonly (readonly CalendarEvent[])[]): Band[][] {
  return days.map((events, day) =>
    events.slice(0, 2).map((event, row) => {
      if (days[day - 1]?.[row] === event) return { event, titleRoom: 0 }
      const end = days.findIndex((later, index) => index > day && later[row] !== event)
      return { event, titleRoom: (end < 0 ? days.length : end) - day }
    }),
  )
}
