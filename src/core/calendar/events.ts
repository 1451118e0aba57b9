import { readValue } from '../fields/records.ts'
import type { Component, FieldValues } from '../fields/types.ts'
import type { ClockPlace } from '../time/index.ts'
import { getDateColor, type ColorSettings } from './colors.ts'
import { addDays, addMinutes, dateStringFrom, minutesBetween, readDateTime } from './dateTimes.ts'

/** A record in the calendar. */
export interface CalendarEvent {
  id: string
  title: string
  /** Both as moments. */
  time: { start: string; end: string }
  /** The record's own end, when that lies before its start. */
  errorDate: string | null
  /** The record has an end of its own. */
  isEnd: boolean
  /** It lasts a day or longer. */
  allDay: boolean
  color: string
}

export interface CalendarRecord {
  id: string
  title?: string
  fields: FieldValues
}

/** What a calendar view says about its records. */
interface CalendarSettings extends ColorSettings {
  startDateComponentId?: string
  endDateComponentId?: string
}

interface Surroundings {
  settings: CalendarSettings
  components: readonly Component[]
  appColor: string
  clock: ClockPlace
  /** The title of records without one. */
  unnamedRecord: string
}

/** The records that have a start. Those with an unreadable date are left out; the warnings say why. */
export function createCalendarEvents(records: readonly CalendarRecord[], surroundings: Surroundings) {
  const { startDateComponentId = '', endDateComponentId = '' } = surroundings.settings
  const events: CalendarEvent[] = []
  const warnings: string[] = []

  for (const record of records) {
    // The time of its creation may stand beside its fields.
    const values = { ...record }
    const startValue = readValue(values, startDateComponentId)
    const endValue = readValue(values, endDateComponentId)
    if (!startValue) continue
    const start = readDateTime(startValue, surroundings.clock)
    const end = readDateTime(endValue, surroundings.clock)
    if (!start) warnings.push(describeDefect('time.start', startValue))
    else if (endValue && !end) warnings.push(describeDefect('time.end', endValue))
    else events.push(createEvent(record, start, end, surroundings))
  }
  return { events, warnings }
}

const describeDefect = (property: string, value: unknown) =>
  `[calendar warning] event property '${property}' expects a string formatted like 'YYYY-MM-DD hh:mm', or 'YYYY-MM-DD', received ${value}`

function createEvent(
  { id, title, fields }: CalendarRecord,
  start: string,
  givenEnd: string | undefined,
  { settings, components, appColor, unnamedRecord }: Surroundings,
): CalendarEvent {
  const isReversed = givenEnd !== undefined && givenEnd < start
  const end = givenEnd === undefined || isReversed ? findEnd(start) : givenEnd
  return {
    id,
    title: title || unnamedRecord,
    time: { start, end },
    errorDate: isReversed ? givenEnd : null,
    isEnd: givenEnd !== undefined,
    allDay: minutesBetween(start, end) >= 24 * 60,
    color: getDateColor(settings, fields, components, appColor),
  }
}

/** Without an end of its own, an event takes an hour, and none of the next day. */
function findEnd(start: string) {
  const [end, lastMinute] = [addMinutes(start, 60), `${dateStringFrom(start)} 23:59`]
  return end < lastMinute ? end : lastMinute
}

export const isOnDate = ({ time }: CalendarEvent, date: string) =>
  time.end >= date && dateStringFrom(time.start) <= date

/** The events that a calendar needs to show some dates. A calendar day may run into the date after them. */
export function getEventsOfDates(events: readonly CalendarEvent[], dates: readonly string[]) {
  const [first, end] = [dates[0]!, addDays(dates.at(-1)!, 2)]
  return events.filter(({ time }) => time.start < end && time.end >= first)
}
