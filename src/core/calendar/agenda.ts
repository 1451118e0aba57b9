import type { Translate } from '../context.ts'
import { dateStringFrom, daysBetween, timeStringFrom } from './dateTimes.ts'
import type { CalendarEvent } from './events.ts'

/** The two lines of an event in the list of a day, or of an hour of it. */
export function describeEvent(event: CalendarEvent, dateTimeString: string, t: Translate) {
  const { start, end } = event.time
  // Both ends count: from 1 May to 3 May makes 3 days, and the 2nd is day 2 of them.
  const days = daysBetween(start, end) + 1
  const day = days === 1 ? 1 : daysBetween(start, dateTimeString) + 1
  const counter = t('e.calendarView.eventTitle')
    .replace('curDay', String(day))
    .replace('totolDay', String(days))
  return {
    title: `${event.title} ${counter}`,
    time: describeTime(event, dateStringFrom(dateTimeString), t('e.calendarView.allDay')),
  }
}

function describeTime(
  { time: { start, end }, isEnd, errorDate, allDay }: CalendarEvent,
  date: string,
  allDayText: string,
): string {
  const startText = withSlashes(start)
  const today = withSlashes(date)
  const [startTime, endTime] = [timeStringFrom(start), timeStringFrom(end)]
  const isLastDay = date === dateStringFrom(end)

  if (!isEnd) return startText
  if (errorDate) return `${today} ${startTime}-00:00`
  // Less than a full day keeps the start's date even when seen on the next one: 10:00 to 09:00
  // reads as the first date with 10:00-09:00.
  if (!allDay) return start === end ? `${today} ${allDayText}` : `${startText}-${endTime}`
  // Whole days are kept as midnights, the last one too.
  if (startTime === '00:00' && (!isLastDay || endTime === '00:00')) return `${today} ${allDayText}`
  // The last date runs from midnight to the end. Earlier dates show the start with its own date,
  // so the 2nd of an event from the 1st still reads 05/01 10:00-23:59.
  return isLastDay ? `${today} 00:00-${endTime}` : `${startText}-23:59`
}

const withSlashes = (text: string) => text.replaceAll('-', '/')
