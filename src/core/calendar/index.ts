export { describeEvent } from './agenda.ts'
export { getBands, type Band } from './bands.ts'
export { CalendarTime } from './CalendarTime.ts'
export { getColor, getDateColor } from './colors.ts'
export type { CalendarConfig } from './config.ts'
export * from './dateTimes.ts'
export { createCalendarEvents, getEventsOfDates, isOnDate, type CalendarEvent } from './events.ts'
export { positionFullDayEventsInWeek } from './fullDayEvents.ts'
export { sortByDuration } from './monthEvents.ts'
export { calendarModes, getPeriodDates, goToPeriod, type CalendarMode } from './period.ts'
export {
  calculateConcurrencyForEvents,
  eventSeparator,
  getEventsForDay,
  type EventBlock,
} from './timedEvents.ts'
