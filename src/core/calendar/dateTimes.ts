import { parseDate, type ClockPlace } from '../time/index.ts'

/**
 * The calendar reckons with what a wall calendar and a clock show: a moment is "2024-05-06 09:00", a day is "2024-05-06".
 * Such texts sort by time, and no change of the clocks touches them.
 */
const minutesPerDay = 24 * 60

export const dateStringFrom = (text: string) => text.slice(0, 10)
export const timeStringFrom = (text: string) => text.slice(11) || '00:00'
/** With the minutes as a fraction. */
export const hourFrom = (text: string) => toMinutes(`1970-01-01 ${timeStringFrom(text)}`) / 60
export const monthFrom = (text: string) => text.slice(0, 7)

/** With 0 for Sunday. */
export const weekdayFrom = (text: string) => new Date(dateStringFrom(text)).getUTCDay()

/** Counted in UTC, where every day has 24 hours. */
const toMinutes = (text: string) => Date.parse(`${dateStringFrom(text)}T${timeStringFrom(text)}Z`) / 60_000

/** Gives a day for a day, and a moment for a moment. */
export function addMinutes(text: string, minutes: number): string {
  const date = new Date((toMinutes(text) + minutes) * 60_000)
  return date.toISOString().replace('T', ' ').slice(0, text.length)
}

export const addDays = (text: string, days: number) => addMinutes(text, days * minutesPerDay)

/** The first day of a month that lies so many months away. */
export function addMonths(text: string, months: number): string {
  const [year, month] = monthFrom(text).split('-').map(Number)
  return new Date(Date.UTC(year!, month! - 1 + months, 1)).toISOString().slice(0, 10)
}

export const minutesBetween = (from: string, to: string) => toMinutes(to) - toMinutes(from)

export const daysBetween = (from: string, to: string) =>
  minutesBetween(dateStringFrom(from), dateStringFrom(to)) / minutesPerDay

/** From one day on. */
export const datesFrom = (first: string, count: number) =>
  Array.from({ length: count }, (_, index) => addDays(first, index))

/** The moment that a stored date speaks of, as the user's clock shows it. A day begins at 00:00. */
export function readDateTime(value: unknown, clock: ClockPlace): string | undefined {
  return parseDate(value, clock)?.format('YYYY-MM-DD HH:mm')
}
